/*
 * Fills one tile of the shop and turns a tap on its button into a purchase. Init copies the pack
 * and the callback, writes the price known at that moment and leaves the tile invisible, so Show
 * has to follow. OnClick passes the pack on to the purchase manager, and a timer keeps a second
 * tap from starting another purchase meanwhile.
 */
#include "economy/ShopItem.h"

#include "economy/BonusOfferManager.h"
#include "economy/BonusOfferState.h"
#include "economy/RemoteValidationIAPManager.h"
#include "engine/Animator.h"
#include "engine/Button.h"
#include "engine/CanvasGroup.h"
#include "engine/Image.h"
#include "engine/Log.h"
#include "engine/Text.h"
#include "library/AmountText.h"
#include "model/TranslationsManager.h"
#include "screens/ButtonExtension.h"
#include "screens/StateMachineManager.h"

DESCRIBE(ShopItem, headerPosition, headerTitle, otherItemsImages, otherItemsTexts, scText,
    buttonText, button, bonusBadge)
OPTIONAL(ShopItem, headerTitle)

void ShopItem::Init(const ShopPackage& sold, Callback<const ShopPackage&> bought) {
  package = sold;
  onSuccess = std::move(bought);
  package.packageTemplate->Instantiate(&*headerPosition);
  scText->SetText(AmountText(package.scAmount));
  buttonText->SetText(Manager::Get<RemoteValidationIAPManager>()->GetPrice(package.iapId));
  if (headerTitle) headerTitle->SetText(Translate("shop.pack." + std::to_string(package.id)));
  ShowOtherRewards();
  const auto* bonus = Manager::Get<BonusOfferManager>()->GetBonusData(package.id);
  if (bonus) bonusBadge->Init(*bonus, package);
  ButtonExtension::AddClickListener(button, Do(&ShopItem::OnClick), true);
  Get<CanvasGroup>().alpha = 0;  // until its turn has come
}

// Pairs slots and rewards by index. Slots left over are switched off through their parent; rewards
// beyond the last slot aren't shown.
void ShopItem::ShowOtherRewards() {
  for (size_t i = 0; i < otherItemsImages.size(); ++i) {
    const bool isUsed = i < package.otherRewards.size();
    otherItemsImages[i]->Owner().Parent()->SetActive(isUsed);
    if (!isUsed) continue;
    otherItemsImages[i]->SetPicture(package.otherRewards[i].reward->sprite);
    otherItemsTexts.at(i)->SetText(std::to_string(package.otherRewards[i].amount));
  }
}

void ShopItem::Show() { Get<Animator>().Trigger("Show"); }
void ShopItem::Hide() { Get<Animator>().Trigger("Hide"); }

void ShopItem::OnClick() {
  if (purchase.IsRunning()) return;
  // The timer does nothing when it ends; it only counts as running. That frees the button after 15
  // seconds if no callback has come.
  purchase = AfterReal(RemoteValidationIAPManager::secondsToAnswer, Do([] {}));
  // The success callback carries copies of the pack and of onSuccess, so the thanks don't depend
  // on the tile still being there.
  Manager::Get<RemoteValidationIAPManager>()->Buy(package.iapId, package.packName, package.scAmount,
      TheScreens().Do([tile = Ref<ShopItem>(this), sold = package, thank = onSuccess] {
        if (tile) tile->purchase.Cancel();
        thank(sold);
      }),
      Do([this](const std::string& reason) {
        purchase.Cancel();
        Log("Purchase failed. Reason: " + reason);
      }));
}
