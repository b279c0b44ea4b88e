/*
 * Dresses up the two halves of a cut card and lets them fall. Cut works out the drawing order and
 * the angle, Prepare gives each half the card's pictures and lays its mask along the cut, and two
 * tweens then carry the halves to opposite sides. The end of the second tween destroys the object.
 */
#include "game/CutCard.h"

#include "engine/Sprite.h"
#include "engine/SpriteMask.h"
#include "game/BoardCard.h"
#include "mechanics/BoosterManager.h"
#include "presentation/TweeningManager.h"

DESCRIBE_RECORD(CutCard::Half, part, mask, spriteMask, frontRenderer, backRenderer, shadowRenderer)
DESCRIBE(CutCard, part1, part2)

constexpr float controlDistance = 6;  // how far aside the halves are drawn while they fall

void CutCard::Cut(Vec2 direction, Vec3 position, BoardCard& card) {
  // Each cut lies above those before it, and the halves have orders of their own for their masks.
  BoosterManager& boosters = *Manager::Get<BoosterManager>();
  // Read before this cut is counted. With a count of 2 the halves get 20 and 25, and their masks
  // the ranges 19 to 21 and 24 to 26, which don't overlap.
  const int order = 10 * boosters.cutCardsCount;
  boosters.AddCutCard();

  // A cut along (0, 1) gives 0 degrees, one along (1, 0) gives -90.
  const float angle = glm::degrees(std::atan2(-direction.x, direction.y));  // from straight up
  const Vec3 place(card.Owner().WorldPosition().x, position.y, position.z);
  Prepare(part1, order, angle, place, card);
  Prepare(part2, order + 5, angle, place, card);

  const Vec3 start = part1.part->WorldPosition();
  // The direction turned left by a quarter: for a cut along (0, 1) this is (-6, 0, 0), so part1
  // goes left and part2 right.
  const Vec3 aside = controlDistance * Vec3(glm::normalize(Vec2(-direction.y, direction.x)), 0);
  TweeningManager& tweening = *Manager::Get<TweeningManager>();
  tweening.MoveCutCard(*part1.part, start + aside, {});
  tweening.MoveCutCard(*part2.part, start - aside, Do([this] { Owner().Destroy(); }));
}

void CutCard::Prepare(const Half& half, int order, float angle, Vec3 place, const BoardCard& card) {
  for (const Ref<Sprite>& sprite : {half.frontRenderer, half.backRenderer, half.shadowRenderer}) {
    sprite->order = order;
  }
  half.frontRenderer->picture = card.frontRenderer->picture;
  half.backRenderer->picture = card.backRenderer->picture;

  half.mask->SetWorldAngles({0, 0, angle});
  half.mask->SetWorldPosition(place);
  half.spriteMask->customRange = true;
  half.spriteMask->backOrder = order - 1;
  half.spriteMask->frontOrder = order + 1;
}
