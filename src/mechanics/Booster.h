#pragma once

#include "engine/Component.h"

class BoosterItem;
class Button;
class Image;
class Lesson;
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
  void EnableVisualisation(bool on);  // it can be seen at all
  void SetPosition();                 // tells where it is: its effect begins there

  Ref<BoosterItem> boosterItem;
  Ref<Vector3Variable> spawnPos;  // where it is; may be missing
  Ref<Lesson> connectedTutorial;  // introduces it: until then it is hidden; may be missing
  int boosterUsages = 0;          // bought in this level, as far as they make the next one dearer

 protected:
  void Validate() const override;
  bool isBoosterEnabled = true;

 private:
  bool IsIntroduced() const;

  Ref<Button> boosterButton;
  Ref<Image> image;  // shows the reward's picture; may be missing
  Ref<SceneObject> chargeObj, priceObj;
  Ref<Text> chargeText, priceText;
};
