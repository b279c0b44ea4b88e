#pragma once

#include "economy/ShopPackage.h"
#include "engine/Hold.h"
#include "engine/Routine.h"
#include "player/CreditsScreen.h"
#include "player/ShopStartParam.h"

class Image;
class ShopItem;
class Text;

// The market stall: first a few packs beside Alice, then all of them in a row.
class ShopConnector : public UIConnector {
  COMPONENT(ShopConnector, UIConnector)

 public:
  Routine CreateOffers(ShopType type);  // as soon as the store is open
  void ShowFullShop();
  void SetBonusLayout();

  Ref<CreditsPanel> creditsPanel;
  Callback<const ShopPackage&> onBuy;

 private:
  void OnDestroy() override;
  ShopItem& InitOffer(const ShopPackage& package, ShopType type);
  Routine HideOfferShopCO();
  Routine WaitForStoreCO();

  Ref<Text> shopBonusTitle;
  Ref<Image> shopBonusBackground;
  Ref<SceneObject> offerShop, fullShop, scrollbar;
  Ref<SceneObject> offerPackagesParent, offerScParent, fullPackagesParent, fullScParent;
  Ref<Template> packageItem, hcItem, moreOffersBtnTemplate;

  std::vector<Ref<ShopItem>> createdItems;
  bool isClicked = false;  // the way to the full shop
  bool isWaiting = false;  // for the store; the player sees that
};

class ShopState : public CreditsScreen<ShopConnector, ShopStartParam>, public IClosableUIState {
  COMPONENT(ShopState, CreditsScreen<ShopConnector, ShopStartParam>)

 public:
  void FinishState() override;
  void CloseStateOnSystemButton() override { OnCLoseButtonClicked(); }
  bool hideUiOnPause() const override { return false; }  // it stays behind the thanks
  bool unloadUnusedAssets() const override { return false; }

 private:
  void Fill(ShopConnector& ui) override;
  void ShowTransactionSuccessWindow(const ShopPackage& package);
  void OnCLoseButtonClicked();

  Hold inputLock;
  bool boughtSomething = false;
};
