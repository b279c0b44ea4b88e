#pragma once

#include "player/CompensationStateParam.h"
#include "player/CreditsScreen.h"

class RewardRow;
class Text;

class CompensationStateConnector : public UIConnector {
  COMPONENT(CompensationStateConnector, UIConnector)

 public:
  void Init(const CompensationStateParam& compensation);

  Ref<CreditsPanel> creditsPanel;
  Ref<RewardRow> slots;

 private:
  Ref<Text> description;
};

// Something went wrong, and this makes up for it. The server has booked it already; here it flies
// to where it belongs. Who closes the window gets the coins alone, the rest with his next login.
class CompensationState : public CreditsScreen<CompensationStateConnector, CompensationStateParam>,
                          public IClosableUIState {
  COMPONENT(CompensationState, CreditsScreen<CompensationStateConnector, CompensationStateParam>)

 public:
  void CloseStateOnSystemButton() override { CloseWindow(); }
  bool hideUiOnPause() const override { return false; }
  StartParameterPtr Sample() override;

 private:
  void Fill(CompensationStateConnector& ui) override;
  void Claim();
  void CloseWindow();
};
