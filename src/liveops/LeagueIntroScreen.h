#pragma once

#include "screens/UIConnectedState.h"

class LeagueConfig;
class Text;

struct LeagueIntroScreenParam : StartParameter {
  using StartParameter::StartParameter;

  Ref<LeagueConfig> config;
};

class LeagueIntroScreenConnector : public UIConnector {
  COMPONENT(LeagueIntroScreenConnector, UIConnector)

 public:
  Ref<Text> titleText, descriptionText2;
};

// A competition has begun, and invites. Who has never said under which name and picture the others
// shall see him is asked next.
class LeagueIntroScreen : public SolitaireState<LeagueIntroScreenConnector, LeagueIntroScreenParam>,
                          public IClosableUIState {
  COMPONENT(LeagueIntroScreen, SolitaireState<LeagueIntroScreenConnector, LeagueIntroScreenParam>)

 public:
  void CloseStateOnSystemButton() override { GoOn(); }
  std::string GetPathToTemplate() const override;
  bool setTemplateToNull() const override { return true; }  // the next competition has its own
  StartParameterPtr Sample() override;

 private:
  void Fill(LeagueIntroScreenConnector& ui) override;
  void GoOn();
};
