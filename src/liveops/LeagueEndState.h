#pragma once

#include "mechanics/Reward.h"
#include "player/CreditsScreen.h"

class LeagueConfig;
class RewardRow;
class Text;

// How a competition has ended.
struct LeagueEndStateParam : StartParameter {
  using StartParameter::StartParameter;

  Ref<LeagueConfig> config;
  std::vector<RewardWrapper> wrappers;
  Present present;          // until he has them
  std::string leagueTitle;  // its id
  int rank = 0;
  bool hasFinishedLeagueBeforeTime = false;  // the player had no level left
};

class LeagueEndConnector : public UIConnector {
  COMPONENT(LeagueEndConnector, UIConnector)

 public:
  void Init(const LeagueEndStateParam& end);

  Ref<CreditsPanel> creditsPanel;
  Ref<RewardRow> rewardsIcons;

 private:
  Ref<Text> titleText, descriptionText2, clamButtonText;
};

// A competition is over: the player collects what his place has won.
class LeagueEndState : public CreditsScreen<LeagueEndConnector, LeagueEndStateParam>,
                       public IClosableUIState {
  COMPONENT(LeagueEndState, CreditsScreen<LeagueEndConnector, LeagueEndStateParam>)

 public:
  void CloseStateOnSystemButton() override { Claim(); }
  std::string GetPathToTemplate() const override;
  bool setTemplateToNull() const override { return true; }  // the next competition has its own
  StartParameterPtr Sample() override;

 private:
  void Fill(LeagueEndConnector& ui) override;
  void Claim();
  void GoOn();
};
