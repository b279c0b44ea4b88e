/*
 * Shows in the garden how many levels are left until the free wheel, and opens the wheels. OnStart
 * forgets the old count, and Update waits until WheelManager has a new one from the server; at 0
 * it starts OpenFreeWheelCO if no wheel has been opened yet. Taps go to TryToOpenWheel, which does
 * nothing while that routine runs or the count is unknown.
 */
#include "economy/WheelOfFortuneHubIcon.h"

#include "economy/WheelManager.h"
#include "engine/Animator.h"
#include "engine/Button.h"
#include "engine/Text.h"
#include "framework/PositionVariables.h"
#include "game/MinigameManager.h"
#include "model/ModelManager.h"
#include "model/TranslationsManager.h"
#include "model/WheelModule.h"
#include "screens/ButtonExtension.h"
#include "screens/GenericPopupState.h"
#include "screens/StateMachineManager.h"
#include "story/GardenManager.h"

DESCRIBE(WheelOfFortuneHubIcon, animator, button, wheelSpinText, playButtonPosition)

static const WheelModule& Switches() { return *ModelManager::GetModule<WheelModule>(); }

void WheelOfFortuneHubIcon::Validate() const { animator->NeedsTriggers({"Shake"}); }

void WheelOfFortuneHubIcon::OnStart() {
  if (!Manager::Contains<WheelManager>()) return SetEnabled(false);  // it is only looked at
  if (!Switches().IsWheelOn()) return Owner().SetActive(false);
  ButtonExtension::AddClickListener(button, Do(&WheelOfFortuneHubIcon::TryToOpenWheel), true);
  TheWheel().lvlToNextWheel = -1;  // levels may have been won since
  // Lets the free wheel open by itself again; StartWheel sets the flag at the first opening, by
  // whichever way it comes.
  TheWheel().hasOpened = false;
  wheelSpinText->SetText("");
}

void WheelOfFortuneHubIcon::Update() {
  const int levels = TheWheel().lvlToNextWheel;
  // The exchange stores the new count and returns the old one, so the rest runs only when the
  // count has changed.
  if (levels < 0 || std::exchange(shownLevels, levels) == levels) return;
  RefreshText();
  if (levels == 0 && !isOpening && !TheWheel().hasOpened) OpenFreeWheelCO();
}

void WheelOfFortuneHubIcon::RefreshText() {
  const char* key = "spin.at.level";
  // A free spin that is ready goes before the all-time wheel, as it does in TryToOpenWheel.
  if (shownLevels == 0) {
    key = "spin.ready";
  } else if (Switches().ShouldShowAllTimeWheel(TheLevel().levelProgress)) {
    key = "spin.alltime";
  }
  TranslationsManager::LocalizeTextHolder(wheelSpinText, key, "", {std::to_string(shownLevels)});
}

// Popups come first: only the time that the garden is on top counts.
Routine WheelOfFortuneHubIcon::OpenFreeWheelCO() {
  constexpr int ticksToShake = 5, ticksToOpen = 15;
  isOpening = true;
  Hold announcement;
  for (int ticks = 0; ticks < ticksToOpen;) {
    const bool isInGarden = GardenManager::IsOnTop();
    if (!isInGarden) announcement.reset();  // something else came first
    // Ticks pause while something covers the garden; they don't start over. Undisturbed, the fifth
    // comes after 0.4 seconds and the fifteenth after 1.4, as the first is counted without
    // waiting.
    if (isInGarden && ++ticks == ticksToShake) {
      // Kept until the routine ends. If the garden is covered after this, it isn't taken again,
      // since the fifth tick comes only once.
      announcement = Manager::Get<GardenManager>()->comingNext.Take();
      animator->Trigger("Shake");
    }
    if (ticks < ticksToOpen) co_await Seconds(0.1);
  }
  TheWheel().StartWheelFree();
  co_await Seconds(0.1);  // for the server's answer
  isOpening = false;
}

void WheelOfFortuneHubIcon::TryToOpenWheel() {
  if (isOpening || shownLevels < 0) return;
  if (shownLevels == 0) return TheWheel().StartWheelFree();  // it was closed before it had turned
  if (Switches().IsPremiumWheelOnButtonEnabled()) return TheWheel().StartWheelPremium(false);
  if (Switches().ShouldShowAllTimeWheel(TheLevel().levelProgress)) {
    return TheWheel().StartWheelPremium(true);
  }
  OpenWheelPopup();
}

void WheelOfFortuneHubIcon::OpenWheelPopup() {
  if (!Manager::Get<GardenManager>()->TakesPresses()) return;
  // The button's position is read when the popup is built, not when it is queued.
  TheScreens().EnqueueState("MainHubState", Do([this] {
    GenericPopupStateParameter::Builder(
        "wheel.of.fortune.popup.title", "wheel.of.fortune.popup.description")
        .SetAcceptButton("ok")
        .SetCharacter(CharacterPosition::Left, 4)
        .SetArrow(playButtonPosition->value, {0.3f, 0.75f}, -30)
        .Push();
  }));
}
