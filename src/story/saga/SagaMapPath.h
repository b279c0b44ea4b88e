#pragma once

#include <optional>
#include <vector>

#include "screens/BarrelScroll.h"
#include "story/SagaManager.h"

class Image;
class Picture;
class SagaMapElementIcon;

// A place on a hill: one of its icons is shown, and paw prints when the way leads on.
class SagaMapElement : public Component {
  COMPONENT(SagaMapElement, Component)

 public:
  // What is there changes before the player's eyes when that place was shown already.
  void ShowProperIcon(
      int place, const std::optional<SagaNode>& node, const std::optional<SagaNode>& next);

 private:
  std::vector<Ref<SagaMapElementIcon>> possibleIcons;
  Ref<SceneObject> paws;
  int shownPlace = -1;
};

// A hill of the map with two places. Each season has its own.
class SagaMapPath : public Component, public IBarrelChanged {
  COMPONENT(SagaMapPath, Component)

 public:
  void OnPositionChanged(int i) override;

 private:
  Ref<SagaMapElement> lowerElement, higherElement;
  Ref<SceneObject> lowerPathImage, lowerPathImageStart;  // the way from below, or its beginning
  Ref<Image> hill;
  std::vector<Ref<Picture>> seasons;  // from the first hill up, again and again
};
