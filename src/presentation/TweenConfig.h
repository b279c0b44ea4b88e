#pragma once

#include <optional>

#include "engine/Content.h"
#include "engine/Curve.h"
#include "engine/Hold.h"
#include "engine/Tween.h"
#include "screens/BlockInputType.h"

// One step of a movement that a designer sets up: fly, turn, fade. Many objects may run it at once.
// Its callback runs when it ends, and it locks inputs of the card game until after that. While the
// bot plays, the object is put in its place and the callback runs inside the call.
//
// Each kind answers one of the operations. With isUI, only the widget's own picture or text changes
// its colour, otherwise everything below the object does.
class TweenConfig : public Asset {
  COMPONENT(TweenConfig, Asset)

 public:
  virtual void Move(SceneObject& obj, Vec3 worldTarget, Action callback, bool isUI);
  virtual void Fade(SceneObject& obj, Action callback, bool isUI);
  virtual void ChangeColor(SceneObject& obj, Action callback, bool isUI);
  virtual void Scale(SceneObject& obj, Action callback, bool isUI);
  virtual void Rotate(
      SceneObject& obj, std::optional<Vec3> destination, Action callback, bool isUI);  // degrees

  BlockInputType blockInputType = BlockInputType::None;
  float time = 0.3f;  // seconds
  TweenEaseType easeType = TweenEaseType::linear;
  bool useCurve = false;
  Curve curve;  // over 0 to 1

 protected:
  static bool BotPlays();
  Timing MakeTiming() const;
  Timing MakeTiming(TweenEaseType ease, const Curve& curve) const;

  // The end of a step: the callback, and after it the inputs are free.
  Action End(SceneObject& obj, Action callback) const;
};

// Each axis at its own pace: `easeType` and `curve` are those of x.
class MoveConfig : public TweenConfig {
  COMPONENT(MoveConfig, TweenConfig)

 public:
  void Move(SceneObject& obj, Vec3 destination, Action callback, bool isUI) override;

  TweenEaseType YType = TweenEaseType::linear, ZType = TweenEaseType::linear;
  Curve YCurve, ZCurve;
};

class LineMoveConfig : public TweenConfig {
  COMPONENT(LineMoveConfig, TweenConfig)

 public:
  void Move(SceneObject& obj, Vec3 destination, Action callback, bool isUI) override;
};

// For who sets flights up: each arc that something flies along is drawn, with green lines from its
// ends to their control points.
struct FlightLines {
  bool areDrawn = false;
};

// Along an arc. Without offsets it leaves level and arrives from the side.
class SplineMoveConfig : public TweenConfig {
  COMPONENT(SplineMoveConfig, TweenConfig)

 public:
  void Move(SceneObject& obj, Vec3 destination, Action callback, bool isUI) override;
  virtual Bezier CreatePath(Vec3 start, Vec3 dest) const;

  Vec3 startControllOffset{0}, endControlOffset{0};
};

// Its arc begins 4 units further left.
class SplineMoveConfigModified : public SplineMoveConfig {
  COMPONENT(SplineMoveConfigModified, SplineMoveConfig)

 public:
  Bezier CreatePath(Vec3 start, Vec3 dest) const override;
};

// By an angle about an axis of the object. With angle 0 it turns straight to its destination. With
// another one and the axis [0, 0, -1] it makes up for how far it is from there, so that a whole
// turn ends on the destination.
class RotateConfig : public TweenConfig {
  COMPONENT(RotateConfig, TweenConfig)

 public:
  void Rotate(
      SceneObject& obj, std::optional<Vec3> destination, Action callback, bool isUI) override;

  Vec3 axis{0, 0, 1};
  float angle = 0;  // degrees

 private:
  float AngleFrom(const SceneObject& obj, std::optional<Vec3> destination) const;
};

// By another angle about another axis each time.
class RotateRandomConfig : public RotateConfig {
  COMPONENT(RotateRandomConfig, RotateConfig)

 public:
  void Rotate(
      SceneObject& obj, std::optional<Vec3> destination, Action callback, bool isUI) override;
  void GenerateRandomValues();

  float minAngle = 0, maxAngle = 0;
  Vec3 minAxis{0}, maxAxis{0};
};

// Straight to its destination.
class RotateToConfig : public TweenConfig {
  COMPONENT(RotateToConfig, TweenConfig)

 public:
  void Rotate(
      SceneObject& obj, std::optional<Vec3> destination, Action callback, bool isUI) override;
};

class ScaleConfig : public TweenConfig {
  COMPONENT(ScaleConfig, TweenConfig)

 public:
  void Scale(SceneObject& obj, Action callback, bool isUI) override;

  Vec3 targetScale{1};
};

class FadeConfig : public TweenConfig {
  COMPONENT(FadeConfig, TweenConfig)

 public:
  void Fade(SceneObject& obj, Action callback, bool isUI) override;

  float endAlpha = 0;
};

class ColorConfig : public TweenConfig {
  COMPONENT(ColorConfig, TweenConfig)

 public:
  void ChangeColor(SceneObject& obj, Action callback, bool isUI) override;

  Color endColor;
};
