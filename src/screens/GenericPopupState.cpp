#include "screens/GenericPopupState.h"

#include "engine/Button.h"
#include "engine/Text.h"
#include "model/TranslationsManager.h"
#include "screens/ButtonExtension.h"
#include "screens/StateMachineManager.h"
#include "sound/AudioManager.h"

DESCRIBE(GenericPopupConnector, titleText, descriptionText, acceptText, acceptButton, exitButton)
DESCRIBE(GenericPopupState)

void GenericPopupState::StartState(StartParameterPtr startParameter) {
  SolitaireState::StartState(startParameter);
  startParam = std::dynamic_pointer_cast<GenericPopupStateParameter>(startParameter);
  if (!startParam) throw std::logic_error("A popup needs to be told what it says");
  buttonClicked = false;

  GenericPopupConnector& ui = *connector();
  ui.titleText->SetText(Translate(startParam->titleKey));
  ui.descriptionText->SetText(Translate(startParam->descriptionKey));
  ui.acceptText->SetText(Translate(startParam->acceptButtonKey));
  ui.exitButton->Owner().SetActive(startParam->showExitButton);
  ButtonExtension::AddClickListener(ui.acceptButton, Do(&GenericPopupState::OnAcceptClicked), true);
  ButtonExtension::AddClickListener(ui.exitButton, Do(&GenericPopupState::OnExitClicked), true);

  inputLock = App::State<InputLocks>().Take(startParam->blockInputType);
  Manager::Get<AudioManager>()->PlaySound("general_pop_up_max");
}

void GenericPopupState::UnfreezeState() {
  SolitaireState::UnfreezeState();
  connector()->Get<Animator>().Trigger("Show");  // it had hidden before another screen opened
}

void GenericPopupState::FinishState() {
  inputLock.reset();
  SolitaireState::FinishState();
}

void GenericPopupState::OnAcceptClicked() {
  if (std::exchange(buttonClicked, true)) return;
  Manager::Get<AudioManager>()->PlaySound("general_pop_up_min");
  Hide(Do([this] {
    buttonClicked = false;
    if (!startParam->onAccept) return Manager::Get<StateMachineManager>()->Close(*this);
    startParam->onAccept();
  }));
}

void GenericPopupState::OnExitClicked() {
  if (std::exchange(buttonClicked, true)) return;
  Hide(Do([this] {
    buttonClicked = false;
    Manager::Get<StateMachineManager>()->Close(*this);
    startParam->exitButtonAction();
  }));
}

void GenericPopupState::CloseStateOnSystemButton() {
  if (startParam->showExitButton) OnExitClicked();
}
