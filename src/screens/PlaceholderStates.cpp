#include "screens/PlaceholderStates.h"

#include "engine/Button.h"
#include "engine/Text.h"
#include "framework/AudioManager.h"
#include "framework/ButtonExtension.h"
#include "framework/StateMachineManager.h"
#include "net/TranslationsManager.h"

DESCRIBE(PlaceholderState)
ALL_PLACEHOLDERS(DESCRIBE)

void PlaceholderState::StartState(StartParameterPtr startParameter) {
  SolitaireState::StartState(std::move(startParameter));
  buttonClicked = false;
  GenericPopupConnector& ui = *connector();
  ui.titleText->SetText(Translate("placeholder.title"));
  ui.descriptionText->SetText(Translate("placeholder.description"));
  ui.acceptText->SetText(Translate("placeholder.button"));
  ui.exitButton->Owner().SetActive(false);
  ButtonExtension::AddClickListener(
      ui.acceptButton, Do(&PlaceholderState::CloseStateOnSystemButton), true);
  Manager::Get<AudioManager>()->PlaySound("general_pop_up_max");
}

void PlaceholderState::CloseStateOnSystemButton() {
  if (std::exchange(buttonClicked, true)) return;
  Manager::Get<AudioManager>()->PlaySound("general_pop_up_min");
  Hide(Do([this] { Manager::Get<StateMachineManager>()->Close(*this); }));
}
