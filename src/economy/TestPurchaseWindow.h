#pragma once

#include "economy/Store.h"
#include "engine/Component.h"

class Button;
class Text;

// "No money is charged. How shall it end?" Like the window of a real store it is none of the game's
// screens: it lies above them, whatever they do meanwhile.
class TestPurchaseWindow : public Component {
  COMPONENT(TestPurchaseWindow, Component)

 public:
  // One of the two is called when the player has chosen. Stores name their reasons like this.
  void Open(const StoreProduct& product, Action onPay, Callback<const std::string&> onFail);

 private:
  void Validate() const override;
  void End(Action then);  // once

  Ref<Text> productText, priceText;
  Ref<Button> pay, cancel, fail;
  bool hasEnded = false;
};
