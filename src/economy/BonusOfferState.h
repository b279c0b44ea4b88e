#pragma once

#include "economy/ShopPackage.h"
#include "screens/UIConnectedState.h"

class Image;
class Text;
struct BonusOfferItemData;

struct BonusOfferStateParam : StartParameter {
  using StartParameter::StartParameter;

  Ref<Template> layout;
};

// Tells that packs of the shop bring something extra, and leads there.
class BonusOfferState : public SolitaireState<UIConnector, BonusOfferStateParam>,
                        public IClosableUIState {
  COMPONENT(BonusOfferState, SolitaireState<UIConnector, BonusOfferStateParam>)

 public:
  void StartState(StartParameterPtr parameter) override;
  void CloseStateOnSystemButton() override { Close(); }

 private:
  void OpenShop();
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
