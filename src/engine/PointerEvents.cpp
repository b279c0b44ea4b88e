/*
 * Turns the touches and the mouse of each step into calls on the components that take pointer or
 * drag events. Step hands each touch to Handle, which updates the stored state of that finger and
 * leads on to Press, Move, Lift and Hover. These ask ObjectAt what lies under the point, and the
 * nearest object from there upwards with a fitting component is told. Events can change objects
 * and fingers while they run, so state is copied or stored before anyone is told, and objects are
 * held by Ref.
 */
#include "engine/PointerEvents.h"

#include <algorithm>
#include <tuple>

#include "engine/App.h"
#include "engine/Canvas.h"
#include "engine/CanvasGroup.h"
#include "engine/ClipArea.h"
#include "engine/Collider.h"
#include "engine/Control.h"
#include "engine/Input.h"
#include "engine/InputField.h"
#include "engine/Log.h"
#include "engine/Panels.h"
#include "engine/Scenes.h"
#include "engine/Screen.h"
#include "engine/WidgetGraphic.h"

// ---- What lies under a finger

namespace {

bool CatchesTaps(const SceneObject& object) {
  return std::ranges::any_of(object.Components(), [](const auto& component) {
    // The type is tested first, as the cast below relies on it.
    if (!component->IsRunning() || !component->GetType().Is(WidgetGraphic::type)) return false;
    return static_cast<const WidgetGraphic&>(*component).catchesTaps;
  });
}

// The front widget of a tree that catches a tap there. Later siblings lie above earlier ones, and
// children above their parents.
SceneObject* FrontWidget(SceneObject& object, Vec3 parentPoint) {
  if (!object.Alive() || !object.IsActiveSelf()) return nullptr;
  // Undoes position, rotation and scale in this order to get from the parent's space into the
  // object's own. At position 10 with a scale of 2, the point 14 becomes 2.
  const Vec3 turned = glm::conjugate(object.rotation) * (parentPoint - object.position);
  // A flat object covers nothing, and the next line would divide by zero.
  if (object.scale.x == 0 || object.scale.y == 0) return nullptr;
  const Vec3 point = turned / Vec3(object.scale.x, object.scale.y, 1);

  const Widget* widget = object.Find<Widget>();
  const bool isInside = widget && widget->LocalRect().Contains(point);
  const CanvasGroup* group = object.Find<CanvasGroup>();
  // Leaves out the whole branch, children included, so the tap goes on to what lies behind.
  if (group && group->IsRunning() && !group->blocksTaps) return nullptr;
  const ClipArea* clip = object.Find<ClipArea>();
  // Without a clip area, children are searched even where they stick out of this object. With one,
  // nothing outside its rectangle can be hit, nor can anything when it has no widget.
  if (clip && clip->IsRunning() && !isInside) return nullptr;
  for (int i = object.ChildCount() - 1; i >= 0; --i) {
    if (SceneObject* front = FrontWidget(object.Child(i), point)) return front;
  }
  return isInside && CatchesTaps(object) ? &object : nullptr;
}

// The front one first: overlays, then by layer and order; of equal ones the later in the tree.
std::vector<Ref<Canvas>> CanvasesFrontToBack() {
  std::vector<Ref<Canvas>> canvases = FindAllInWorld<Canvas>();
  // Puts later canvases first, and the sort below keeps that order among equals.
  std::ranges::reverse(canvases);
  const auto isBefore = [](const Ref<Canvas>& a, const Ref<Canvas>& b) {
    return std::tuple(a->IsOverlay(), a->sortingLayer, a->order) >
           std::tuple(b->IsOverlay(), b->sortingLayer, b->order);
  };
  // An insertion sort: all before `end` is in order, and upper_bound puts the next canvas behind
  // its equals. An unstable sort could swap canvases of equal rank.
  for (auto end = canvases.begin(); end != canvases.end(); ++end) {
    std::rotate(std::upper_bound(canvases.begin(), end, *end, isBefore), end, end + 1);
  }
  return canvases;
}

SceneObject* WidgetAt(Vec2 screenPoint, bool behindTheBoard) {
  for (const Ref<Canvas>& canvas : CanvasesFrontToBack()) {
    const bool isBehind = !canvas->IsOverlay() && canvas->sortingLayer == SortingLayer::Background;
    if (isBehind != behindTheBoard || !canvas->IsRunning()) continue;
    // FrontWidget undoes the canvas object's own transform itself, so it needs the point in the
    // space of the parent.
    const SceneObject* parent = canvas->Owner().Parent();
    const Vec3 point = parent->ToLocal(canvas->ToWorld(screenPoint));
    if (SceneObject* front = FrontWidget(canvas->Owner(), point)) return front;
  }
  return nullptr;
}

template <class Events>
bool Joins(const Component& component) {
  // The events are an interface beside Component, so only a dynamic_cast can tell whether this
  // component has it.
  return component.IsRunning() && dynamic_cast<const Events*>(&component);
}

// The nearest object, from this one up, with a component that joins.
template <class Events>
SceneObject* Joining(SceneObject* object) {
  const auto joins = [](const auto& component) { return Joins<Events>(*component); };
  while (object && std::ranges::none_of(object->Components(), joins)) object = object->Parent();
  return object;
}

template <class Events, class Call>
void Tell(const Ref<SceneObject>& object, Call call) {
  if (!object || !object->IsActive()) return;
  std::vector<Ref<Component>> joining;  // a call may change the object
  for (const auto& component : object->Components()) {
    if (Joins<Events>(*component)) joining.push_back(*component);
  }
  // An earlier call may have destroyed a later component, so each Ref is tested just before its
  // turn.
  for (const Ref<Component>& component : joining) {
    if (component) Guarded(*component, [&] { call(dynamic_cast<Events&>(*component)); });
  }
}

}  // namespace

SceneObject* Pointers::ObjectAt(Vec2 screenPoint) {
  // The order decides who gets the tap: a panel swallows it, then come the canvases in front, the
  // first collider picked, and last the canvases on the background layer.
  if (App::State<Panels>().Covers(screenPoint)) return nullptr;
  if (SceneObject* widget = WidgetAt(screenPoint, false)) return widget;
  const std::vector<Ref<Collider>> colliders = Collider::Pick(screenPoint);
  return colliders.empty() ? WidgetAt(screenPoint, true) : &colliders.front()->Owner();
}

// ---- Why a tap does nothing

static std::string WhatTapMeets(const SceneObject* front, const SceneObject* told) {
  if (!front) return "meets nothing";
  const std::string meets = "meets " + front->Name();
  if (!told) return meets + ", which has no use for it";
  // The control is sought on the object that is told, not on the part that was hit, since that is
  // where a tap takes effect.
  const Control* control = told->Find<Control>();
  return meets + (told == front ? "" : ", a part of " + told->name) +
         (control && !control->IsInteractable() ? ", which is switched off" : "");
}

void Pointers::Explain(const std::string& what) const {
  if (explains) Log("[TAP] " + what);
}

// ---- What the player does

void Pointers::Step() {
  const Input& input = App::State<Input>();
  // A copy, so that what the events do to the input can't disturb the loop or the search below.
  const std::vector<Touch> touches(input.Touches().begin(), input.Touches().end());
  for (const Touch& touch : touches) Handle(touch);

  const Vec2 mouse = input.MousePosition();
  // The mouse goes by the number 0. While finger 0 is among the touches, Handle has already dealt
  // with it, so hovering is done here only without it and only after a move.
  const bool isPressed = std::ranges::find(touches, 0, &Touch::finger) != touches.end();
  if (Finger& finger = FingerOf(0); !isPressed && finger.pointer.position != mouse) {
    finger.pointer.position = mouse;
    Hover(0, ObjectAt(mouse));
  }
  if (const Vec2 lines = input.Scrolled(); lines != Vec2(0)) {
    const Pointer pointer = FingerOf(0).pointer;
    Tell<DragEvents>(Joining<DragEvents>(ObjectAt(mouse)),
        [&](DragEvents& events) { events.OnScroll(pointer, lines); });
  }
}

// Adds a finger at its first use. Callers fetch it again after telling events instead of holding
// on to the reference.
Pointers::Finger& Pointers::FingerOf(int finger) {
  const auto known = std::ranges::find(
      fingers_, finger, [](const Finger& candidate) { return candidate.pointer.finger; });
  if (known != fingers_.end()) return *known;
  return fingers_.emplace_back(Finger{.pointer = {.finger = finger}});
}

void Pointers::Handle(const Touch& touch) {
  Pointer& pointer = FingerOf(touch.finger).pointer;
  pointer.position = touch.position;
  pointer.moved = touch.moved;
  switch (touch.phase) {
    case TouchPhase::Began: return Press(touch.finger);
    case TouchPhase::Moved:
      // Hovering comes first, so enter and exit are heard before the drag goes on.
      Hover(touch.finger, ObjectAt(touch.position));
      return Move(touch.finger);
    case TouchPhase::Stationary: return;
    // The last stretch still counts: a quick swipe may pass the tolerance only on this step, and
    // then it begins, moves and ends its drag here.
    case TouchPhase::Ended: Move(touch.finger); return Lift(touch.finger, true);
    // Those concerned still hear that the press and the drag are over, but nothing is clicked.
    case TouchPhase::Canceled: return Lift(touch.finger, false);
  }
}

void Pointers::Press(int number) {
  SceneObject* under = ObjectAt(FingerOf(number).pointer.position);
  // A press elsewhere ends the editing before any other object hears of the press. One on
  // something below the field's owner leaves it focused.
  if (InputField* field = InputField::Focused();
      field && !(under && under->IsBelow(field->Owner()))) {
    field->EndEdit();
  }
  Hover(number, under);

  // Fetched only now, because the events of Hover may have changed the fingers.
  Finger& finger = FingerOf(number);
  finger.pointer.pressedAt = finger.pointer.position;
  finger.pressed = Joining<PointerEvents>(under);
  finger.dragged = Joining<DragEvents>(under);
  finger.drags = false;
  const Finger now = finger;
  Explain(WhatTapMeets(under, now.pressed.Get()));
  // A grab is told on every press, before anyone knows whether a drag will follow.
  Tell<DragEvents>(now.dragged, [&](DragEvents& events) { events.OnGrab(now.pointer); });
  Tell<PointerEvents>(
      now.pressed, [&](PointerEvents& events) { events.OnPointerDown(now.pointer); });
}

void Pointers::Move(int number) {
  // A copy for the calls below, so lasting changes have to go through FingerOf.
  Finger finger = FingerOf(number);
  const Pointer& pointer = finger.pointer;
  if (!finger.drags) {
    // At a screen height of 1080 this is 16.2, measured from where the press began, so slow
    // creeping adds up too.
    const float tolerance = 0.015f * App::State<Screen>().size.y;  // fingers tremble
    if (!finger.dragged || glm::distance(pointer.position, pointer.pressedAt) < tolerance) return;
    FingerOf(number).drags = true;
    // When a button lies in a list that scrolls, the list takes over: the button is released, and
    // as `pressed` is cleared, Lift won't click it. An object that takes both keeps its press and
    // can still be clicked after a drag.
    if (finger.pressed != finger.dragged) {
      FingerOf(number).pressed = nullptr;
      Tell<PointerEvents>(
          finger.pressed, [&](PointerEvents& events) { events.OnPointerUp(pointer); });
    }
    Tell<DragEvents>(finger.dragged, [&](DragEvents& events) { events.OnDragBegin(pointer); });
  }
  // Also runs on the step that begins the drag, so OnDragBegin is followed by a first OnDrag at
  // once.
  Tell<DragEvents>(finger.dragged, [&](DragEvents& events) { events.OnDrag(pointer); });
}

void Pointers::Lift(int number, bool clicks) {
  const Finger finger = FingerOf(number);
  const Pointer& pointer = finger.pointer;
  // Cleared before anyone is told, so that nothing started by these events finds the old press.
  FingerOf(number).pressed = FingerOf(number).dragged = nullptr;

  // Worked out before OnPointerUp, which might move or remove the object. What counts is the
  // object that joins, so pressing on a button's label and letting go on its edge is still a
  // click.
  const bool isOver = finger.pressed && clicks &&
                      finger.pressed == Ref(Joining<PointerEvents>(ObjectAt(pointer.position)));
  Tell<PointerEvents>(finger.pressed, [&](PointerEvents& events) { events.OnPointerUp(pointer); });
  if (finger.drags) {
    Tell<DragEvents>(finger.dragged, [&](DragEvents& events) { events.OnDragEnd(pointer); });
  }
  if (isOver) {
    Tell<PointerEvents>(
        finger.pressed, [&](PointerEvents& events) { events.OnPointerClick(pointer); });
  }
  if (number != 0) Hover(number, nullptr);  // a mouse stays where it is
}

void Pointers::Hover(int number, SceneObject* over) {
  const Pointer pointer = FingerOf(number).pointer;
  std::vector<Ref<SceneObject>> now;
  // Gathers the whole chain of joining objects up to the root, not just the front one, so a parent
  // stays entered while the pointer moves among its children.
  for (SceneObject* object = Joining<PointerEvents>(over); object;
      object = Joining<PointerEvents>(object->Parent())) {
    now.push_back(*object);
  }
  // Stored before the calls, so a nested Hover compares with the new chain.
  const std::vector<Ref<SceneObject>> before = std::exchange(FingerOf(number).entered, now);
  const auto tellNew = [](const auto& these, const auto& others, auto call) {
    for (const Ref<SceneObject>& object : these) {
      if (std::ranges::find(others, object) == others.end()) Tell<PointerEvents>(object, call);
    }
  };
  // Exits come before enters. Going from A to B within P, the chains are A, P and B, P: A hears
  // the exit, B the enter, and P nothing.
  tellNew(before, now, [&](PointerEvents& events) { events.OnPointerExit(pointer); });
  tellNew(now, before, [&](PointerEvents& events) { events.OnPointerEnter(pointer); });
}
