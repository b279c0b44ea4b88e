#pragma once

#include <optional>

#include "engine/Component.h"

class Template;
class Vector3Variable;

// A burst of coins that fly to a place, which is kept up to date by a purse.
class CoinsEffect : public Component {
  COMPONENT(CoinsEffect, Component)

 public:
  // Each time from an effect of its own. It goes when the coins have landed, or is taken back when
  // the keeper leaves or is switched off: the purse, or who throws them.
  static void Throw(const Template& effect, Vec3 from, Component& keeper);

  void Burst(Vec3 from);

 private:
  void Validate() const override;
  void Update() override;

  Ref<Vector3Variable> middlePos, endPos;  // they fly by the middle, if there is one
  std::optional<Ref<Component>> keeper;    // of thrown ones
};
