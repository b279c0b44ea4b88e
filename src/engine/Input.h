#pragma once

#include <set>
#include <span>
#include <string>
#include <utility>
#include <vector>

#include "engine/Math.h"

// What the player did, as the window tells it. Places are pixels from the screen's lower left
// corner.
struct InputEvent {
  enum class Kind { Press, Move, Release, Cancel, Scroll, KeyDown, KeyUp, Text, Composition };
  Kind kind = Kind::Move;
  int pointer = 0;   // 0 is the mouse, others are fingers
  Vec2 position{0};  // of the pointer, when it is pressed, moved or released
  Vec2 scroll{0};    // lines to the right and up
  int key = 0;       // as SDL names it: SDLK_RETURN and so on
  std::string text;  // what was typed, or what an input method has come to so far
};

enum class TouchPhase { Began, Moved, Stationary, Ended, Canceled };

// A finger on the screen; a pressed mouse button counts as one.
struct Touch {
  int finger = 0;
  TouchPhase phase = TouchPhase::Began;
  Vec2 position{0};  // pixels, from the screen's lower left corner
  Vec2 moved{0};     // since the last frame
};

// What the player does in this frame: App::State<Input>(). Windows and tests push the events of the
// next one. Buttons, fields and cards need nothing of this: they join PointerEvents.
class Input {
 public:
  void Push(InputEvent event) { events_.push_back(std::move(event)); }

  // Those that were lifted in this frame are still there, as Ended or Canceled. A tap that is
  // shorter than a frame begins in one and ends in the next.
  std::span<const Touch> Touches() const { return touches_; }
  Vec2 MousePosition() const { return mouse_; }
  Vec2 Scrolled() const { return scrolled_; }

  // Keys as SDL names them. While a text field has the focus, they are all its own.
  bool WasPressed(int key) const { return pressed_.contains(key); }
  bool IsDown(int key) const;
  bool WasBackPressed() const;  // Escape, or the phone's own key
  bool IsWriting() const;       // a text field, or one of a developer's panel, takes the keys

  std::span<const InputEvent> Keys() const { return keys_; }  // all that was typed, in its order

  void Step();  // at the start of each step: takes the events

 private:
  bool Handle(const InputEvent& event);  // false: it has to wait for the next frame
  void HandleKey(const InputEvent& event);

  std::vector<InputEvent> events_, keys_;
  std::vector<Touch> touches_;
  std::set<int> pressed_, down_;
  Vec2 mouse_{0}, scrolled_{0};
};
