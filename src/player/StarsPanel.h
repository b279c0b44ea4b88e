#pragma once

#include "engine/Component.h"

class Animator;
class GameEvent;
class Image;
class Picture;
class Text;
class TransformVariable;
class Vector3Variable;

// A counter for stars; with another icon, for what the player collects for his league. Won ones fly
// to it, so it starts without them.
class StarsPanel : public Component {
  COMPONENT(StarsPanel, Component)

 public:
  void InitPanel(int currentAmount, int added);  // `added` of them are still to fly in
  void SetPosition();                            // tells where flying stars end
  void UpdatePanel(int starsAmount);             // they have arrived
  void ChangeIcon(Ref<Picture> icon);            // nothing without one

  Ref<Animator> animator;
  Ref<SceneObject> taskStarRT;  // the icon

 private:
  void Update() override;

  Ref<Text> starsAmountText;
  Ref<Image> iconImage;
  Ref<Vector3Variable> starPosition;     // of the icon
  Ref<TransformVariable> starTransform;  // the panel itself
  Ref<GameEvent> updatedEvent;           // whoever counts what is still to fly in begins anew
  Vec3 lastPlace{0};
};
