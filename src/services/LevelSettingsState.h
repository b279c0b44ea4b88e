#pragma once

#include "engine/Hold.h"
#include "screens/BlockInputType.h"
#include "screens/UIConnectedState.h"

// The pause of a level: time stands still and no card can be taken until the player is back in it,
// also after a look into the help.
class LevelSettingsState : public SolitaireState<>, public IClosableUIState {
  COMPONENT(LevelSettingsState, SolitaireState<>)

 public:
  void CloseStateOnSystemButton() override { Close(); }
  void FinishState() override { pause.reset(); }

 private:
  void Fill(UIConnector& ui) override;

  void OpenStore();
  void OpenHelp();
  void Quit();

  Hold pause;
  BlockInputType previousBlockInputType = BlockInputType::None;  // before the pause
};
