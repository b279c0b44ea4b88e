/*
 * Draws the streak as a row of pins on a bar that grows with them. ShowStreakEffect sends a symbol
 * from the played card to its pin; on landing, UpdateStreak compares that step with what the
 * StreakManager now holds and lights the pins if it still applies. A step with a reward also
 * triggers "Shake", whose clip calls StreakHolder::GetReward. OnUndo and LoseAllPins redraw the
 * pins at once, with no flight.
 */
#include "mechanics/StreakUI.h"

#include <algorithm>
#include <stdexcept>

#include "engine/Animator.h"
#include "engine/Image.h"
#include "engine/Tween.h"
#include "engine/Widget.h"
#include "framework/PositionVariables.h"
#include "game/BoardCard.h"
#include "mechanics/StreakPin.h"
#include "presentation/ComboColorEffect.h"
#include "presentation/TweeningManager.h"
#include "sound/AudioManager.h"

DESCRIBE(StreakUI, streakPins, streakEffectTemplate, streakRewardImage, bar, barLengthWithoutPins,
    pinDistance, longestVine, prizePosition)
DESCRIBE(StreakHolder, GetReward)

namespace {

constexpr float effectDepth = -9;  // above the cards
constexpr float prizeDepth = -5;
constexpr float growSeconds = 0.3f;

}  // namespace

void StreakHolder::GetReward() { Manager::Get<StreakManager>()->GetReward(); }

void StreakUI::Validate() const {
  if (streakPins.empty() || !streakEffectTemplate || !streakRewardImage || !bar || !prizePosition) {
    throw std::runtime_error("A part of the streak bar is not assigned");
  }
  Get<Animator>().NeedsTriggers({"Shake", "HideUnknown", "IsClose"});
  Get<Animator>().NeedsCalls({"GetReward"});
}

void StreakUI::Init() {
  for (const Ref<StreakPin>& pin : streakPins) pin->Init();
}

// Creates nothing: the pins exist already, and the first maxStreak of them are switched on, the
// others off. An unchanged count returns early, so a growing bar is not started anew by each card.
void StreakUI::TryToCreateNewPins(int maxStreak) {
  if (maxStreak == currentPinsCount) return;
  currentPinsCount = maxStreak;
  // With the default values, up to six pins stand 42 apart (252 / 42 = 6), while eight move
  // together to 252 / 8 = 31.5.
  const float distance = std::min(pinDistance, longestVine / static_cast<float>(maxStreak));
  // The first pin is the origin of the row. It gets its own position back at i = 0, so repeated
  // calls don't shift the row.
  const Vec2 first = streakPins[0]->Get<Widget>().AnchoredPosition();
  for (int i = 0; i < static_cast<int>(streakPins.size()); ++i) {
    streakPins[i]->Owner().SetActive(i < maxStreak);
    const Vec2 fromFirst(distance * static_cast<float>(i), 0);
    streakPins[i]->Get<Widget>().SetAnchoredPosition(first + fromFirst);
  }
  const float length = barLengthWithoutPins + distance * static_cast<float>(maxStreak);
  // An earlier growth must end first, or two tweens would set the width in turn. The new one
  // starts from the present width, so the bar doesn't jump.
  DropTweens(bar->Owner());
  ChangeValue(bar->Owner(), bar->Size().x, length, Do([this](float x) {
    bar->SetSize({x, bar->Size().y});
  }),
      {.seconds = growSeconds, .ease = TweenEaseType::easeInOutQuad});
}

void StreakUI::PublishPrizePosition() {
  prizePosition->value = streakRewardImage->Owner().WorldPosition();
  // Only x and y follow the image; whoever reads the variable gets a fixed depth.
  prizePosition->value.z = prizeDepth;
}

void StreakUI::SetRewardImage(Ref<Picture> sprite) {
  streakRewardImage->SetPicture(sprite);
  // The exchange clears the flag, so "HideUnknown" fires for the first picture and not for later
  // ones.
  if (std::exchange(isUnknownStreakShown, false)) Get<Animator>().Trigger("HideUnknown");
}

// ---- A card counts

void StreakUI::ShowStreakEffect(const Step& step) {
  // A pin index out of range throws here, before anything is instantiated. Light relies on this
  // when it indexes without a check.
  const StreakPin& pin = *streakPins.at(step->pinIndex);
  SceneObject& effect = streakEffectTemplate->Instantiate();
  effect.Get<ComboColorEffect>().SetSprite(StreakPin::ColorOf(step->lastCard.color));
  Vec3 start = step->lastBoardCard->Owner().WorldPosition();
  start.z = effectDepth;
  effect.SetWorldPosition(start);
  Vec3 end = pin.Owner().WorldPosition();
  end.z = effectDepth;
  // The step is captured by copy because UpdateStreak needs it after the flight, when the caller's
  // reference may be gone.
  Manager::Get<TweeningManager>()->TweenStreakSymbol(
      effect, end, Do([this, step, effect = Ref(effect)] {
        effect->Destroy();
        UpdateStreak(step);
      }));
}

void StreakUI::UpdateStreak(const Step& step) {
  // The move may be undone while its symbol is in the air. Landing must then leave alone what
  // OnUndo has drawn.
  if (step->wasUndone) return;
  ShowIfClose();
  // Meanwhile a talon card may have ended the streak.
  const StreakVizualizationData& current = *Manager::Get<StreakManager>()->GetCurrentStreakData();
  // The streak may be ahead of this step when cards are played quickly: step 3 of 5 is still drawn
  // at 4 of 5. If the streak has fallen back to 0, or has another length by now, the pins stay as
  // they are.
  if (current.currentStreak >= step->currentStreak && current.maxStreak == step->maxStreak) {
    Light(*step);
  }
  // Outside the check above, because the clip hands the reward over even if the streak has moved
  // on.
  if (step->reward.reward) Get<Animator>().Trigger("Shake");
}

void StreakUI::Light(const StreakVizualizationData& step) {
  // A completed step shows just the pins up to its own: pinIndex 4 gives five, whatever length the
  // next streak has.
  TryToCreateNewPins(step.CompletedStreak() ? step.pinIndex + 1 : step.maxStreak);
  for (int i = 0; i < static_cast<int>(streakPins.size()); ++i) {
    // For pinIndex 2, pins 0 and 1 are Activated, pin 2 is Active and the rest are Lost. Only pin
    // 2 is coloured below; the earlier ones keep the colour they had.
    streakPins[i]->SetState(i < step.pinIndex    ? StreakPinState::Activated
                            : i == step.pinIndex ? StreakPinState::Active
                                                 : StreakPinState::Lost);
  }
  streakPins[step.pinIndex]->SetColorAndSprite(step.lastCard.color);
}

void StreakUI::ShowIfClose() {
  Get<Animator>().Set("IsClose", Manager::Get<StreakManager>()->IsStreakAlmostCompleted());
}

void StreakUI::LoseAllPins() {
  Get<Animator>().Set("IsClose", false);
  for (const Ref<StreakPin>& pin : streakPins) pin->SetState(StreakPinState::Lost);
}

// Reads everything from the StreakManager, so the manager must have taken the step back before
// this is called.
void StreakUI::OnUndo() {
  const StreakManager& streaks = *Manager::Get<StreakManager>();
  const std::vector<CardColor> colors = streaks.GetStreakColors();
  TryToCreateNewPins(streaks.currentMaxStreak);
  ShowIfClose();
  for (size_t i = 0; i < streakPins.size(); ++i) {
    StreakPin& pin = *streakPins[i];
    if (i >= colors.size()) {
      pin.SetState(StreakPinState::Lost);
      continue;
    }
    pin.SetColorAndSprite(colors[i]);
    // A pin that is lit already keeps its state; only the others are set to Activated.
    if (!pin.IsLit()) pin.SetState(StreakPinState::Activated);
  }
}

// ---- Sound

void StreakUI::PlayProperStreakSound() {
  constexpr int rising = 9, combos = 7;  // sounds of each kind
  const int count = Manager::Get<StreakManager>()->streakSoundCount;
  if (count == 0) return;
  // Count 9 plays "game_streak_increase9", 10 plays "game_combo1", and from 16 on it stays at
  // "game_combo7".
  Manager::Get<AudioManager>()->PlaySound(
      count <= rising ? "game_streak_increase" + std::to_string(count)
                      : "game_combo" + std::to_string(std::min(count - rising, combos)));
}
