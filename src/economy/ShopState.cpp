#include "economy/ShopState.h"

#include "engine/Button.h"
#include "screens/ButtonExtension.h"
#include "screens/StateMachineManager.h"

DESCRIBE(ShopState)

void ShopState::Fill(GenericPopupStateConnector& ui) {
  ui.Init(*GenericPopupStateParameter::Builder("placeholder.title", "placeholder.description")
               .SetAcceptButton("placeholder.button")
               .SetCharacter(CharacterPosition::Left, 0)
               .Build());
  ui.exitButton->Owner().SetActive(false);
  ButtonExtension::AddClickListener(ui.acceptButton, Do(&ShopState::CloseShop), true);
}

void ShopState::CloseShop() {
  Leave(Do([this] {
    Manager::Get<StateMachineManager>()->Close(*this);
    startParam->onClose(false);
  }));
}
