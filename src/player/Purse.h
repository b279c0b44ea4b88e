#pragma once

#include "engine/Component.h"
#include "engine/Timer.h"

class Animator;
class Image;
class Text;
class Vector3Variable;

// Counts what a level's special cards bring: coins, or what hides beneath the cards.
class Purse : public Component {
  COMPONENT(Purse, Component)

 public:
  void Init();         // a level begins
  void SetPosition();  // tells where coins and other things end
  void AddItems(int amount);
  int GetColectedCoins() const;

  int collectedItems = 0;

 private:
  void Validate() const override;
  void ChangeText();  // counts up; called by the clip "Show" when something has come
  void Show(int items);

  float textChangeTime = 0.5f;  // seconds
  Ref<Vector3Variable> coinsTargetPosition, pursePosition;
  Ref<SceneObject> coinsTarget;
  Ref<Text> coinsText;
  Ref<Image> iconImage;
  Ref<Animator> animator;
  int itemsDelta = 0;
  int previousItemsAmount = 0;
  int shownItems = 0;
  Timer countUp;
};
