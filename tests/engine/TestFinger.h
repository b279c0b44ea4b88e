#pragma once

#include "TestApp.h"
#include "engine/Camera.h"
#include "engine/Input.h"
#include "engine/Widget.h"

// A finger on the screen of a running game. Each of its moves takes a frame.
struct TestFinger {
  App& app;
  int number = 0;
  Vec2 position{0};

  TestFinger& Press(Vec2 at) { return Do(InputEvent::Kind::Press, at); }
  TestFinger& MoveTo(Vec2 to) { return Do(InputEvent::Kind::Move, to); }
  TestFinger& Lift() { return Do(InputEvent::Kind::Release, position); }
  TestFinger& Tap(Vec2 at) { return Press(at).Lift(); }
  TestFinger& Tap(const SceneObject& object) { return Tap(PlaceOf(object)); }

  // The middle of a widget, or the place of another object, in pixels.
  static Vec2 PlaceOf(const SceneObject& object) {
    const Widget* widget = object.Find<Widget>();
    return Camera::Main().WorldToScreen(widget ? widget->WorldCenter() : object.WorldPosition());
  }

 private:
  TestFinger& Do(InputEvent::Kind kind, Vec2 at) {
    position = at;
    App::State<Input>().Push({.kind = kind, .pointer = number, .position = at});
    app.Step(1 / 60.0);
    return *this;
  }
};
