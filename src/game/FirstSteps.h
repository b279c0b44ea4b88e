#pragma once

#include <string>

#include "engine/Component.h"

class Animator;
class Text;

// Stands beside a new player's first levels and says what can be done now: take a card that fits,
// or draw from the talon. Who waits for a while is shown a card that fits.
class FirstSteps : public Component {
  COMPONENT(FirstSteps, Component)

 private:
  void Update() override;
  void Say(const std::string& key);  // "": nothing
  void ShowFittingCard() const;

  int levels = 1;       // for how many she stays
  float hintAfter = 5;  // seconds without a move
  Ref<Text> sentence;
  Ref<Animator> animator;
  Ref<SceneObject> afterwards;  // what stands in her place in all other levels
  std::string said;
  size_t moves = 0;
  float waited = 0;
};
