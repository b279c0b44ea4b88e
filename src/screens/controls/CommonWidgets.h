#pragma once

#include <string>
#include <vector>

#include "engine/Content.h"
#include "engine/PointerEvents.h"
#include "engine/Text.h"

class Button;
class SimpleRepeatButton;

// Grows or shrinks while a finger holds it, and clicks.
class CommonButtonController : public Component, public PointerEvents {
  COMPONENT(CommonButtonController, Component)

 public:
  void OnPointerDown(const Pointer&) override;
  void OnPointerUp(const Pointer&) override;

 private:
  void OnCreate() override;

  bool scaleDownInsteadOfUp = false;
  bool useAudio = true;
  float scaleChange = 0.1f;  // the part of its size
  Vec3 scaleAtRest{1};
};

// A number that counts up in bumps, each with the sound of a coin.
class AnimatedTextCounter : public Text {
  COMPONENT(AnimatedTextCounter, Text)

 public:
  void Animate(int from, int to);
  void AnimateTo(int to, bool immediate);  // from where it is; down it goes at once

 private:
  void OnCreate() override;
  void Update() override;
  void Bump();
  void ShowCurrent() { SetText(std::to_string(current)); }

  bool playCoinBumpSound = true;
  int current = 0, target = 0;
  double lastBump = 0;  // real time
};

// Words of a text that can be tapped: those that the player's language has for the keys.
class ClickableWord : public Component, public PointerEvents {
  COMPONENT(ClickableWord, Component)

 public:
  void OnPointerClick(const Pointer& pointer) override;

 private:
  void OnStart() override;
  void Validate() const override;

  Ref<Text> text;  // null: the one beside it
  std::vector<std::string> clickableWordsKeys;
  std::vector<Binding> eventHandlers;  // one for each of them
};
