#pragma once

#include "engine/Component.h"

class BoosterItem;
class Button;
class Image;
class Text;
class Vector3Variable;

// The button of a booster in a level. It shows how many the player owns, or else what the next one
// costs.
class Booster : public Component {
  COMPONENT(Booster, Component)

 public:
  virtual void Init();       // a level starts
  virtual void SetCharge();  // shows count and price as they are now
  virtual void UseBoost();   // a tap
  void EnableBooster();
  void DisableBooster();

  Ref<BoosterItem> boosterItem;
  Ref<Vector3Variable> spawnPos;  // where it is when it is used; may be missing
  int boosterUsages = 0;          // bought in this level: they make the next one dearer

 protected:
  void Validate() const override;
  void PublishPosition();  // where its effect begins

  bool isBoosterEnabled = true;

 private:
  Ref<Button> boosterButton;
  Ref<Image> image;  // shows the reward's picture; may be missing
  Ref<SceneObject> chargeObj, priceObj;
  Ref<Text> chargeText, priceText;
};
