#pragma once

#include "engine/Ease.h"
#include "engine/Math.h"
#include "story/dialogue/Action.h"

// Nodes about the stage itself: what lies behind and before the people, things that are shown,
// pauses and questions.
namespace DialogueEngine {

// The player chooses an answer; each leads along an edge of its own.
class ChoiceAction : public Action {
  COMPONENT(ChoiceAction, Action)

 public:
  void Preform(Completion completion) override;
  std::vector<std::string> ExportData() const override;

 private:
  void OnChoiceClicked(int choice);

  std::string choices;  // with commas between them
  Completion onFinish;
  bool clicked = false;
};

class DelayAction : public Action {
  COMPONENT(DelayAction, Action)

 public:
  void Preform(Completion completion) override;

 private:
  float delay = 0.5f;  // seconds
};

// Something covers the whole scene, or uncovers it.
class Transition : public Action {
  COMPONENT(Transition, Action)

 public:
  void Preform(Completion completion) override;

 private:
  Movement action = Movement::Show;
  std::string transition;
  float duration = 0;
};

// A colour spreads over the picture in the shape of a texture.
class CustomTransition : public Action {
  COMPONENT(CustomTransition, Action)

 public:
  void Preform(Completion completion) override;

 private:
  Movement movement = Movement::Show;
  float duration = 1;
  std::string textureName = "default_name", colorHexa = "#000000";
  bool distort = false;
  TweenEaseType tween = TweenEaseType::linear;
  float startAlpha = 1, endAlpha = 1;
  bool useCustomMovementCutOff = false;
  float startCutoff = 0, endCutoff = 1;
};

// Words over the whole scene: "Meanwhile".
class TitleText : public Action {
  COMPONENT(TitleText, Action)

 public:
  void Preform(Completion completion) override;
  std::vector<std::string> ExportData() const override;

 private:
  Movement action = Movement::Show;
  std::string text;
  float duration = 0;
  bool waitUntilEnds = false;
};

class ChangeBackground : public QuickAction {
  COMPONENT(ChangeBackground, QuickAction)

  void Play() override;

  std::string background;
};

class SetImageBackground : public QuickAction {
  COMPONENT(SetImageBackground, QuickAction)

  void Play() override;

  std::string background = "ImageBackground", spriteName;
};

// A picture with a title, shown to everybody.
class ElementPresentation : public QuickAction {
  COMPONENT(ElementPresentation, QuickAction)

 public:
  std::vector<std::string> ExportData() const override { return {text}; }

 private:
  void Play() override;

  Movement movement = Movement::Show;
  std::string objectName = "PresentationObject", spriteName, text;
  Vec2 position{0};
  float textYpos = 0;
  Vec2 scale{0}, textScale{1};
  bool isFront = true;
};

// A thing appears, on the stage or in the garden.
class Object : public QuickAction {
  COMPONENT(Object, QuickAction)

  void Play() override;

  Movement action = Movement::Show;
  Vec2 spawnPosition{0};
  Vec3 scale{1};
  std::string elementName = "None";
  Vec2 offsetFromElement{0};
  std::string name;
  bool isUI = true;
};

// Moves all objects of the game that have this name, those that nobody sees, too.
class MoveObject : public QuickAction {
  COMPONENT(MoveObject, QuickAction)

  void Play() override;

  std::string objectName;
  Vec2 pos{0};
  TweenEaseType posTween = TweenEaseType::notUsed;
  Vec3 rot{0};
  TweenEaseType rotTween = TweenEaseType::notUsed;
  Vec3 scale{1};
  TweenEaseType scaleTween = TweenEaseType::notUsed;
  float time = 0;
};

class FullScreenSprite : public QuickAction {
  COMPONENT(FullScreenSprite, QuickAction)

  void Play() override;

  std::string spriteId;
  Movement movement = Movement::Show;
};

class TVEffectAction : public QuickAction {
  COMPONENT(TVEffectAction, QuickAction)

  void Play() override;

  float fadeEffectTime = 0;
  Movement movement = Movement::Show;
};

// Whether the player may skip the rest.
class SkipEnable : public QuickAction {
  COMPONENT(SkipEnable, QuickAction)

  void Play() override;

  Movement enable = Movement::Show;
};

// Asks the player in the garden whether he wants to begin the whole game anew.
class StartNewGamePlus : public Action {
  COMPONENT(StartNewGamePlus, Action)

 public:
  void Preform(Completion completion) override;
};

// Two kinds of choices that stories name, but that ask nothing.
class FurnitureChoice : public Action {
  COMPONENT(FurnitureChoice, Action)

  std::string furnitureName;
};
class PhoneNumberChoice : public Action {
  COMPONENT(PhoneNumberChoice, Action)

  std::string numbers;
};

}  // namespace DialogueEngine
