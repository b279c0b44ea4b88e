/*
 * Turns the wheel and brings it to rest on the slot that OnRewardSelected names. StartSpin begins
 * without a goal and clears the index, so the reward must be given after it. The clips call
 * OnSpinFinished, which triggers Stop once a reward is known, and DirectSpinnerToDestination,
 * which makes the final turn and reports its end.
 */
#include "economy/WheelOfFortuneSpinner.h"

#include <cmath>

#include "economy/WheelOfFortuneSlot.h"
#include "engine/Animator.h"
#include "engine/App.h"
#include "engine/Random.h"
#include "sound/AudioManager.h"

DESCRIBE(
    WheelOfFortuneSpinner, slots, pinSound, easingType, OnSpinFinished, DirectSpinnerToDestination)

constexpr float slotAngle = 45;
constexpr float startAngle = 90;

// It doesn't always stop in a slot's middle. From half a slot on, the bee would sit on another
// prize than the player gets.
constexpr float angleSpread = 21;

void WheelOfFortuneSpinner::Validate() const {
  if (slots.size() != WheelManager::numberOfWheelParts)
    throw std::runtime_error("It needs 8 slots");
  Get<Animator>().NeedsTriggers({"Start", "Stop"});
  Get<Animator>().NeedsCalls({"OnSpinFinished", "DirectSpinnerToDestination"});
}

void WheelOfFortuneSpinner::InitAllSlots(const std::vector<WheelContent>& contents) {
  for (size_t i = 0; i < slots.size(); ++i) slots[i]->InitSlot(contents.at(i));
}

void WheelOfFortuneSpinner::StartSpin(Action completed) {
  onSpinCompleted = std::move(completed);
  isSpinning = true;
  rewardIndex = -1;
  currentSlot = 0;
  Get<Animator>().Trigger("Start");
}

void WheelOfFortuneSpinner::OnRewardSelected(int index) {
  rewardIndex = index;
  // Slot 3 lies at 135 degrees and gets an angle from 114 to 156, inside its borders at 112.5 and
  // 157.5.
  finalAngle = static_cast<float>(index) * slotAngle +
               App::State<Random>().Between(-angleSpread, angleSpread);
}

void WheelOfFortuneSpinner::OnSpinFinished() {
  if (rewardIndex >= 0) Get<Animator>().Trigger("Stop");
}

// The first slots would come too soon for a heavy wheel: it goes around once more.
void WheelOfFortuneSpinner::DirectSpinnerToDestination() {
  // Slot 2 thus takes 10.1 seconds for about 450 degrees, while slot 3 takes 3.1 seconds for about
  // 135.
  const bool isNear = rewardIndex <= 2;
  const int slotsToGo = isNear ? rewardIndex + WheelManager::numberOfWheelParts : rewardIndex;
  const float angle = isNear ? finalAngle + 360 : finalAngle;
  const float seconds = static_cast<float>(slotsToGo) + 0.1f;
  // Taking off what z already differs from startAngle makes the turn end at 90 - angle, wherever
  // the wheel stood before.
  finalTurn = TurnBy(Owner(), Vec3(0, 0, 1), -angle - (Owner().Angles().z - startAngle),
      Space::Local, {.seconds = seconds, .ease = easingType}, Do([this] {
        isSpinning = false;
        onSpinCompleted();
      }));
}

void WheelOfFortuneSpinner::ResetSpinner() {
  // Cancelled first, or a turn still running would move the wheel away from its rest.
  finalTurn.Cancel();
  isSpinning = false;
  Get<Animator>().Play("Rest");
  Owner().SetAngles({0, 0, startAngle});
}

int WheelOfFortuneSpinner::SlotBelowBee() const {
  const float angle = std::fmod(Owner().Angles().z + 360, 360.0f);
  // At rest z is 90: (360 - 67.5) / 45 is 6.5, cut to 6, and 8 % 8 gives slot 0. At 45 it is 7.5,
  // and 9 % 8 gives slot 1.
  return (static_cast<int>((360 - (angle - slotAngle / 2)) / slotAngle) + 2) %
         WheelManager::numberOfWheelParts;
}

void WheelOfFortuneSpinner::Update() {
  if (!isSpinning || std::exchange(currentSlot, SlotBelowBee()) == currentSlot) return;
  slots[currentSlot]->Bump();
  Manager::Get<AudioManager>()->PlaySound(pinSound);
}
