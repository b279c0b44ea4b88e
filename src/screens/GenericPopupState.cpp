#include "screens/GenericPopupState.h"

#include "engine/Button.h"
#include "engine/Text.h"
#include "model/TranslationsManager.h"
#include "screens/ButtonExtension.h"
#include "screens/StateMachineManager.h"

DESCRIBE(GenericPopupConnector, titleText, descriptionText, acceptText, acceptButton, exitButton)
DESCRIBE(GenericPopupState)

void GenericPopupState::Fill(GenericPopupConnector& ui) {
  ui.titleText->SetText(Translate(startParam->titleKey));
  ui.descriptionText->SetText(Translate(startParam->descriptionKey));
  ui.acceptText->SetText(Translate(startParam->acceptButtonKey));
  ui.exitButton->Owner().SetActive(startParam->showExitButton);
  ButtonExtension::AddClickListener(ui.acceptButton, Do(&GenericPopupState::OnAcceptClicked), true);
  ButtonExtension::AddClickListener(ui.exitButton, Do(&GenericPopupState::OnExitClicked), true);
  inputLock = App::State<InputLocks>().Take(startParam->blockInputType);
}

void GenericPopupState::FinishState() { inputLock.reset(); }

void GenericPopupState::OnAcceptClicked() {
  Leave(Do([this] {
    if (!startParam->onAccept) return Manager::Get<StateMachineManager>()->Close(*this);
    startParam->onAccept();
  }));
}

void GenericPopupState::OnExitClicked() {
  Leave(Do([this] {
    Manager::Get<StateMachineManager>()->Close(*this);
    startParam->exitButtonAction();
  }));
}

void GenericPopupState::CloseStateOnSystemButton() {
  if (startParam->showExitButton) OnExitClicked();
}
