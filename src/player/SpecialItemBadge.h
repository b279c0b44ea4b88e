#pragma once

#include "engine/Component.h"

class Image;
class Picture;
class Text;

// How many things for the player's league a level has brought.
class SpecialItemBadge : public Component {
  COMPONENT(SpecialItemBadge, Component)

 public:
  void Init(Ref<Picture> sprite, int delta);  // hidden without a picture or a change
  SceneObject& GetIconAnchor() const;         // from there they fly
  Ref<Picture> GetSprite() const;

 private:
  Ref<Image> itemIcon;
  Ref<Text> itemCountText;
};
