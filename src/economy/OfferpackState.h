/*
 * Declares the window of an offer: the state takes an OfferpackParam, its connector spreads the
 * offer over the tiles, and each tile sells one content. State, connector and tiles share the same
 * Offerpack with the manager, so a purchase noted there is seen here as well.
 */
#pragma once

#include <vector>

#include "economy/OfferpackManager.h"
#include "player/CreditsScreen.h"

class Animator;
class Button;
class Text;

struct OfferpackParam : StartParameter {
  using StartParameter::StartParameter;

  OfferpackPtr offerpack;
};

// A tile of the window: what it gives, what that costs, and what it would cost otherwise.
class OfferpackContentRuntime : public Component {
  COMPONENT(OfferpackContentRuntime, Component)

 public:
  // Must run before a tap can be handled, as Sold() reads the offer without checking it. The
  // action is called after a purchase that leaves nothing to buy.
  void InitContent(OfferpackPtr offerpack, size_t index, Action whenAllIsBought);

 private:
  const OfferpackContent& Sold() const { return pack->content.at(contentIndex); }
  void ShowPrice();
  void InitExtraRewards();
  void OnClick();
  void TakeFreeOfferpack();
  void BuyOfferpack();
  Routine OnBuyOfferpackCO();

  Ref<Animator> animator;
  // The alternative button is optional and stands in for the normal one when the content is free.
  Ref<Button> button, buttonAlternative;
  Ref<SceneObject> iconImageAnchor, beforeDiscount, badge, free;
  Ref<Text> beforeDiscountPrice, afterDiscountPrice, discountAmountText, discountDescriptionText,
      offerpackDescriptionText, scAmountText;
  std::vector<Ref<SceneObject>> slots;  // for few, some and many rewards

  OfferpackPtr pack;
  // An index stays valid because a purchase marks the content and does not remove it.
  size_t contentIndex = 0;
  Action onAllBought;
};

class OfferpackStateConnector : public UIConnector {
  COMPONENT(OfferpackStateConnector, UIConnector)

 public:
  void Init(OfferpackPtr offerpack, Action whenAllIsBought);

  Ref<CreditsPanel> creditsPanel;

 private:
  void Update() override;

  Ref<Text> timerText, titleText;
  std::vector<Ref<OfferpackContentRuntime>> contentPacks;
  // Null until Init has run.
  OfferpackPtr pack;
};

// The window of an offer. Which layout it has, the server says.
class OfferpackState : public CreditsScreen<OfferpackStateConnector, OfferpackParam>,
                       public IClosableUIState {
  COMPONENT(OfferpackState, CreditsScreen<OfferpackStateConnector, OfferpackParam>)

 public:
  void StartState(StartParameterPtr parameter) override;
  void FinishState() override;
  void CloseStateOnSystemButton() override { Close(); }
  bool unloadUnusedAssets() const override { return false; }
  StartParameterPtr Sample() override;

 private:
  void Fill(OfferpackStateConnector& ui) override;
};
