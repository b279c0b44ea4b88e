/*
 * Works out which things on the board lie over and under each other. DetectOverlay collects
 * everything in a tall column around the object's box, and ClearOverlay then sorts both lists and
 * thins them to the direct neighbours. The thinning reads the lists of the other objects, so all
 * of them need their detection done before the first ClearOverlay.
 */
#include "game/LayeredBoardObject.h"

#include <algorithm>

#include "engine/Collider.h"

DESCRIBE(LayeredBoardObject, detectors, layer)

namespace {

using Layered = std::vector<Ref<LayeredBoardObject>>;

constexpr float sweepDistance = 100;

void AddNew(Layered& list, const Ref<LayeredBoardObject>& object) {
  if (std::ranges::find(list, object) == list.end()) list.push_back(object);
}

float Depth(const Ref<LayeredBoardObject>& object) { return object->Owner().WorldPosition().z; }

// Leaves those that no other one of the list stands between.
void KeepDirectNeighbours(Layered& list, Layered LayeredBoardObject::*sameDirection) {
  Layered direct;
  for (const Ref<LayeredBoardObject>& candidate : list) {
    // If A lies on B and B on C, C first finds both above it. B's own list holds A, so A is
    // dropped and B stays.
    const bool isBehindAnother = std::ranges::any_of(list, [&](const auto& other) {
      const Layered& beyond = (*other).*sameDirection;
      return other != candidate && std::ranges::find(beyond, candidate) != beyond.end();
    });
    if (!isBehindAnother) direct.push_back(candidate);
  }
  // When all candidates stand behind one another in a circle, none would be left; the list then
  // stays as it was.
  if (!direct.empty()) list = direct;
}

}  // namespace

void LayeredBoardObject::DetectOverlay() {
  aboveLayerObjects.clear();
  belowLayerObjects.clear();
  boxCollider = Find<Collider>();
  if (!boxCollider) return;

  // One look through all that lies there, and not one for each side.
  const Box own = boxCollider->WorldBox();
  Box column = own;
  // Grows by the distance on both sides, as the box keeps its centre.
  column.size.z += 2 * sweepDistance;
  for (const Ref<Collider>& hit : Collider::Overlap(column)) {
    const Ref<LayeredBoardObject> object = hit->Find<LayeredBoardObject>();
    if (!object || object.Get() == this) continue;
    const Box box = hit->WorldBox();
    // With two boxes 0.2 thick, touching is 0.2: one at -1 is only above, one at 1 only below, and
    // one at 0.1 goes into both lists.
    const float apart = box.center.z - own.center.z, touching = (box.size.z + own.size.z) / 2;
    if (apart <= touching) AddNew(aboveLayerObjects, object);
    if (apart >= -touching) AddNew(belowLayerObjects, object);
  }
}

void LayeredBoardObject::ClearOverlay() {
  // Has to go first, as sorting reads the position of each object that is left.
  const auto isMissing = [](const Ref<LayeredBoardObject>& object) { return !object; };
  std::erase_if(aboveLayerObjects, isMissing);
  std::erase_if(belowLayerObjects, isMissing);
  // Both lists end up with the nearest first: the greatest z above, the smallest z below.
  std::ranges::stable_sort(aboveLayerObjects, std::greater(), Depth);
  std::ranges::stable_sort(belowLayerObjects, std::less(), Depth);
  KeepDirectNeighbours(aboveLayerObjects, &LayeredBoardObject::aboveLayerObjects);
  KeepDirectNeighbours(belowLayerObjects, &LayeredBoardObject::belowLayerObjects);
}

float LayeredBoardObject::GetFirstBelowZPos() const {
  if (belowLayerObjects.empty()) return 0;
  return Depth(*std::ranges::min_element(belowLayerObjects, std::less(), Depth));
}
