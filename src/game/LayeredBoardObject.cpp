#include "game/LayeredBoardObject.h"

#include <algorithm>

#include "engine/Collider.h"

DESCRIBE(LayeredBoardObject, detectors, layer)

namespace {

using Layered = std::vector<Ref<LayeredBoardObject>>;

constexpr float sweepDistance = 100;

float Depth(const Ref<LayeredBoardObject>& object) { return object->Owner().WorldPosition().z; }

// Leaves those that no other one of the list stands between.
void KeepDirectNeighbours(Layered& list, Layered LayeredBoardObject::*sameDirection) {
  Layered direct;
  for (const Ref<LayeredBoardObject>& candidate : list) {
    const bool isBehindAnother = std::ranges::any_of(list, [&](const auto& other) {
      const Layered& beyond = (*other).*sameDirection;
      return other != candidate && std::ranges::find(beyond, candidate) != beyond.end();
    });
    if (!isBehindAnother) direct.push_back(candidate);
  }
  if (!direct.empty()) list = direct;
}

}  // namespace

void LayeredBoardObject::DetectOverlay() {
  aboveLayerObjects.clear();
  belowLayerObjects.clear();
  boxCollider = Find<Collider>();
  if (!boxCollider) return;

  const auto sweep = [this](float directionZ, Layered& found) {
    for (const Ref<Collider>& hit :
        Collider::Sweep(boxCollider->WorldBox(), directionZ, sweepDistance)) {
      const Ref<LayeredBoardObject> object = hit->Find<LayeredBoardObject>();
      if (object && object.Get() != this && std::ranges::find(found, object) == found.end()) {
        found.push_back(object);
      }
    }
  };
  sweep(-1, aboveLayerObjects);
  sweep(1, belowLayerObjects);
}

void LayeredBoardObject::ClearOverlay() {
  const auto isMissing = [](const Ref<LayeredBoardObject>& object) { return !object; };
  std::erase_if(aboveLayerObjects, isMissing);
  std::erase_if(belowLayerObjects, isMissing);
  std::ranges::stable_sort(aboveLayerObjects, std::greater(), Depth);
  std::ranges::stable_sort(belowLayerObjects, std::less(), Depth);
  KeepDirectNeighbours(aboveLayerObjects, &LayeredBoardObject::aboveLayerObjects);
  KeepDirectNeighbours(belowLayerObjects, &LayeredBoardObject::belowLayerObjects);
}

float LayeredBoardObject::GetFirstBelowZPos() const {
  if (belowLayerObjects.empty()) return 0;
  return Depth(*std::ranges::min_element(belowLayerObjects, std::less(), Depth));
}
