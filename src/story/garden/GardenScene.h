#pragma once

#include <string>
#include <vector>

#include "engine/Component.h"
#include "engine/Tween.h"
#include "story/AppearanceType.h"

class Image;
class Picture;
class RuntimeGardenElement;
struct GardenElement;

// A garden as the player sees it: what he has placed stands in it, over the ground of its present
// setup.
class GardenScene : public Component {
  COMPONENT(GardenScene, Component)

 public:
  void InitGarden(const std::vector<GardenElement>& placed, int setup);

  RuntimeGardenElement* GetElement(const std::string& elementName) const;  // null, and logged
  void EnableAllButton(bool enabled);  // neighbours look in only while it is

  int FindSetup(const std::string& id) const;  // -1: none has this name
  void ChangeBackground(int setup, AppearanceType appearance, float time);

  // What moves when somebody looks closer, and how far its picture reaches.
  Ref<SceneObject> view;
  Vec2 Reach() const;

 private:
  struct BackgroundConfig {
    RECORD(BackgroundConfig)
    std::string id;
    Ref<Picture> background;
    std::vector<Ref<SceneObject>> objects;  // that belong to this setup alone
  };

  void Validate() const override;

  std::vector<BackgroundConfig> backgrounds;
  Ref<Image> background1, background2;      // the second one lies over the first while they change
  std::vector<Ref<SceneObject>> onlookers;  // neighbours, who may be on the stage of a dialogue
  std::vector<Ref<RuntimeGardenElement>> elements;
  Tween change;
};
