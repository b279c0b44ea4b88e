#pragma once

#include <vector>

#include "engine/Component.h"

// A finger, or the mouse, as widgets and colliders are told of it.
struct Pointer {
  int finger = 0;    // 0 is the mouse
  Vec2 position{0};  // pixels, from the screen's lower left corner
  Vec2 moved{0};     // since the last frame
  Vec2 pressedAt{0};
  bool isDown = false;
  bool drags = false;  // it has moved too far for a click
};

// Joined by components that want to hear of fingers on their widget, or on the collider of an
// object in the world. The front widget under the finger is asked first; it, or the nearest object
// above it that joins, is told, and nothing behind it. Colliders are reached where no widget is.
class PointerEvents {
 public:
  virtual ~PointerEvents() = default;
  virtual void OnPointerDown(const Pointer&) {}
  virtual void OnPointerUp(const Pointer&) {}     // wherever the finger is lifted
  virtual void OnPointerClick(const Pointer&) {}  // lifted where it was pressed, without a drag
  virtual void OnPointerEnter(const Pointer&) {}  // also told to all that lie above in the tree
  virtual void OnPointerExit(const Pointer&) {}
};

// Joined by what is dragged. A scroll view gets the drag that begins on a button inside it.
class DragEvents {
 public:
  virtual ~DragEvents() = default;
  virtual void OnDragBegin(const Pointer&) {}
  virtual void OnDrag(const Pointer&) {}
  virtual void OnDragEnd(const Pointer&) {}
  virtual void OnScroll(const Pointer&, Vec2 lines) {}  // the mouse wheel
};

// Brings what the player did to widgets and colliders: App::State<Pointers>().
class Pointers {
 public:
  void Step();  // at the start of each step, after Input

  // The front widget that catches a tap there, or the nearest collider's object. Null: nothing.
  SceneObject* ObjectAt(Vec2 screenPoint) const;
  bool IsOverWidget(Vec2 screenPoint) const;

 private:
  struct Held {
    Pointer pointer;
    Ref<SceneObject> pressed, dragged;
    std::vector<Ref<SceneObject>> entered;
  };

  std::vector<Held> held_;
};
