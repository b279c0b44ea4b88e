#pragma once

#include <string>

#include "economy/WheelManager.h"
#include "player/CreditsScreen.h"

class Animator;
class AnimatorVariable;
class Button;
class Text;
class WheelOfFortuneSlot;
class WheelOfFortuneSpinner;

struct WheelOfFortuneStateParameter : StartParameter {
  using StartParameter::StartParameter;

  std::string itemId;  // a paid spin in the store
  bool startWithFree = true;
};

// Two wheels, one for free and one of gold. The layout's clips change them and show what was won.
class WheelOfFortuneStateConnector : public UIConnector {
  COMPONENT(WheelOfFortuneStateConnector, UIConnector)

 public:
  void ShowReward(const WheelContent& won);  // for a while; then onWheelSwitched runs
  void InitJackpotSlot();                    // shows how large it is by now

  Ref<WheelOfFortuneSpinner> spinner, paidSpinner;
  Ref<Button> spinButton, closeButton;
  Ref<Text> priceWheel;
  Ref<CreditsPanel> creditsPanel;

  Action onWheelSwitched;
  Action changeJackpot;

 private:
  void Validate() const override;

  // Called by its clips.
  void SwitchWheel();  // the reward has been shown
  void ChangeJackpot() { changeJackpot(); }
  void PlayJackpotAnim();

  Ref<WheelOfFortuneSlot> rewardsSlot;
};

class WheelOfFortuneState
    : public CreditsScreen<WheelOfFortuneStateConnector, WheelOfFortuneStateParameter>,
      public IClosableUIState {
  COMPONENT(WheelOfFortuneState,
      CreditsScreen<WheelOfFortuneStateConnector, WheelOfFortuneStateParameter>)

 public:
  void FinishState() override;
  void CloseStateOnSystemButton() override;
  void SetDisplayer(int coins) override;
  StartParameterPtr Sample() override;

 private:
  void Fill(WheelOfFortuneStateConnector& ui) override;

  void Spin();
  bool SpinFree();
  bool SpinPaid();
  void OnFreeRewardRecieved(const messages::WheelRewardResponse& answer);
  void OnPaidRewardRecieved(const messages::WheelRewardResponse& answer);
  void OnPaidSpinBought();
  void ReportSpin(bool paid) const;

  void GetRewards();     // the wheel has come to rest
  void RecieveReward();  // and its part has blinked
  void ClaimFreeReward();

  void OnWheelSwitched();
  void OnPaidContentRecieved(const messages::WheelModelResponse& answer);
  void ShowPaidWheel(const char* trigger);
  void ChengeJackpot();

  WheelOfFortuneSpinner& SpinnerInUse() const;
  void TriggerHub(const char* trigger) const;

  Ref<AnimatorVariable> mainhubAnimator;  // the garden's controls come back after it
  int rewardIndex = 0;                    // the part of the last spin
  bool isFreeSpin = true;                 // the last one, or the one that comes
  Present present;                        // what a free spin has won, until the player has it
  bool isWheelSwitched = false;           // to the golden one
  bool buttonClicked = false;             // a spin is under way
};
