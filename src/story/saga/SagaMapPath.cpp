/*
 * Fills a hill whenever the scroll gives it another position. OnPositionChanged works out its two
 * places, fetches their nodes from the map and hands them to the two elements, each of which shows
 * the fitting icon and the paw prints.
 */
#include "story/saga/SagaMapPath.h"

#include "engine/Animator.h"
#include "engine/Image.h"
#include "engine/Picture.h"
#include "story/saga/SagaMap.h"
#include "story/saga/SagaMapElementIcon.h"

DESCRIBE(SagaMapElement, possibleIcons, paws)
DESCRIBE(
    SagaMapPath, lowerElement, higherElement, lowerPathImage, lowerPathImageStart, hill, seasons)

void SagaMapPath::OnPositionChanged(int i) {
  const SagaMap& map = *FindAbove<SagaMap>();
  const int higher = 2 * i, lower = higher + 1;
  // Hill 3 holds places 6 and 7, and the way leads up from 7 to 6 to 5. On hill 0 the place above
  // is -1, for which the map gives nothing.
  higherElement->ShowProperIcon(higher, map.GetNode(higher), map.GetNode(higher - 1));
  lowerElement->ShowProperIcon(lower, map.GetNode(lower), map.GetNode(higher));

  const int nodes = static_cast<int>(Manager::Get<SagaManager>()->sagaNodes.size());
  // With 7 or 8 nodes, hill 3 has none below it and shows the beginning of the way, while hill 2
  // has one.
  const int hillsBelow = (nodes - lower) / 2;
  lowerPathImage->SetActive(hillsBelow > 0);
  lowerPathImageStart->SetActive(hillsBelow == 0);
  if (!seasons.empty()) hill->SetPicture(seasons.at(hillsBelow % seasons.size()));
}

static bool IsLocked(const SagaNode& node) {
  return node.sagaNodeType == SagaNodeType::LevelLocked ||
         (node.sagaNodeType == SagaNodeType::Wheel &&
             node.wheelLockedType == SagaWheelType::Locked);
}

void SagaMapElement::ShowProperIcon(
    int place, const std::optional<SagaNode>& node, const std::optional<SagaNode>& next) {
  // A hill that was given another place changes silently; only a change at the same place is
  // animated.
  const bool isSeen = std::exchange(shownPlace, place) == place;
  for (const Ref<SagaMapElementIcon>& icon : possibleIcons) {
    // Has to be read before ShowIcon, which makes the icon active.
    const bool wasHidden = !icon->Owner().IsActiveSelf();
    if (!node || icon->sagaNodeType != node->sagaNodeType) {
      icon->HideIcon();
      continue;
    }
    icon->ShowIcon(*node);
    if (isSeen && wasHidden) icon->Open();
  }

  const bool leadsOn = next && !IsLocked(*next);
  // Likewise worked out before SetActive, or the paws would always seem to be there already.
  const bool opens = isSeen && leadsOn && !paws->IsActiveSelf();
  paws->SetActive(leadsOn);
  if (opens) paws->Get<Animator>().Trigger("Show");
}
