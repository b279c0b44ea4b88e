#pragma once

#include "economy/ShopPackage.h"
#include "screens/UIConnectedState.h"

class Image;
class Text;
struct BonusOfferItemData;

struct BonusOfferStateParam : StartParameter {
  using StartParameter::StartParameter;

  Ref<Template> layout;
  Ref<Picture> background;
};

class BonusOfferStateConnector : public UIConnector {
  COMPONENT(BonusOfferStateConnector, UIConnector)

 public:
  Ref<Image> background;
};

// Tells that packs of the shop bring something extra, and leads there.
class BonusOfferState : public SolitaireState<BonusOfferStateConnector, BonusOfferStateParam> {
  COMPONENT(BonusOfferState, SolitaireState<BonusOfferStateConnector, BonusOfferStateParam>)

 public:
  void StartState(StartParameterPtr parameter) override;

 private:
  void Fill(BonusOfferStateConnector& ui) override;
  void OnClaimButtonClicked();  // to the shop
};

// The seal on a pack that does.
class BonusOfferBadge : public Component {
  COMPONENT(BonusOfferBadge, Component)

 public:
  void Init(const BonusOfferItemData& data, const ShopPackage& package);

 private:
  Ref<SceneObject> textOnlyObject, textIconObject;
  Ref<Image> rewardImage;
  Ref<Text> textTypeText1, textTypeText2, iconTypeCounter, iconTypeText1;
};
