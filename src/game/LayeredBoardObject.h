#pragma once

#include <vector>

#include "engine/Component.h"

class Collider;
class LevelElement;

// In the world; angles in degrees.
struct BoardPlace {
  Vec3 position{0}, angles{0};
};

// Everything that lies on the board, in layers: a smaller z is nearer to the player, so it lies on
// top. Things at exactly the same z never cover each other.
class LayeredBoardObject : public Component {
  COMPONENT(LayeredBoardObject, Component)

 public:
  // Finds all that lies straight above and below, by sweeping its box along z. Cards add what truly
  // covers them.
  virtual void DetectOverlay();
  void ClearOverlay();  // leaves the direct neighbours
  float GetFirstBelowZPos() const;

  std::vector<Ref<SceneObject>> detectors;  // points whose heights a card reads
  std::vector<Ref<LayeredBoardObject>> belowLayerObjects, aboveLayerObjects;
  LevelElement* levelElement = nullptr;  // of the level being played; it outlives the object's use
  int layer = 0;

 protected:
  Ref<Collider> boxCollider;
};
