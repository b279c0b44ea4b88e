#pragma once

#include <string>

#include "engine/Component.h"
#include "protocol/MessageTypes.h"

class Button;
class Image;
class Text;

// The garden's way to an offer: its name and how long it lasts. It shows itself while there is one
// that wants this button.
class OfferpackButton : public Component {
  COMPONENT(OfferpackButton, Component)

 protected:
  struct Shown {
    const messages::Offer* offer = nullptr;
    double secondsLeft = 0;
  };
  virtual Shown GetOfferDefinition() const;
  virtual void OnButtonClicked();
  virtual void SetTitle(const messages::Offer& offer);

 private:
  void OnStart() override;
  void Update() override;
  bool IsBonusFirst() const;

  std::string id;  // as offers name it
  Ref<SceneObject> visible;
  Ref<Button> button;
  Ref<Text> timerText, titleText1, titleText2;  // without a second one, the first has all words
  std::string shownOffer;
};

class BonusOfferButton : public OfferpackButton {
  COMPONENT(BonusOfferButton, OfferpackButton)

 protected:
  Shown GetOfferDefinition() const override;
  void OnButtonClicked() override;
  void SetTitle(const messages::Offer& offer) override;

 private:
  Ref<Image> background;  // its picture comes with the offer
};
