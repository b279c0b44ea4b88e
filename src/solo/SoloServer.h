#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <string>

class GameServer;
class NetworkLoop;

// A game with its server inside: for tests, pictures and the bot. It listens on a port of its own
// and forgets everything in the end, so it never meets the server of somebody who plays.
//
//   SoloServer server(CONTENT_FOLDER);
//   App app(Files(server.PlayerFolder(), content));
//   server.OpenGarden();
//
// Server and game take turns in one thread, on the game's own clock: how fast the machine is
// changes nothing. A game that starts anew is served again, and is the same player.
class SoloServer {
 public:
  explicit SoloServer(std::filesystem::path contentFolder);
  ~SoloServer();

  void Serve();       // the App of this thread; before its first scene is loaded
  void OpenGarden();  // that as well, if need be, and plays until the player is there

  // As if its process had been killed and started again. Meanwhile nobody answers.
  void Stop();
  void Start();

  bool isPlayerNew = false;  // he hears how the story begins, and is taught to play

  GameServer& server() { return *game; }
  std::filesystem::path PlayerFolder() const { return folder / "player"; }  // goes with the server
  std::function<void(const std::string& line)> log;  // each message, as the server sees it

 private:
  void Play(double seconds);

  const std::filesystem::path contentFolder, folder;
  const double startedAt;  // seconds since 1970
  double seconds = 0;      // that the game has played since
  std::shared_ptr<NetworkLoop> loop;
  std::unique_ptr<GameServer> game;
  uint16_t port = 0;
};
