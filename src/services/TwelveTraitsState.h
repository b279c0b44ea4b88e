#pragma once

#include <string>

#include "mechanics/Reward.h"
#include "screens/UIConnectedState.h"

class Text;

struct TwelveTraitsStateParam : StartParameter {
  using StartParameter::StartParameter;

  std::string url;  // tells the partner who the player is
  int coinsAmount = 500;
};

class TwelveTraitsStateConnector : public UIConnector {
  COMPONENT(TwelveTraitsStateConnector, UIConnector)

 public:
  Ref<Text> rewardCount;
};

// Asks for answers to some questions, and says what they bring.
class TwelveTraitsState
    : public SolitaireState<TwelveTraitsStateConnector, TwelveTraitsStateParam> {
  COMPONENT(TwelveTraitsState, SolitaireState<TwelveTraitsStateConnector, TwelveTraitsStateParam>)

 private:
  void Fill(TwelveTraitsStateConnector& ui) override;
  void OpenSurvey();
};

struct TwelveTraitsRewardStateParam : StartParameter {
  using StartParameter::StartParameter;

  int coinsAmount = 500;
  Present present;  // until the player has them
};

class TwelveTraitsRewardStateConnector : public UIConnector {
  COMPONENT(TwelveTraitsRewardStateConnector, UIConnector)

 public:
  Ref<Text> moneyText;
};

// The coins for having answered. The server has booked them.
class TwelveTraitsRewardState
    : public SolitaireState<TwelveTraitsRewardStateConnector, TwelveTraitsRewardStateParam> {
  COMPONENT(TwelveTraitsRewardState,
      SolitaireState<TwelveTraitsRewardStateConnector, TwelveTraitsRewardStateParam>)

 private:
  void Fill(TwelveTraitsRewardStateConnector& ui) override;
  void Claim();
};
