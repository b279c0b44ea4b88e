#pragma once

#include <memory>
#include <optional>

#include "presentation/TweenConfig.h"

// The steps of one movement, all of which start together. The callback runs at the end of the first
// that there is, in the order of the fields: a card has landed when its flight ends, even if it
// still grows. Without any step it runs at once.
//
//   { "TweeningConfigsSet": {
//     "moveConfig": { "SplineMoveConfig": { "time": 0.35, "easeType": "easeOutQuad" } },
//     "rotateAroundConfig": { "RotateToConfig": { "time": 0.3 } } } }
class TweeningConfigsSet : public Asset {
  COMPONENT(TweeningConfigsSet, Asset)

 public:
  // Without a destination, the object doesn't fly. Places are in the world, angles in degrees.
  void Run(SceneObject& obj, std::optional<Vec3> moveDestination = {},
      std::optional<Vec3> rotationDestination = {}, Action callback = {});

  std::unique_ptr<TweenConfig> moveConfig, rotateAroundConfig, fadeConfig;
  std::unique_ptr<ColorConfig> colorConfig;
  std::unique_ptr<TweenConfig> scaleConfig;

 private:
  void OnLoad() override;
  void Validate() const override;

  bool isUI = false;  // it moves a widget: see TweenConfig
  bool validateMoveConfig = false, validateRotateConfig = false, validateFadeConfig = false,
       validateColorConfig = false, validatescaleConfig = false;  // that step must be there
};

// How cards fly in from one side.
struct CardSpawnConfigWrapper {
  RECORD(CardSpawnConfigWrapper)

  Ref<TweeningConfigsSet> set;  // from the spawn point to the card's place
  bool overrideStartRotation = false;
  Vec3 startRotation{0};        // degrees
  Vec3 startPositionOffset{0};  // from the place that it flies to
};
