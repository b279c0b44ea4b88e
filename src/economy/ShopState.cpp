/*
 * Runs the shop screen from its opening to the report at its end. Fill prepares the connector and
 * has CreateOffers lay out the offer packs; the extra button made there leads through ShowFullShop
 * and HideOfferShopCO to CreateOffers again, now with the full list. Each tile gets onBuy, which
 * ends in ShowTransactionSuccessWindow. That sets boughtSomething, which is passed to onClose when
 * the player leaves.
 */
#include "economy/ShopState.h"

#include "economy/BonusOfferManager.h"
#include "economy/RemoteValidationIAPManager.h"
#include "economy/ShopItem.h"
#include "economy/TransactionCompleteState.h"
#include "engine/Animator.h"
#include "engine/Button.h"
#include "engine/CanvasGroup.h"
#include "engine/Image.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "model/TranslationsManager.h"
#include "net/StatsManager.h"
#include "player/ConnectionDisplay.h"
#include "screens/ButtonExtension.h"
#include "screens/StateMachineManager.h"
#include "services/SocialPlatformManager.h"

DESCRIBE(ShopConnector, creditsPanel, shopBonusTitle, shopBonusBackground, offerShop, fullShop,
    scrollbar, offerPackagesParent, offerScParent, fullPackagesParent, fullScParent, packageItem,
    hcItem, moreOffersBtnTemplate)
DESCRIBE(ShopState, OnCLoseButtonClicked)

// ---- The stall

Routine ShopConnector::CreateOffers(ShopType type) {
  // A tile reads its price once, in Init, and GetPrice gives an empty text while the store is
  // closed, so the tiles have to wait for it.
  if (!Manager::Get<RemoteValidationIAPManager>()->IsInitialized()) co_await WaitForStoreCO();

  createdItems.clear();
  for (const ShopPackage& package : GetAllPackages(type)) {
    createdItems.push_back(InitOffer(package, type));
  }
  Ref<Animator> moreOffers;
  if (type == ShopType::offer) {
    SceneObject& button = moreOffersBtnTemplate->Instantiate(&*offerScParent);
    ButtonExtension::AddClickListener(button.Get<Button>(), Do(&ShopConnector::ShowFullShop), true);
    button.Get<CanvasGroup>().alpha = 0;
    moreOffers = button.Get<Animator>();
  }

  // A copy, because the next CreateOffers may refill createdItems during the pauses. Tiles that
  // are gone by their turn are skipped, but their pause of 0.2 seconds remains: with four tiles
  // the button follows after 0.8.
  const auto items = createdItems;
  for (const Ref<ShopItem>& item : items) {
    if (item) item->Show();
    co_await RealSeconds(0.2);
  }
  if (moreOffers) moreOffers->Trigger("Show");
}

Routine ShopConnector::WaitForStoreCO() {
  isWaiting = true;
  Manager::Get<ConnectionDisplay>()->ShowThrobberWindow();
  co_await Until([] { return Manager::Get<RemoteValidationIAPManager>()->IsInitialized(); });
  isWaiting = false;
  Manager::Get<ConnectionDisplay>()->HideThrobberWindow();
}

// While isWaiting is set, WaitForStoreCO hasn't come to its end, so the throbber it has shown is
// still up and has to be hidden here.
void ShopConnector::OnDestroy() {
  if (!isWaiting) return;
  if (ConnectionDisplay* display = Manager::Get<ConnectionDisplay>()) display->HideThrobberWindow();
}

ShopItem& ShopConnector::InitOffer(const ShopPackage& package, ShopType type) {
  const bool isFull = type == ShopType::full;
  const Ref<SceneObject> parent = package.onlyCurrency ? isFull ? fullScParent : offerScParent
                                  : isFull             ? fullPackagesParent
                                                       : offerPackagesParent;
  const Template& looks = package.onlyCurrency ? *hcItem : *packageItem;
  ShopItem& item = looks.Instantiate(&*parent).Get<ShopItem>();
  item.Init(package, onBuy);
  return item;
}

void ShopConnector::ShowFullShop() {
  if (!std::exchange(isClicked, true)) HideOfferShopCO();
}

// Hides the children one after another, 0.1 seconds apart, then swaps the panels. The button for
// more offers sits in offerScParent too and goes with them, so whatever is put under these parents
// needs an Animator.
Routine ShopConnector::HideOfferShopCO() {
  for (const Ref<SceneObject>& parent : {offerPackagesParent, offerScParent}) {
    for (int i = 0; i < parent->ChildCount(); ++i) {
      parent->Child(i).Get<Animator>().Trigger("Hide");
      co_await RealSeconds(0.1);
    }
  }
  offerShop->SetActive(false);
  fullShop->SetActive(true);
  scrollbar->SetActive(true);
  // The size is kept before the width is set to 0, since the tween needs it as its goal.
  const Vec3 size = scrollbar->scale;
  scrollbar->scale.x = 0;
  ScaleTo(scrollbar, size, {.seconds = 0.5f, .realTime = true});
  CreateOffers(ShopType::full);
}

void ShopConnector::SetBonusLayout() {
  const BonusOfferManager& bonus = *Manager::Get<BonusOfferManager>();
  shopBonusTitle->Owner().Parent()->SetActive(bonus.isBonusAvaliable);
  shopBonusBackground->Owner().SetActive(bonus.isBonusAvaliable);
  if (!bonus.isBonusAvaliable) return;
  shopBonusTitle->SetText(Translate(bonus.GetShopTitleKey(), bonus.GetShopTitleKey()));
  shopBonusBackground->SetPicture(bonus.shopBackgroundSprite);
}

// ---- The screen

void ShopState::Fill(ShopConnector& ui) {
  Manager::Get<StatsManager>()->SetCurrentMode(GameMode::Shop);
  inputLock = App::State<InputLocks>().Take(BlockInputType::All);
  boughtSomething = false;
  // This has to come before CreateOffers, as InitOffer hands onBuy to each tile it makes.
  ui.onBuy = Do(&ShopState::ShowTransactionSuccessWindow);
  ui.SetBonusLayout();
  ui.CreateOffers(ShopType::offer);
}

void ShopState::ShowTransactionSuccessWindow(const ShopPackage& package) {
  boughtSomething = true;
  auto bought = std::make_shared<TransactionCompleteStateParameter>(UIStateCanvas::OverlayCanvas);
  bought->packageBought = package;
  if (const auto* bonus = Manager::Get<BonusOfferManager>()->GetBonusData(package.id)) {
    bought->bonus = bonus->rewards;
  }
  const auto thank = [bought] { TheScreens().PushState<TransactionCompleteState>(bought); };
  if (connector()) return thank();
  TheScreens().EnqueueState("MainHubState", Do(thank));  // the player has left meanwhile
}

void ShopState::OnCLoseButtonClicked() {
  TheScreens().Close(*this);
  // Holds copies of the parameter and the flag, not the screen itself, which has been told to
  // close by the time this runs: at once, or when the viral feature calls it.
  const Action close = TheScreens().Do(
      [start = startParam, wasBought = boughtSomething] { start->onClose(wasBought); });
  if (!startParam->offersFriends) return close();
  Manager::Get<SocialPlatformManager>()->OpenViralFeature(boughtSomething, close);
}

void ShopState::FinishState() { inputLock.reset(); }
