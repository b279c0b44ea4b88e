// The local game server as a program.

#include <sys/resource.h>

#include <asio.hpp>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <map>
#include <stdexcept>
#include <system_error>

#include "server/Console.h"
#include "server/ContentHost.h"
#include "server/GameServer.h"

namespace {

using Options = std::map<std::string, std::string>;

std::string DataFolder() {
  if (const char* data = std::getenv("XDG_DATA_HOME")) return data + std::string("/PaperGarden");
  const char* home = std::getenv("HOME");
  return (home ? home : ".") + std::string("/.local/share/PaperGarden");
}

Options ReadOptions(int count, char** arguments) {
  Options options = {{"--port", "8730"}, {"--encrypted-port", "8731"}, {"--content-port", "8732"},
      {"--data", DataFolder() + "/server"}, {"--content", CONTENT_FOLDER},
      {"--bundles", BUNDLES_FOLDER}, {"--log", "yes"}};
  for (int i = 1; i < count; i += 2) {
    if (!options.contains(arguments[i]) || i + 1 == count) {
      std::fputs(
          "The game's server, for this machine only. Options, with their usual values:\n"
          "  --port 8730             for games, in the clear\n"
          "  --encrypted-port 8731   for games, encrypted\n"
          "  --content-port 8732     levels, pictures and bundles by HTTP\n"
          "  --data FOLDER           accounts and keys\n"
          "  --content FOLDER        what designers write\n"
          "  --bundles FOLDER        what the build has packed for the content host\n"
          "  --log yes               a line for each message, or no\n",
          stderr);
      std::exit(2);
    }
    options[arguments[i]] = arguments[i + 1];
  }
  return options;
}

uint16_t PortOf(const Options& options, const std::string& name) {
  return static_cast<uint16_t>(std::atoi(options.at(name).c_str()));
}

// A game that wants the encrypted port learns from this file whom to expect there.
void WriteClientConfiguration(const std::string& folder, uint16_t port, const std::string& pin) {
  std::ofstream file(folder + "/client.json");
  file << "{\n  \"host\": \"127.0.0.1\",\n  \"port\": " << port << ",\n  \"certificatePins\": [\""
       << pin << "\"]\n}\n";
  if (!file.flush()) throw std::runtime_error(folder + "/client.json can't be written");
}

// Lines that a developer types. Ends quietly where there is nobody to type.
void ReadCommands(asio::posix::stream_descriptor& input, std::string& typed,
    const std::function<void(const std::string& line)>& run) {
  asio::async_read_until(
      input, asio::dynamic_buffer(typed), '\n', [&, run](asio::error_code error, size_t length) {
        if (error) return;
        run(typed.substr(0, length));
        typed.erase(0, length);
        ReadCommands(input, typed, run);
      });
}

void PassTime(GameServer& server, asio::steady_timer& second) {
  server.TimeHasPassed();
  second.expires_after(std::chrono::seconds(1));
  second.async_wait([&](asio::error_code error) {
    if (!error) PassTime(server, second);
  });
}

// Each player holds a handle, and many systems grant only some at first.
void TakeAllHandles() {
  rlimit handles;
  if (getrlimit(RLIMIT_NOFILE, &handles) != 0) return;
  handles.rlim_cur = handles.rlim_max;
  setrlimit(RLIMIT_NOFILE, &handles);
}

void Serve(const Options& options) {
  asio::io_context context;
  double clockAhead = 0;
  GameServer::Options gameOptions;
  gameOptions.contentFolder = options.at("--content");
  gameOptions.dataFolder = options.at("--data");
  gameOptions.logsMessages = options.at("--log") != "no";
  gameOptions.log = [](const std::string& line) { std::puts(line.c_str()); };
  std::filesystem::create_directories(gameOptions.dataFolder);
  // Opened for each event: a stream that a full disk has stopped once would take nothing any more.
  gameOptions.events = [file = gameOptions.dataFolder / "events.jsonl"](const std::string& line) {
    std::ofstream(file, std::ios::app) << line + "\n";
  };
  gameOptions.now = [&clockAhead] {
    const std::chrono::duration<double> now = std::chrono::system_clock::now().time_since_epoch();
    return now.count() + clockAhead;
  };

  GameServer server(context, gameOptions);
  const uint16_t port = server.Listen(PortOf(options, "--port"));
  const uint16_t encryptedPort = server.ListenEncrypted(PortOf(options, "--encrypted-port"));
  const ContentHost host(options.at("--content"), options.at("--bundles"),
      PortOf(options, "--content-port"), [&](const std::string& playerId) {
        asio::post(context, [&server, playerId] { server.OnSurveyTaken(playerId); });
      });
  WriteClientConfiguration(options.at("--data"), encryptedPort, server.CertificatePin());
  std::printf("Games: port %d, encrypted %d. Content: http://127.0.0.1:%d/\n", port, encryptedPort,
      host.Port());

  asio::posix::stream_descriptor input(context, dup(STDIN_FILENO));
  std::string typed;
  ReadCommands(input, typed,
      [&](const std::string& line) { std::puts(RunCommand(server, clockAhead, line).c_str()); });
  asio::steady_timer second(context);
  PassTime(server, second);
  asio::signal_set stop(context, SIGINT, SIGTERM);
  stop.async_wait([&](asio::error_code, int) { context.stop(); });
  context.run();
}

}  // namespace

int main(int count, char** arguments) {
  TakeAllHandles();
  std::setvbuf(stdout, nullptr, _IOLBF, 0);  // whoever reads along sees each message at once
  try {
    Serve(ReadOptions(count, arguments));
  } catch (const std::system_error& error) {
    const bool portIsTaken = error.code() == asio::error::address_in_use;
    std::fprintf(stderr, "%s\n", portIsTaken ? "A server runs here already" : error.what());
    return 1;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
