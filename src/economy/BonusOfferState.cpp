/*
 * Shows the window of the running bonus offer, leads from it to the shop, and fills the badge that
 * a pack with a bonus wears there. Layout and background come from BonusOfferManager through the
 * start parameter, since both are downloaded. The badge is independent of the window and needs
 * only the bonus data and the pack.
 */
#include "economy/BonusOfferState.h"

#include <cmath>

#include "economy/BonusOfferManager.h"
#include "engine/Image.h"
#include "engine/Text.h"
#include "library/AmountText.h"
#include "model/TranslationsManager.h"
#include "player/ShopStartParam.h"
#include "screens/StateMachineManager.h"

DESCRIBE(BonusOfferStateConnector, background)
DESCRIBE(BonusOfferState, OnClaimButtonClicked)
DESCRIBE(BonusOfferBadge, textOnlyObject, textIconObject, rewardImage, textTypeText1, textTypeText2,
    iconTypeCounter, iconTypeText1)

void BonusOfferState::StartState(StartParameterPtr parameter) {
  const auto shown = std::dynamic_pointer_cast<BonusOfferStateParam>(parameter);
  // The downloaded layout has to be in place before the base class starts the state. Without a
  // parameter of this type, or without a layout in it, uiTemplate stays as it is.
  if (shown && shown->layout) uiTemplate = shown->layout;
  SolitaireState::StartState(std::move(parameter));
}

void BonusOfferState::Fill(BonusOfferStateConnector& ui) {
  if (startParam->background) ui.background->SetPicture(startParam->background);
}

// It takes the garden's place, as always.
void BonusOfferState::OnClaimButtonClicked() {
  Leave(Do([this] {
    TheScreens().Close(*this);
    auto shop = std::make_shared<ShopStartParam>();
    // However the shop is closed, the player comes back to the garden, as the flag it passes is
    // ignored.
    shop->onClose = TheScreens().Do([](bool) { TheScreens().SetState("MainHubState"); });
    TheScreens().EnqueueState(
        "MainHubState", Do([shop] { TheScreens().SetState("ShopState", shop); }), 5);
  }));
}

void BonusOfferBadge::Init(const BonusOfferItemData& data, const ShopPackage& package) {
  // An "ICON" bonus with two rewards is shown as text instead. Exactly one of the two objects
  // below is active, though the texts of both are filled.
  const bool isIcon = data.iconType == "ICON" && data.rewards.size() == 1;  // there is room for one
  Owner().SetActive(data.iconType != "NONE");
  textOnlyObject->SetActive(!isIcon);
  textIconObject->SetActive(isIcon);
  textTypeText1->SetText(Translate(data.translationKey1, data.translationKey1));
  textTypeText2->SetText(Translate(data.translationKey2, data.translationKey2));
  iconTypeText1->SetText(Translate(data.translationKey1, data.translationKey1));

  const RewardWrapper& first = data.rewards.at(0);
  rewardImage->SetPicture(first.reward->sprite);
  // Coins added to a pack that has none can't be given as a percentage, so the plain amount is
  // shown then.
  const bool isPercentage =
      data.showCoinsPrc && first.reward->id == "CURRENCY" && package.scAmount > 0;
  // A half goes to the even number.
  const auto percent = std::lrint(100.0f * static_cast<float>(first.amount) /
                                  static_cast<float>(std::max(package.scAmount, 1)));
  iconTypeCounter->SetText(
      isPercentage ? "+" + std::to_string(percent) + "%" : "+" + AmountText(first.amount));
}
