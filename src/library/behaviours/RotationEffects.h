#pragma once

#include <map>
#include <memory>

#include "engine/Math.h"

// A turn that comes on top of others, or in their place.
class RotationEffect {
 public:
  enum class OverrideMode { ABSOLUTE, RELATIVE };

  virtual ~RotationEffect() = default;
  virtual Quat GetCurrentRotation() const = 0;
  virtual OverrideMode GetOverrideMode() const = 0;

  bool timeScaleIndependent = false;  // it goes on while game time stands still
  float intensity = 1;                // 0 to 1

 protected:
  double Now() const;
};

class ConstRotationModifier : public RotationEffect {
 public:
  Quat GetCurrentRotation() const override;
  OverrideMode GetOverrideMode() const override { return OverrideMode::ABSOLUTE; }
  void SetEnabled(bool on);

  float constAngle = 30;  // degrees about the line of sight

 private:
  bool enabled = true;
};

class ShakeRotationModifier : public RotationEffect {
 public:
  void StartShake() { startTime = Now(); }
  Quat GetCurrentRotation() const override;
  OverrideMode GetOverrideMode() const override { return OverrideMode::RELATIVE; }

  float shakeDuration = 0.5f;  // seconds; it dies away

 private:
  double startTime = -1000;
};

// Adds them up, the lowest priority first. There is room for ten of each.
class RotationEffectsController {
 public:
  explicit RotationEffectsController(bool timeScaleIndependent)
      : timeScaleIndependent(timeScaleIndependent) {}

  void AddModifier(float priority, std::shared_ptr<RotationEffect> effect);
  void RemoveModifier(float priority, const std::shared_ptr<RotationEffect>& effect);
  void ClearModifiers() { modifiers.clear(); }
  Quat CalculateCurrentRotation() const;

 private:
  std::map<float, std::shared_ptr<RotationEffect>> modifiers;
  bool timeScaleIndependent;
};
