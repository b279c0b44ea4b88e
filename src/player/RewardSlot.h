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

  // What is handed over leaves its slot: coins burst out of it, all else flies to where it belongs.
  void AimCoins();  // before
  void Fly();       // afterwards

  Ref<Image> image;

 private:
  bool HoldsCoins() const;
  void FlyTo(Vec3 target, Action landed = {});

  Ref<Text> counter;
  RewardWrapper shown;

  Ref<Template> effect;                     // a reward on its way
  Ref<TransformVariable> playAnchor;        // boosters and free levels fly to the play button
  Ref<Vector3Variable> coinsSpawnPosition;  // coins burst out there
};
