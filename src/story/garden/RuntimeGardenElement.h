#pragma once

#include <string>
#include <vector>

#include "engine/Component.h"
#include "engine/Tween.h"
#include "story/AppearanceType.h"

class GardenItemPresser;
class Picture;
class Template;

// One of the looks of a thing.
struct DecorationElement {
  RECORD(DecorationElement)
  Ref<SceneObject> look;
  Ref<Picture> buttonIcon;  // on the packet among which the player chooses
  // A story offers the looks of one group. Between those of this one the player may change later.
  std::string group = "decoration";
};

// A thing in the garden. Until a dialogue places it, what was there before is seen.
class RuntimeGardenElement : public Component {
  COMPONENT(RuntimeGardenElement, Component)

 public:
  void Init(int element);  // as it was saved; -1: not placed yet

  void ChangeVisualization(int element, AppearanceType appearance, float time);
  void Hide(AppearanceType appearance, float time);
  std::vector<int> LooksOf(const std::string& group) const;  // their places in `elements`

  void EnableButton(bool enabled);         // whether it can be pressed; `false` also ends its glow
  void SetOnClickAction(Action callback);  // for dialogues that wait for it; none: not any more
  void GlowDecoration(bool on, bool isDecoration);  // twice, or until it is switched off
  void Celebrate() const;                           // petals fly

  Vec3 Middle() const;  // where it is seen, in the world
  Vec2 Size() const;

  // Softly, also for what belongs to no element.
  static void Show(const Ref<SceneObject>& object, bool on, float time);

  std::string id;
  std::vector<DecorationElement> elements;
  int currentElement = -1;

 private:
  void Validate() const override;
  void Uncover(SceneObject& look, float time);
  void FitButton();

  std::vector<Ref<SceneObject>> before, after;  // around it: weeds, then flowers
  Ref<GardenItemPresser> button;                // takes the fingers
  Ref<Template> glow, joy, cover;
  Ref<SceneObject> shine;
  bool isButtonOn = true, isAwaited = false;
};
