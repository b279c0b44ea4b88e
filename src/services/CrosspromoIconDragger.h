#pragma once

#include <string>

#include "engine/PointerEvents.h"
#include "engine/Routine.h"

class Canvas;
class Picture;
class Widget;

// The icon of another program: it follows the finger that holds it, drifts home when it was let go,
// and calls back a moment after a tap. Its look is the template Crosspromo/Prefab, whose part
// "Icon" gets the picture.
class CrosspromoIconDragger : public Component, public PointerEvents {
  COMPONENT(CrosspromoIconDragger, Component)

 public:
  // Places are parts of the screen, from its lower left corner. Near an edge it moves inwards until
  // all of it is seen. Null when the template is missing.
  static SceneObject* Create(Canvas& canvas, Vec2 percentPosOnScreen, const std::string& headerText,
      Picture& picture, const Action& onClick);
  static Vec2 GetPercentPosOnScreen(const Widget& widget);

  void OnPointerDown(const Pointer& pointer) override;
  void OnPointerUp(const Pointer& pointer) override;

 private:
  void Validate() const override;
  void OnStart() override;
  void Update() override;
  Routine ClickCO();
  Vec2 Anchor() const;
  Vec2 FingerPlace() const;
  void MoveTowards(Vec2 place, float part);

  Action onClick;
  Vec2 basePercentPos{0}, destPercentPos{0};               // its home, and where it goes
  int fingerId = -1;                                       // -1: none holds it
  double downTime = 0, upTime = -100, lastUpdateTime = 0;  // real time
};
