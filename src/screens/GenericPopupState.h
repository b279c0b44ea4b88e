#pragma once

#include <string>

#include "engine/Hold.h"
#include "screens/BlockInputType.h"
#include "screens/UIConnectedState.h"

class Button;
class Text;

// What a message or question says and does. Texts are given by their keys.
struct GenericPopupStateParameter : StartParameter {
  using StartParameter::StartParameter;

  std::string titleKey, descriptionKey;
  std::string acceptButtonKey;  // without onAccept, this button closes the popup
  Action onAccept;  // after the popup has hidden; it closes it, or opens another screen above
  bool showExitButton = false;
  Action exitButtonAction;                               // after the popup has closed by its X
  BlockInputType blockInputType = BlockInputType::None;  // in a level, while it is open
};

class GenericPopupConnector : public UIConnector {
  COMPONENT(GenericPopupConnector, UIConnector)

 public:
  Ref<Text> titleText, descriptionText, acceptText;
  Ref<Button> acceptButton, exitButton;
};

class GenericPopupState : public SolitaireState<GenericPopupConnector, GenericPopupStateParameter>,
                          public IClosableUIState {
  COMPONENT(GenericPopupState, SolitaireState<GenericPopupConnector, GenericPopupStateParameter>)

 public:
  void FinishState() override;
  void CloseStateOnSystemButton() override;

 private:
  void Fill(GenericPopupConnector& ui) override;
  void OnAcceptClicked();
  void OnExitClicked();

  Hold inputLock;
};
