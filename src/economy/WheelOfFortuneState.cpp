/*
 * Runs the wheel screen from opening to closing. The server draws the part of a spin; its answer
 * sets rewardIndex, the spinner in use comes to rest there, and GetRewards, RecieveReward and
 * ShowReward follow by timers. The layout's clips then call SwitchWheel, which leads to
 * OnWheelSwitched, where the screen goes on to the paid wheel or closes. isFreeSpin decides which
 * wheel is used and how its part is asked for, and buttonClicked bars a second spin while one is
 * under way.
 */
#include "economy/WheelOfFortuneState.h"

#include <fmt/format.h>

#include "economy/RemoteValidationIAPManager.h"
#include "economy/WheelOfFortuneSlot.h"
#include "economy/WheelOfFortuneSpinner.h"
#include "engine/Animator.h"
#include "engine/Button.h"
#include "engine/Log.h"
#include "engine/Text.h"
#include "engine/Timer.h"
#include "framework/PositionVariables.h"
#include "model/ModelManager.h"
#include "model/TranslationsManager.h"
#include "model/WheelModule.h"
#include "player/CreditsPanel.h"
#include "player/CurrencyManager.h"
#include "player/SolitaireEventsSender.h"
#include "protocol/Messages.h"
#include "sound/AudioManager.h"
#include "story/SagaManager.h"

DESCRIBE(WheelOfFortuneStateConnector, spinner, paidSpinner, spinButton, closeButton, priceWheel,
    creditsPanel, rewardsSlot, SwitchWheel, ChangeJackpot, PlayJackpotAnim)
DESCRIBE(WheelOfFortuneState, mainhubAnimator, Spin)

static AudioManager& Audio() { return *Manager::Get<AudioManager>(); }

// ---- What the player sees

void WheelOfFortuneStateConnector::Validate() const {
  const Animator& animator = Get<Animator>();
  animator.NeedsTriggers(
      {"Show Free", "Show Paid", "Switch Wheel", "Show Rewards", "Hide Rewards"});
  animator.NeedsCalls({"SwitchWheel", "ChangeJackpot", "PlayJackpotAnim"});
}

void WheelOfFortuneStateConnector::ShowReward(const WheelContent& won) {
  constexpr double seconds = 3;
  rewardsSlot->InitSlot(won);
  Get<Animator>().Trigger("Show Rewards");
  After(seconds, Do([this] { Get<Animator>().Trigger("Hide Rewards"); }));
}

void WheelOfFortuneStateConnector::SwitchWheel() {
  spinner->ResetSpinner();
  paidSpinner->ResetSpinner();
  onWheelSwitched();
}

void WheelOfFortuneStateConnector::InitJackpotSlot() {
  paidSpinner->slots[0]->InitSlot(TheWheel().wheelContents.at(0));
}
void WheelOfFortuneStateConnector::PlayJackpotAnim() {
  paidSpinner->slots[0]->PlayJackpotAnimation();
}

// ---- It opens

void WheelOfFortuneState::Fill(WheelOfFortuneStateConnector& ui) {
  isFreeSpin = startParam->startWithFree;
  isWheelSwitched = buttonClicked = false;
  // Set before a trigger goes out: in the app's instant mode Trigger plays the clips to their end
  // at once, and a call from them would otherwise reach an empty callback, which does nothing.
  ui.onWheelSwitched = Do(&WheelOfFortuneState::OnWheelSwitched);
  TriggerHub("Hide");
  Audio().StopMusic();
  Audio().StopAmbience();
  if (!isFreeSpin) return ShowPaidWheel("Show Paid");

  ui.spinner->InitAllSlots(TheWheel().wheelContents);
  ui.priceWheel->SetText(Translate("free.spin"));
  ui.Get<Animator>().Trigger("Show Free");
  Audio().PlaySound("wheel_drumroll", true);
}

void WheelOfFortuneState::ShowPaidWheel(const char* trigger) {
  connector()->paidSpinner->InitAllSlots(TheWheel().wheelContents);
  connector()->priceWheel->SetText(
      Manager::Get<RemoteValidationIAPManager>()->GetPrice(startParam->itemId));
  connector()->Get<Animator>().Trigger(trigger);
}

WheelOfFortuneSpinner& WheelOfFortuneState::SpinnerInUse() const {
  return isFreeSpin ? *connector()->spinner : *connector()->paidSpinner;
}

// ---- A spin

void WheelOfFortuneState::Spin() {
  if (!buttonClicked) buttonClicked = isFreeSpin ? SpinFree() : SpinPaid();
}

bool WheelOfFortuneState::SpinFree() {
  const bool isAsked =
      Manager::Get<NetworkManager>()->SendWheelRewardRequest(TheWheel().wheelNumber,
          {Do(&WheelOfFortuneState::OnFreeRewardRecieved), Do(&WheelOfFortuneState::Close)});
  // The free wheel turns while the answer is still on its way; OnRewardSelected tells it later
  // where to stop.
  if (isAsked) SpinnerInUse().StartSpin(Do(&WheelOfFortuneState::GetRewards));
  return isAsked;
}

bool WheelOfFortuneState::SpinPaid() {
  // Nothing turns yet, because the part is drawn first and bought afterwards. A failed request
  // frees the button, whereas a failed free one closes the screen.
  return Manager::Get<NetworkManager>()->SendWheelRewardRequest(TheWheel().wheelNumber,
      {Do(&WheelOfFortuneState::OnPaidRewardRecieved), Do([this] { buttonClicked = false; })});
}

void WheelOfFortuneState::ReportSpin(bool paid) const {
  const int coins = TheWheel().GetCoins(rewardIndex);
  // The balance after the win is reported. With 1000 coins and 500 won, a free spin still reads
  // 1000 here and sends 1500; a bought one already reads 1500 and sends that.
  const int balance = Manager::Get<CurrencyManager>()->coinsAmount;  // has those of a bought one
  Manager::Get<SolitaireEventsSender>()->SendWheelStat(
      TheWheel().GetRewardText(rewardIndex), paid, paid ? balance : balance + coins, coins);
}

static bool IsPart(int index) {
  // The number comes from the server and is used as an index later, so -1 or numberOfWheelParts
  // itself is refused here.
  if (index >= 0 && index < WheelManager::numberOfWheelParts) return true;
  LogError(fmt::format("The wheel has no part {}", index));
  return false;
}

void WheelOfFortuneState::OnFreeRewardRecieved(const messages::WheelRewardResponse& answer) {
  if (!IsPart(answer.reward())) return Close();
  rewardIndex = answer.reward();
  // Done before the connector is looked at, so that the win is held even when the layout has gone.
  // If FinishState ran before this answer, it found no present, and the claim below makes up for
  // it.
  present = Manager::Get<CurrencyManager>()->KeepBack(
      TheWheel().wheelContents.at(rewardIndex).rewardWrappers);
  ++TheWheel().wheelNumber;
  ReportSpin(false);
  if (!connector()) return ClaimFreeReward();  // the player has left, and has it all the same
  SpinnerInUse().OnRewardSelected(rewardIndex);
}

void WheelOfFortuneState::OnPaidRewardRecieved(const messages::WheelRewardResponse& answer) {
  // Nothing has been bought at this point, so an answer for a layout that has gone can be dropped.
  if (!connector()) return;
  if (!IsPart(answer.reward())) return Close();
  rewardIndex = answer.reward();
  // This ends the name of the purchase: model 7 with wheelNumber 3 gives wheel7_3, and an all-time
  // wheel gives wheel7_1 at each spin.
  const int spin = TheWheel().isAllTimeWheel ? 1 : TheWheel().wheelNumber;
  // The call on success belongs to the connector and lapses with it, as OnPaidSpinBought uses the
  // layout unchecked. The one on failure belongs to the state and needs just its flag.
  Manager::Get<RemoteValidationIAPManager>()->Buy(startParam->itemId,
      fmt::format("wheel{}_{}", answer.modelid(), spin), TheWheel().GetCoins(rewardIndex),
      connector()->Do([this] { OnPaidSpinBought(); }), Do([this](const std::string& reason) {
        buttonClicked = false;
        Log("Purchase failed. Reason: " + reason);
      }));
}

void WheelOfFortuneState::OnPaidSpinBought() {
  ReportSpin(true);
  ++TheWheel().wheelNumber;
  connector()->closeButton->Owner().SetActive(false);
  Audio().PlaySound("wheel_purchase");
  SpinnerInUse().StartSpin(Do(&WheelOfFortuneState::GetRewards));
  SpinnerInUse().OnRewardSelected(rewardIndex);
}

// ---- What it has won

void WheelOfFortuneState::GetRewards() {
  if (!connector()) return;
  constexpr double secondsToBlink = 2;
  Audio().StopSound("wheel_drumroll");
  Audio().PlaySound(fmt::format(
      "wheel_{}_{}", rewardIndex == 0 ? "jackpot" : "win_fanfare", isFreeSpin ? "free" : "paid"));
  SpinnerInUse().slots[rewardIndex]->Blink();
  After(secondsToBlink, connector()->Do([this] { RecieveReward(); }));
}

void WheelOfFortuneState::RecieveReward() {
  // The claim comes two seconds after the reward appears, one second before ShowReward triggers
  // its hiding.
  constexpr double secondsToLook = 2;
  Audio().PlaySound("wheel_reward_claim");
  connector()->ShowReward(TheWheel().wheelContents.at(rewardIndex));
  After(secondsToLook, connector()->Do([this] {
    ClaimFreeReward();
    // A bought win was booked while SetDisplayer held the counter still, so it is counted up here.
    // A free one gives 0, as ClaimFreeReward deals with it.
    const int coins = isFreeSpin ? 0 : TheWheel().GetCoins(rewardIndex);
    if (coins > 0) AnimateDisplayer(coins, true);
  }));
}

// A bought spin is booked before the wheel turns. The coins don't tell how it will end.
void WheelOfFortuneState::SetDisplayer(int coins) {
  if (!buttonClicked) CreditsScreen::SetDisplayer(coins);
}

void WheelOfFortuneState::ClaimFreeReward() {
  // Several ways out of a spin lead here. Without a free win waiting, as after a bought spin,
  // there is nothing to do.
  if (!present) return;
  Log("[GIFT] Wheel of fortune: " + TheWheel().GetRewardText(rewardIndex));
  Manager::Get<CurrencyManager>()->HandOver(present);
}

// ---- The golden wheel follows

void WheelOfFortuneState::OnWheelSwitched() {
  ClaimFreeReward();
  if (!ModelManager::GetModule<WheelModule>()->IsPremiumWheelOn()) return Close();
  isWheelSwitched = true;
  connector()->closeButton->Owner().SetActive(true);
  connector()->changeJackpot = Do(&WheelOfFortuneState::ChengeJackpot);
  // The exchange reads the old value and moves the screen to the paid wheel in one step, so new
  // content is asked for once a visit. buttonClicked stays set from the free spin until that
  // arrives, which holds back both Spin and the system button.
  if (std::exchange(isFreeSpin, false)) {
    // Until it is here there is nothing to buy.
    TheWheel().GetWheelContent(
        {Do(&WheelOfFortuneState::OnPaidContentRecieved), Do(&WheelOfFortuneState::Close)});
    Audio().PlaySound("wheel_switch");
  } else {
    buttonClicked = false;
    ShowPaidWheel("Show Paid");
  }
}

void WheelOfFortuneState::OnPaidContentRecieved(const messages::WheelModelResponse& answer) {
  if (!connector()) return;
  if (answer.wheel().empty() || !TheWheel().GenerateWheelContent(answer.wheel())) return Close();
  buttonClicked = false;
  ShowPaidWheel("Switch Wheel");
}

void WheelOfFortuneState::ChengeJackpot() {
  TheWheel().ChangeJackpot();
  connector()->InitJackpotSlot();
}

// ---- The screen

void WheelOfFortuneState::CloseStateOnSystemButton() {
  // On the first wheel this button does nothing, and later it waits for a spin under way.
  if (isWheelSwitched && !buttonClicked) Close();
}

void WheelOfFortuneState::TriggerHub(const char* trigger) const {
  if (const Ref<Animator> hub = mainhubAnimator->value) hub->Trigger(trigger);
}

void WheelOfFortuneState::FinishState() {
  TriggerHub("Show");
  ClaimFreeReward();
  Manager::Get<SagaManager>()->OnWheelSpinFinished();
  Audio().StopSound("wheel_drumroll");
  Audio().PlayProperMusic(MusicType::MainHub, true);
  Audio().PlayAmbience(AmbientType::MainHub, true);
  Manager::Get<NetworkManager>()->GetWateringTime({});  // it says when the next free one comes
}

StartParameterPtr WheelOfFortuneState::Sample() {
  const char* colours[] = {"YELLOW", "GREEN", "BLUE", "RED", "PINK", "SEA", "ORANGE", "PURPLE"};
  const char* rewards[] = {"CURRENCY", "ADDITIONAL_CARDS", "ENTRIES", "CURRENCY", "WILD_CARD",
      "UNDO", "CURRENCY", "SCISSORS"};
  TheWheel().wheelContents.clear();
  // Both lists need at least numberOfWheelParts entries. Part 0, the jackpot, becomes 500 of
  // CURRENCY.
  for (int i = 0; i < WheelManager::numberOfWheelParts; ++i) {
    const auto reward = Manager::Get<CurrencyManager>()->GetDailyDealReward(rewards[i]);
    const int amount = reward->id == std::string("CURRENCY") ? 500 : 2;
    TheWheel().wheelContents.push_back({{{amount, reward}}, colours[i]});
  }
  auto wheel = std::make_shared<WheelOfFortuneStateParameter>();
  wheel->itemId = "wheel.spin";
  return wheel;
}
