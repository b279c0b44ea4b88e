#pragma once

#include <optional>

#include "Options.h"
#include "engine/App.h"
#include "solo/SoloServer.h"

class Renderer;

// The game, begun as the options want it: in the garden, in a level, or with a screen open. It taps
// where they say. Unseen it has its server inside, and a new player.
class StartedGame {
 public:
  StartedGame(const Options& options, Renderer* renderer);  // null: nothing is drawn

  bool Advance(double seconds);  // false when the game has quit

  // Game time since the garden could be seen, or since the start when the options want one scene
  // alone. All times of the options count from there.
  double SecondsOpen();
  App& app() { return loop.app(); }

 private:
  void OpenWhatIsWanted();
  void OpenTutorial();
  void TapWhereDue();

  std::optional<SoloServer> server;
  AppLoop loop;
  Options wanted;
  std::optional<double> openSince;  // game time
};
