#pragma once

#include <string>
#include <utility>
#include <vector>

#include "engine/Math.h"

// What the player did, as the window tells it. Places are pixels from the screen's lower left
// corner.
struct InputEvent {
  enum class Kind { Press, Move, Release, Cancel, Scroll, KeyDown, KeyUp, Text };
  Kind kind = Kind::Move;
  int pointer = 0;   // 0 is the mouse, others are fingers
  Vec2 position{0};  // of the pointer
  Vec2 scroll{0};    // lines to the right and up
  int key = 0;       // as SDL names it: SDLK_RETURN and so on
  std::string text;  // what was typed
};

// The events of the next frame. Windows and tests push them; who handles them takes them.
class Input {
 public:
  void Push(InputEvent event) { events_.push_back(std::move(event)); }
  std::vector<InputEvent> TakeAll() { return std::exchange(events_, {}); }

 private:
  std::vector<InputEvent> events_;
};
