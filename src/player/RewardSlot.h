#pragma once

#include "engine/Component.h"
#include "mechanics/Reward.h"

class Image;
class Text;
class TransformVariable;
class Vector3Variable;

// One reward with its amount, as popups show them.
class RewardSlot : public Component {
  COMPONENT(RewardSlot, Component)

 public:
  void InitSlot(const RewardWrapper& wrapper);

  // Hands it over: it flies to where it belongs. The server has booked it.
  void Collect();

  Ref<Image> image;

 private:
  void Fly(Vec3 target, Action landed = {});

  Ref<Text> counter;
  RewardWrapper shown;

  Ref<Template> effect;                     // a reward on its way
  Ref<TransformVariable> playAnchor;        // boosters and free levels fly to the play button
  Ref<Vector3Variable> coinsSpawnPosition;  // coins burst out there
};
