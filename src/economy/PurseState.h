#pragma once

#include "engine/Hold.h"
#include "player/PurseStateParam.h"
#include "screens/UIConnectedState.h"

class Image;
class Text;

class PurseStateConnector : public UIConnector {
  COMPONENT(PurseStateConnector, UIConnector)

 public:
  Ref<Image> purseIcon, itemIcon;
  Ref<Text> descriptionText, counterText;
};

// Asks who gives up a level whether that is worth what he has collected in it.
class PurseState : public SolitaireState<PurseStateConnector, PurseStateParam>,
                   public IClosableUIState {
  COMPONENT(PurseState, SolitaireState<PurseStateConnector, PurseStateParam>)

 public:
  void CloseStateOnSystemButton() override { Close(); }
  void FinishState() override { inputLock.reset(); }
  StartParameterPtr Sample() override;

 private:
  void Fill(PurseStateConnector& ui) override;
  void Quit();

  Hold inputLock;
};
