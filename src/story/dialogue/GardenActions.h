#pragma once

#include "engine/Ease.h"
#include "engine/Math.h"
#include "story/AppearanceType.h"
#include "story/dialogue/Action.h"

// Nodes about the garden behind the stage, and the notebook.
namespace DialogueEngine {

// The view goes nearer to a thing, or back.
class ElementFocus : public Action {
  COMPONENT(ElementFocus, Action)

 public:
  void Preform(Completion completion) override;

 private:
  Movement movement = Movement::Show;
  std::string element;
  float time = 0, amount = 0;
  TweenEaseType tween = TweenEaseType::notUsed;
};

class CameraShakeNode : public Action {
  COMPONENT(CameraShakeNode, Action)

 public:
  void Preform(Completion completion) override;

 private:
  float duration = 1, maxXOffset = 100, maxYOffset = 100, frequency = 1000;
  bool smoothing = true, fadeOut = true, vibrations = false;
  TweenEaseType fadeEaseType = TweenEaseType::notUsed;
};

class ChangeGardenSetup : public QuickAction {
  COMPONENT(ChangeGardenSetup, QuickAction)

  void Play() override;

  std::string setupName;
  AppearanceType appearance = AppearanceType::instant;
  float time = 0;
};

// The story goes on in another garden, as soon as that is there.
class ChangeGarden : public Action {
  COMPONENT(ChangeGarden, Action)

 public:
  void Preform(Completion completion) override;

 private:
  std::string gardenId;
};

// Something new stands in the garden; when it has several looks, the player chooses one.
class Decotarion : public Action {
  COMPONENT(Decotarion, Action)

 public:
  void Preform(Completion completion) override;

 private:
  std::string id, group;
  Movement action = Movement::Show;
  AppearanceType appearance = AppearanceType::instant;
  float time = 0;
  bool onTop = false;
};

// The story goes on when the player has tapped on a thing.
class ClickebleObject : public Action {
  COMPONENT(ClickebleObject, Action)

 public:
  void Preform(Completion completion) override;
  std::vector<std::string> ExportData() const override { return {title}; }

 private:
  std::string element, title;
  Vec2 offset{0, 1};
  float angle = 0;
};

class BlinkingObject : public Action {
  COMPONENT(BlinkingObject, Action)

 public:
  void Preform(Completion completion) override;

 private:
  std::string element;
};

// A new page in the notebook.
class NewTask : public QuickAction {
  COMPONENT(NewTask, QuickAction)

  void Play() override;

  Movement move = Movement::Show;
  std::string taskId;
};

}  // namespace DialogueEngine
