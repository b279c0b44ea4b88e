#pragma once

#include "engine/Component.h"

class Vector3Variable;

// A burst of coins that fly to a place. Whoever shows it places it, calls Init, and sets the
// trigger "Burst" of its animator, which switches the coins on.
class CoinsEffect : public Component {
  COMPONENT(CoinsEffect, Component)

 public:
  void Init();  // aims the coins

 private:
  void Validate() const override;

  Ref<Vector3Variable> middlePos, endPos;  // they fly by the middle, if there is one
};
