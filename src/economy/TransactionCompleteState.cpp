/*
 * Shows the player what a purchase brought, and in a second window what a bonus added to it.
 * StartState keeps the parameter, its type decides the template, and Fill hands the package to the
 * connector, which sets the coin amount and makes one slot for each other reward. The layout's
 * clips call ShowEffects and Close. Close leads to OnHide, which pushes the same state again with
 * a Bonus parameter if there is a bonus.
 */
#include "economy/TransactionCompleteState.h"

#include "engine/Animator.h"
#include "engine/Canvas.h"
#include "engine/Image.h"
#include "engine/Text.h"
#include "framework/PositionVariables.h"
#include "library/AmountText.h"
#include "mechanics/PlayerRewards.h"
#include "model/TranslationsManager.h"
#include "presentation/BoosterBoughtEffect.h"
#include "presentation/CoinsEffect.h"
#include "screens/CanvasManager.h"
#include "screens/StateMachineManager.h"

DESCRIBE(TransactionCompleteSlot, image, bigCounter, smallCounter, descriptionText)
DESCRIBE(TransactionCompleteStateConnector, creditsPanel, currencyAmount, coins, coinSymbol,
    slotsParent, transactionCompleteSlot, coinsEffectTemplate, boosterEffectTemplate,
    playAnchorPosition, ShowEffects, Close)
DESCRIBE(TransactionCompleteState, bonusTemplateResource)

// ---- A reward

void TransactionCompleteSlot::InitSlot(const RewardWrapper& reward) {
  const Type& kind = reward.reward->GetType();
  const std::string amount =
      Translate("facebook.connect.plus.symbol", "+") + std::to_string(reward.amount);
  // Coin doublers use the small counter, short waterings have no number, and other rewards use the
  // big counter. The unused counter is emptied, and the big counter's parent is hidden only for a
  // short watering.
  const bool isDouble = kind.Is(DoubleCoinsReward::type);
  const bool hasNumber = !isDouble && !kind.Is(ShortWateringReward::type);
  bigCounter->SetText(hasNumber ? amount : "");
  smallCounter->SetText(isDouble ? amount : "");
  bigCounter->Owner().Parent()->SetActive(hasNumber || isDouble);

  image->SetPicture(reward.reward->sprite);
  const std::string& name = reward.reward->rewardNameKey;
  descriptionText->SetText(name.empty() ? "" : Translate(name, name));
}

// ---- What the player sees

void TransactionCompleteStateConnector::Validate() const {
  Get<Animator>().NeedsTriggers({"ShowBig", "ShowSmall"});
  Get<Animator>().NeedsCalls({"ShowEffects", "Close"});
}

void TransactionCompleteStateConnector::Init(const ShopPackage& bought, Action close) {
  onClose = std::move(close);
  // SetContentPack and ShowEffects both read scAmount, so it is set before either can run.
  scAmount = bought.scAmount;
  Get<Animator>().Trigger(scAmount != 0 ? "ShowBig" : "ShowSmall");
  SetContentPack(bought);
}

void TransactionCompleteStateConnector::SetContentPack(const ShopPackage& bought) {
  coins->SetActive(scAmount != 0);
  currencyAmount->SetText(AmountText(scAmount));
  for (const RewardWrapper& reward : bought.otherRewards) {
    auto& slot = transactionCompleteSlot->Instantiate(&*slotsParent).Get<TransactionCompleteSlot>();
    slot.InitSlot(reward);
    transactionSlots.push_back(slot);
  }
}

void TransactionCompleteStateConnector::ShowEffects() {
  if (scAmount != 0) {
    CoinsEffect::Throw(*coinsEffectTemplate, coinSymbol->WorldPosition(), *creditsPanel);
  }
  ShowEffectCO();
}

Routine TransactionCompleteStateConnector::ShowEffectCO() {
  SceneObject& canvas = Manager::Get<CanvasManager>()->overlayCanvas().Owner();
  // Goes from the last slot to the first, with the decrement inside the test because size_t can't
  // go below zero. Three slots give 2, 1, 0, started 0.2 seconds apart; an empty list gives none.
  for (size_t i = transactionSlots.size(); i-- > 0;) {
    const Image& shown = *transactionSlots[i]->image;
    boosterEffectTemplate->Instantiate(&canvas).Get<BoosterBoughtEffect>().Init(
        shown.picture, shown.Owner().WorldPosition(), playAnchorPosition->value);
    co_await RealSeconds(0.2);
  }
}

// ---- The screen

void TransactionCompleteState::StartState(StartParameterPtr parameter) {
  // Kept before the base class starts, because GetPathToTemplate reads it. A parameter of another
  // type becomes null here, and then the normal template is chosen.
  startParam = std::dynamic_pointer_cast<TransactionCompleteStateParameter>(parameter);
  CreditsScreen::StartState(std::move(parameter));
}

std::string TransactionCompleteState::GetPathToTemplate() const {
  const bool isBonus = startParam && startParam->type == TransactionCompleteWindowType::Bonus;
  return isBonus ? bonusTemplateResource : uiTemplateResource;
}

void TransactionCompleteState::Fill(TransactionCompleteStateConnector& ui) {
  ui.Init(startParam->packageBought, Do(&TransactionCompleteState::OnHide));
}

void TransactionCompleteState::OnHide() {
  TheScreens().Close(*this);
  startParam->onHideAction();
  if (startParam->bonus.empty()) return;

  // The new parameter's own bonus list stays empty, so no third window follows. It carries the
  // same onHideAction, which thus runs after each of the two windows.
  auto added = std::make_shared<TransactionCompleteStateParameter>(UIStateCanvas::OverlayCanvas);
  added->type = TransactionCompleteWindowType::Bonus;
  added->onHideAction = startParam->onHideAction;
  for (const RewardWrapper& reward : startParam->bonus) {
    // Coins go to scAmount and the rest becomes slots, without those that bring nothing: 500
    // CURRENCY, 2 of one reward and 0 of another show 500 coins and one slot.
    if (reward.reward->id == "CURRENCY") {
      added->packageBought.scAmount = reward.amount;
    } else if (reward.amount > 0) {
      added->packageBought.otherRewards.push_back(reward);
    }
  }
  TheScreens().PushState<TransactionCompleteState>(added);
}

StartParameterPtr TransactionCompleteState::Sample() {
  auto bought = std::make_shared<TransactionCompleteStateParameter>(UIStateCanvas::OverlayCanvas);
  bought->packageBought = GetAllPackages(ShopType::offer).at(1);
  return bought;
}
