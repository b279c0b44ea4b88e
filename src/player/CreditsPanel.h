#pragma once

#include <deque>
#include <optional>

#include "engine/Routine.h"

class Animator;
class Button;
class Template;
class Text;
class Vector3Variable;

// The player's coins on a screen. It counts up and down when coins come and go, one change after
// the other, and a tap on it leads to the shop.
class CreditsPanel : public Component {
  COMPONENT(CreditsPanel, Component)

 public:
  // So many coins come or go. It counts a step a frame, ten for each second of `time`; `showValue`
  // lets the change itself rise from the panel, with its sound.
  void OnCurrencyChange(int coinsAmount, float time, bool showValue);

  void SetCurrency(int coinsAmount);  // that many there are; shown when all counts have ended
  void OnPurchase();                  // the same with the player's balance
  void EndCount();                    // it shows at once what it would have come to

  void OpenShop();

  Ref<SceneObject> coinsTarget;  // where flying coins land; others find it in coinsPosition

 private:
  void OnCreate() override;
  void OnDisable() override { EndCount(); }  // nobody sees it any more
  void Update() override;
  void Validate() const override;

  struct Change {
    int coins;
    bool showValue;
  };
  void TryToAnimate(float time);
  Routine CountCO(Change change, float time);
  void ShowCoinsValue(int targetAmount, int change);
  void PlayProperSound(int change);
  void Show(int coins);

  Ref<Animator> animator;
  Ref<Text> coinsAmountText;
  Ref<SceneObject> targetLocation;  // where the change rises
  Ref<Vector3Variable> coinsPosition;
  Ref<Button> coinsButton;
  Ref<Template> coinsValueEffectTemplate;

  std::deque<Change> addAmountQueue;
  bool isAnimating = false;
  int shownCoins = 0;
  int countedCoins = 0;              // what it shows when the present count has ended
  std::optional<int> balanceToShow;  // once no count is left
};
