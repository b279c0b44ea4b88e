/*
 * Turns queued events into the touches, keys and scrolling of one frame. Step clears what counted
 * for the last frame, then offers the events to Handle in order. One that Handle refuses stays
 * queued for the next Step, with the later ones of its pointer, so a quick tap is spread over
 * frames. Keys and text go on to HandleKey, which gives them to the focused field or notes new
 * presses.
 */
#include "engine/Input.h"

#include <SDL_keycode.h>

#include <algorithm>

#include "engine/App.h"
#include "engine/InputField.h"
#include "engine/Panels.h"

static bool IsOver(const Touch& touch) {
  return touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Canceled;
}

void Input::Step() {
  pressed_.clear();
  keys_.clear();
  scrolled_ = {0, 0};
  // A touch that is over stays in the list until the next Step, so its end can be seen for a
  // frame.
  std::erase_if(touches_, IsOver);
  for (Touch& touch : touches_) {
    touch.phase = TouchPhase::Stationary;
    touch.moved = {0, 0};
  }

  std::vector<InputEvent> waiting;
  for (const InputEvent& event : std::exchange(events_, {})) {
    // What follows a waiting event of the same finger waits as well.
    const bool isBehind = std::ranges::any_of(waiting, [&event](const InputEvent& earlier) {
      return earlier.kind <= InputEvent::Kind::Cancel && event.kind <= InputEvent::Kind::Cancel &&
             earlier.pointer == event.pointer;
    });
    if (isBehind || !Handle(event)) waiting.push_back(event);
  }
  // Waiting events are older than whatever was queued during the loop, so they go in front.
  events_.insert(events_.begin(), waiting.begin(), waiting.end());
}

bool Input::Handle(const InputEvent& event) {
  using Kind = InputEvent::Kind;
  const auto touch = std::ranges::find(touches_, event.pointer, &Touch::finger);
  const bool isTouching = touch != touches_.end();
  if (event.pointer == 0 && event.kind <= Kind::Cancel) mouse_ = event.position;

  switch (event.kind) {
    case Kind::Press:
      if (isTouching) return !IsOver(*touch);  // lifted in this frame: the next press waits
      touches_.push_back({event.pointer, TouchPhase::Began, event.position});
      return true;
    case Kind::Move:
      if (!isTouching) return true;
      touch->moved += event.position - touch->position;
      touch->position = event.position;
      // A touch that has just begun keeps that phase even if it moves in the same frame.
      if (touch->phase == TouchPhase::Stationary) touch->phase = TouchPhase::Moved;
      return true;
    case Kind::Release:
    case Kind::Cancel:
      if (!isTouching) return true;
      // Pressed and released within one frame: the release waits, the next Step makes the touch
      // Stationary, and only then does it end.
      if (touch->phase == TouchPhase::Began) return false;
      touch->moved += event.position - touch->position;
      touch->position = event.position;
      touch->phase = event.kind == Kind::Release ? TouchPhase::Ended : TouchPhase::Canceled;
      return true;
    case Kind::Scroll: scrolled_ += event.scroll; return true;
    case Kind::KeyDown:
    case Kind::KeyUp:
    case Kind::Text:
    case Kind::Composition: HandleKey(event); return true;
  }
  return true;
}

void Input::HandleKey(const InputEvent& event) {
  using Kind = InputEvent::Kind;
  keys_.push_back(event);
  // A key that is held down comes again and again.
  const bool isNew = event.kind == Kind::KeyDown && down_.insert(event.key).second;
  if (event.kind == Kind::KeyUp) down_.erase(event.key);
  // Comes after `down_` is updated, so a key let go while the panels take the keys does not remain
  // down.
  if (App::State<Panels>().WantsKeys()) return;

  if (InputField* field = InputField::Focused()) {
    if (event.kind == Kind::Text) field->Insert(event.text);
    if (event.kind == Kind::Composition) field->Compose(event.text);
    if (event.kind == Kind::KeyDown) {
      field->PressKey(event.key, down_.contains(SDLK_LCTRL) || down_.contains(SDLK_RCTRL),
          down_.contains(SDLK_LSHIFT) || down_.contains(SDLK_RSHIFT));
    }
  } else if (isNew) {
    // Repeats of a held key don't get here, nor do keys typed into a field.
    pressed_.insert(event.key);
  }
}

bool Input::IsDown(int key) const { return down_.contains(key) && !InputField::Focused(); }
bool Input::IsWriting() const { return InputField::Focused() || App::State<Panels>().WantsKeys(); }
bool Input::WasBackPressed() const { return WasPressed(SDLK_ESCAPE) || WasPressed(SDLK_AC_BACK); }
