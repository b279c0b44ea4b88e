#pragma once

#include <vector>

#include "engine/Ease.h"
#include "engine/Tween.h"

class WheelOfFortuneSlot;
struct WheelContent;

// Turns a wheel, and lets it come to rest on the part that the server has drawn. At 90 degrees the
// first slot lies below the bee.
class WheelOfFortuneSpinner : public Component {
  COMPONENT(WheelOfFortuneSpinner, Component)

 public:
  void InitAllSlots(const std::vector<WheelContent>& contents);
  void StartSpin(Action completed);  // it turns until somebody says where to stop
  void OnRewardSelected(int index);
  void ResetSpinner();

  std::vector<Ref<WheelOfFortuneSlot>> slots;
  std::string pinSound;  // when a slot comes by

 private:
  void Validate() const override;
  void Update() override;

  // Called by its clips.
  void OnSpinFinished();              // once around
  void DirectSpinnerToDestination();  // it has slowed down

  int SlotBelowBee() const;

  TweenEaseType easingType = TweenEaseType::easeOutQuad;
  Action onSpinCompleted;
  Tween finalTurn;
  int rewardIndex = -1;  // below 0 until it is known
  float finalAngle = 0;
  int currentSlot = 0;
  bool isSpinning = false;
};
