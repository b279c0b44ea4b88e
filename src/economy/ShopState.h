#pragma once

#include "player/ShopStartParam.h"
#include "screens/GenericPopupState.h"

// The shop. As long as it sells nothing, it says so, and leads back.
class ShopState : public SolitaireState<GenericPopupStateConnector, ShopStartParam>,
                  public IClosableUIState {
  COMPONENT(ShopState, SolitaireState<GenericPopupStateConnector, ShopStartParam>)

 public:
  ShopState() { uiTemplateResource = "screens/GenericPopup"; }
  void CloseStateOnSystemButton() override { CloseShop(); }

 private:
  void Fill(GenericPopupStateConnector& ui) override;
  void CloseShop();
};
