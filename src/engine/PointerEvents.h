#pragma once

#include <string>
#include <vector>

#include "engine/Component.h"

struct Touch;

// A finger, or the mouse, as widgets and colliders are told of it.
struct Pointer {
  int finger = 0;    // 0 is the mouse
  Vec2 position{0};  // pixels, from the screen's lower left corner
  Vec2 moved{0};     // since the last frame
  Vec2 pressedAt{0};
};

// Joined by components that want to hear of fingers on their widget, or on the collider of an
// object in the world. The front one under the finger is found; it, or the nearest object above it
// in the tree that joins, is told, and nothing behind it.
class PointerEvents {
 public:
  virtual ~PointerEvents() = default;
  virtual void OnPointerDown(const Pointer&) {}
  virtual void OnPointerUp(const Pointer&) {}     // wherever the finger is, or when a drag begins
  virtual void OnPointerClick(const Pointer&) {}  // lifted where it was pressed
  virtual void OnPointerEnter(const Pointer&) {}  // also told to all that lie above in the tree
  virtual void OnPointerExit(const Pointer&) {}
};

// Joined by what is dragged. A drag that begins on a button inside a scroll view is the scroll
// view's, and no click any more.
class DragEvents {
 public:
  virtual ~DragEvents() = default;
  virtual void OnGrab(const Pointer&) {}  // a finger is put down; a drag may follow
  virtual void OnDragBegin(const Pointer&) {}
  virtual void OnDrag(const Pointer&) {}
  virtual void OnDragEnd(const Pointer&) {}
  virtual void OnScroll(const Pointer&, Vec2 lines) {}  // by the wheel, to the right and up
};

// Brings what the player does to widgets and colliders: App::State<Pointers>().
class Pointers {
 public:
  void Step();  // at the start of each step, after Input

  // The front widget that catches taps there, else the nearest collider; null: nothing. Canvases of
  // the layer Background lie behind the colliders.
  static SceneObject* ObjectAt(Vec2 screenPoint);

  // For who wonders why a tap does nothing: developers' games log what it has met, and whoever
  // refuses it says why.
  void Explain(const std::string& what) const;
  bool explains = false;

 private:
  struct Finger {
    Pointer pointer;
    Ref<SceneObject> pressed;  // hears of the release, and of a click
    Ref<SceneObject> dragged;  // takes a drag
    bool drags = false;
    std::vector<Ref<SceneObject>> entered;
  };

  Finger& FingerOf(int finger);
  void Handle(const Touch& touch);
  void Press(int finger);
  void Move(int finger);
  void Lift(int finger, bool clicks);
  void Hover(int finger, SceneObject* over);

  std::vector<Finger> fingers_;
};
