/*
 * Moves a rake from card to card and lets the held card follow its anchor in each frame.
 * SetRakePosition lets go and picks the next card, Take starts the pull, and after the last card,
 * or with an empty list, the rake destroys itself.
 */
#include "mechanics/Rake.h"

#include <cmath>
#include <stdexcept>

#include "game/BoardCard.h"

DESCRIBE(Rake, offsetToTarget, cardAnchor, SetRakePosition, Take)

void Rake::Validate() const {
  if (!cardAnchor) throw std::runtime_error("The rake has no place for its card");
}

void Rake::Init(std::vector<Ref<BoardCard>> cardsToPull) {
  cards = std::move(cardsToPull);
  SetRakePosition();
}

void Rake::SetRakePosition() {
  constexpr float aboveCards = -10;
  followRake = false;
  if (cardIndex == cards.size()) return Owner().Destroy();

  currentCard = cards[cardIndex++];
  const Vec3 place = currentCard->Owner().WorldPosition();
  // A card exactly in the middle has no direction and can't be normalized, so up is taken for it.
  const Vec2 outward = place == Vec3(0) ? Vec2(0, 1) : Vec2(glm::normalize(place));
  Owner().SetWorldPosition(place + Vec3(outward * offsetToTarget, aboveCards));
  // For a card straight above the middle, outward is (0, 1) and the angle is 180 degrees; straight
  // below it is 0.
  Owner().SetWorldAngles({0, 0, glm::degrees(std::atan2(outward.x, -outward.y))});
}

void Rake::Take() { followRake = true; }

void Rake::LateUpdate() {
  if (!followRake || !currentCard) return;
  const Vec3 hold = cardAnchor->WorldPosition();
  // The card keeps its own z, so its depth among the others doesn't change.
  currentCard->Owner().SetWorldPosition({hold.x, hold.y, currentCard->Owner().WorldPosition().z});
}
