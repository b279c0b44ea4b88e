#pragma once

#include "Options.h"
#include "engine/App.h"

class Renderer;

// The game, begun as the options want it: in the garden, in a level, or with a screen open. It taps
// where they say.
class StartedGame {
 public:
  StartedGame(const Options& options, Renderer* renderer);  // null: nothing is drawn

  bool Advance(double seconds);  // false when the game has quit
  App& app() { return loop.app(); }

 private:
  void TapWhereDue();

  AppLoop loop;
  std::vector<Options::Tap> taps;  // that are still to come
};
