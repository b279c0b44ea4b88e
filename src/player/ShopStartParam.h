#pragma once

#include "screens/BlockInputType.h"
#include "screens/State.h"

// What the shop is opened with. It stands here because screens below the shop send players there:
//
//   auto shop = std::make_shared<ShopStartParam>(UIStateCanvas::OverlayCanvas);
//   shop->onClose = Do([this](bool wasBought) { … });
//   TheScreens().PushState("ShopState", shop);
struct ShopStartParam : StartParameter {
  using StartParameter::StartParameter;

  Callback<bool> onClose;  // whether something was bought
  bool closeAfterBuy = false;
  bool offersFriends = false;  // who buys nothing may get coins for inviting friends
  BlockInputType previousBlockInputType = BlockInputType::None;  // kept for who wants to know
};
