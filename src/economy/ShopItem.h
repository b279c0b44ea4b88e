#pragma once

#include <vector>

#include "economy/ShopPackage.h"
#include "engine/Timer.h"

class BonusOfferBadge;
class Button;
class Image;
class Text;
struct BonusOfferItemData;

// A tile of the shop: a pack, its price, and the button that buys it.
class ShopItem : public Component {
  COMPONENT(ShopItem, Component)

 public:
  void Init(const ShopPackage& sold, Callback<const ShopPackage&> bought);
  void Show();
  void Hide();

 private:
  void OnClick();
  void ShowOtherRewards();

  Ref<SceneObject> headerPosition;
  Ref<Text> headerTitle;  // only tiles with other things than coins have these three
  std::vector<Ref<Image>> otherItemsImages;
  std::vector<Ref<Text>> otherItemsTexts;
  Ref<Text> scText, buttonText;
  Ref<Button> button;
  Ref<BonusOfferBadge> bonusBadge;  // while a bonus offer runs

  ShopPackage package;
  Callback<const ShopPackage&> onSuccess;
  Timer purchase;  // runs until it has ended, or nobody has answered for long
};
