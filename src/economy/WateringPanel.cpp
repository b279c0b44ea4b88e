/*
 * Runs the garden's watering button: it counts down to the time the server gave, then shines and
 * waters on a tap. OnStart asks for the waiting time, WaitFor turns each answer into a point on
 * the app's clock, and Update compares that with the clock in every frame. Water sends the
 * request; OnWateringUsed then starts the next countdown and creates the can, or shows a popup if
 * the server refused.
 */
#include "economy/WateringPanel.h"

#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <cmath>

#include "economy/WateringCan.h"
#include "engine/Animator.h"
#include "engine/App.h"
#include "engine/Button.h"
#include "engine/CanvasGroup.h"
#include "engine/Text.h"
#include "engine/Widget.h"
#include "framework/GameEvent.h"
#include "framework/PositionVariables.h"
#include "game/MinigameManager.h"
#include "library/Misc.h"
#include "model/CurrencyModule.h"
#include "model/ModelManager.h"
#include "model/TranslationsManager.h"
#include "net/NetworkManager.h"
#include "player/CurrencyManager.h"
#include "player/SolitaireEventsSender.h"
#include "presentation/ScreenEffectsManager.h"
#include "protocol/Messages.h"
#include "screens/ButtonExtension.h"
#include "screens/GenericPopupState.h"
#include "screens/StateMachineManager.h"
#include "services/OneSignalManager.h"
#include "sound/AudioManager.h"
#include "story/GardenManager.h"
#include "story/TutorialManager.h"
#include "story/tutorial/TutorialObject.h"

DESCRIBE(WateringPanel, animator, button, timeText, wateringCan, wateringCanAnchor,
    connectedTutorial, wateringEvent, wateringButtonPosition)
OPTIONAL(WateringPanel, wateringCanAnchor)

void WateringPanel::Validate() const {
  animator->NeedsTriggers({"Shine", "Normal"});
  animator->NeedsStates({"Shake"});
}

void WateringPanel::OnStart() {
  if (!Manager::Contains<NetworkManager>()) return SetEnabled(false);  // it is only looked at
  ButtonExtension::AddClickListener(button, Do(&WateringPanel::OnClick), true);
  Show(false);
  Manager::Get<NetworkManager>()->GetWateringTime(Do(&WateringPanel::OnWateringTimeResponse));
}

void WateringPanel::OnWateringTimeResponse(const messages::WateringWaitTimeResponse& answer) {
  WaitFor(answer.time());
  const TutorialManager& tutorials = *Manager::Get<TutorialManager>();
  // While neither the basic tutorials nor this button's own is done, it stays hidden until
  // EnableWateringButton. The countdown runs all the same.
  Show(!tutorials.tutorialEnabled() || tutorials.AreBasicTutorialsFinished() ||
       connectedTutorial->isDone());
}

void WateringPanel::Show(bool on) {
  // Only the look and the tap are switched off. The object stays active, so Update goes on
  // counting while the button is hidden.
  Get<CanvasGroup>().alpha = on ? 1 : 0;
  button->interactable = on;
}

void WateringPanel::EnableWateringButton() {
  Show(true);
  animator->Trigger("Shine");
}

void WateringPanel::WaitFor(int seconds) {
  // Kept as a point in time, so no frame has to subtract from a counter. A negative answer means
  // ready now; it mustn't make the result negative, because below 0 stands for unknown.
  wateringTime = App::Current().Clock() + std::max(seconds, 0);
  isWateringShining = false;
}

void WateringPanel::Update() {
  if (wateringTime < 0) return;
  // Rounded up, so that a begun second still counts: with 0.2 left it shows 00:00:01. 14399 gives
  // 3 hours, 239 % 60 = 59 minutes and 59 seconds.
  const int remaining = static_cast<int>(std::ceil(wateringTime - App::Current().Clock()));
  if (remaining > 0) {
    return timeText->SetText(fmt::format(
        "{:02}:{:02}:{:02}", remaining / 3600 % 24, remaining / 60 % 60, remaining % 60));
  }
  timeText->SetText(Translate("free.credits"));
  // Shine is triggered once per wait, until WaitFor clears the flag. TellReady follows in every
  // frame, since the garden may come on top later.
  if (!std::exchange(isWateringShining, true)) animator->Trigger("Shine");
  TellReady();
}

void WateringPanel::TellReady() {
  wateringButtonPosition->value = button->Get<Widget>().WorldCenter();
  if (GardenManager::IsOnTop()) wateringEvent->Raise();
}

void WateringPanel::OnClick() {
  if (Manager::Get<GardenManager>()->TakesPresses()) Water();
}

void WateringPanel::Water() {
  // Who taps twice isn't told that the soil is wet while he waters it.
  GardenManager& garden = *Manager::Get<GardenManager>();
  if (can || garden.IsBusy()) return;
  // The coins are his, also when he has left the garden by then.
  CurrencyManager& balance = *Manager::Get<CurrencyManager>();
  // The reply is bound to the CurrencyManager and holds the panel only as a Ref, so it still works
  // when the panel is gone. Then just the balance is set, without can or countdown.
  const auto take = [&balance, panel = Ref<WateringPanel>(this)](
                        const messages::WateringUseResponse& answer) {
    if (panel) return panel->OnWateringUsed(answer);
    if (answer.success()) balance.SetCurrency(answer.currency());
  };
  const bool isAsking = Manager::Get<NetworkManager>()->OnWateringActivated(
      {balance.Do(take), Do([this] { asking.reset(); })});
  // Held only if a request went out, because it is the replies that let go of it.
  if (isAsking) asking = garden.comingNext.Take();
}

void WateringPanel::OnWateringUsed(const messages::WateringUseResponse& answer) {
  asking.reset();
  Manager::Get<AudioManager>()->PlaySound("mains_water_collect");
  if (!answer.success()) return ShowWateringPopup();

  const int seconds = answer.time() - 1;  // the countdown begins at 03:59:59
  WaitFor(seconds);
  animator->Trigger("Normal");
  Manager::Get<OneSignalManager>()->ScheduleNotification("watering", seconds);
  const int amount =
      ModelManager::GetModule<CurrencyModule>()->GetWateringAmountAtTier(TheLevel().levelProgress);
  can = wateringCan->Instantiate();
  can->SetWorldPosition(wateringCanAnchor->WorldPosition());
  WateringCan& watering = can->Get<WateringCan>();
  Manager::Get<ScreenEffectsManager>()->ShowSplendor(watering.Do(&WateringCan::FinishWateringCan));
  watering.Init(amount, answer.currency());
  Manager::Get<SolitaireEventsSender>()->SendCashRecievedStat(answer.currency(), amount);
}

void WateringPanel::ShowWateringPopup() {
  animator->Play("Shake");
  const auto left = std::chrono::duration<double>(wateringTime - App::Current().Clock());
  // The popup may have to wait for the hub, so it gets a fixed time instead of the seconds left,
  // which would be stale by then. With 600 seconds left on the app's clock, that is the present
  // timestamp plus 600.
  const auto readyAt =
      Misc::UnixTimeStampToDateTimeDouble(Misc::GetTimeStampDouble() + left.count());
  TheScreens().EnqueueState("MainHubState", Do([readyAt] {
    GenericPopupStateParameter::Builder("watering.not.ready.title", "watering.not.ready.info")
        .SetAcceptButton("ok")
        .SetCharacter(CharacterPosition::Left, 3)
        .SetTimer(readyAt)
        .Push();
  }));
}
