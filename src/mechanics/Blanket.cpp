/*
 * Keeps the cards below it blocked until the last card on top of it has left the board. StartGame
 * sorts the detected neighbours into the two card lists and blocks the lower ones. From then on
 * OnCardLeft and OnUndo keep the upper list current, and when a departure empties it, Remove frees
 * what lies below. StartGame has to run first, because both lists are empty before it.
 */
#include "mechanics/Blanket.h"

#include <algorithm>
#include <stdexcept>

#include "engine/Animator.h"
#include "engine/Collider.h"
#include "engine/Sprite.h"
#include "game/BoardCard.h"
#include "levels/LevelSetup.h"
#include "mechanics/SpecialMechanicsManager.h"
#include "presentation/ShakeEffect.h"
#include "sound/AudioManager.h"

DESCRIBE(
    Blanket, possibleBlanketSprites, possibleRollColors, blanketSpriteRenderer, rollSpriteRenderer)

void Blanket::Validate() const {
  constexpr size_t colors = 4;
  if (possibleBlanketSprites.size() != colors || possibleRollColors.size() != colors) {
    throw std::runtime_error("A blanket comes in four colours, each with one for its roll");
  }
  if (!blanketSpriteRenderer || !rollSpriteRenderer) {
    throw std::runtime_error("A part of the blanket is not assigned");
  }
  Get<Collider>();
  Get<Animator>().NeedsTriggers({"Show", "Hide", "Disable"});
}

void Blanket::RegisterSpecialMechanicsItem() {
  Manager::Get<SpecialMechanicsManager>()->blankets.push_back(*this);
}
void Blanket::UnregisterSpecialMechanicsItem() {
  // Erasing an entry that is no longer listed does nothing, so this may be called again after
  // Remove has already done it.
  std::erase(Manager::Get<SpecialMechanicsManager>()->blankets, Ref(*this));
}

std::vector<Ref<MonoCard>> Blanket::GetAffectedCards() {
  return {cardsUnderBlanket.begin(), cardsUnderBlanket.end()};
}

// The colour's number picks from both lists, so they must stay in the enum's order. A number past
// the fourth entry makes at() throw.
void Blanket::SetTexture(BlanketColors color) {
  const size_t index = static_cast<size_t>(color);
  blanketSpriteRenderer->picture = possibleBlanketSprites.at(index);
  rollSpriteRenderer->color = possibleRollColors.at(index);
}

static std::vector<Ref<BoardCard>> CardsAmong(const std::vector<Ref<LayeredBoardObject>>& objects) {
  std::vector<Ref<BoardCard>> cards;
  for (const Ref<LayeredBoardObject>& object : objects) {
    auto* card = dynamic_cast<BoardCard*>(object.Get());
    if (card && card->IsOnBoard()) cards.push_back(*card);
  }
  return cards;
}

void Blanket::StartGame() {
  DetectOverlay();
  cardsUnderBlanket = CardsAmong(belowLayerObjects);
  cardsOnBlanket = CardsAmong(aboveLayerObjects);
  for (const Ref<BoardCard>& card : cardsUnderBlanket) card->Block();
}

void Blanket::OnCardLeft(BoardCard& card) {
  // The erase count tells whether this card lay on the blanket. Without it, a card leaving from
  // elsewhere could set off the removal when the list is already empty.
  const bool lay = std::erase(cardsOnBlanket, Ref(card)) > 0;
  if (lay && cardsOnBlanket.empty() && !isRemoved) Remove();
}

void Blanket::OnUndo(BoardCard& card) {
  if (std::ranges::find(cardsOnBlanket, Ref(card)) == cardsOnBlanket.end()) {
    cardsOnBlanket.push_back(card);
  }
}

void Blanket::Remove() {
  // This is set first and never cleared. If the last card leaves, comes back by undo and leaves
  // again, the list empties a second time, but OnCardLeft then finds the flag and does nothing.
  isRemoved = true;
  UnregisterSpecialMechanicsItem();
  DetectOverlay();  // a clam or a weed may have brought others
  // A list of its own, so the loop below does not walk belowLayerObjects while cards are being
  // unlocked.
  const auto freed = CardsAmong(belowLayerObjects);
  Get<Collider>().SetEnabled(false);  // now nothing lies on the cards
  for (const Ref<BoardCard>& card : freed) {
    if (card) card->Unlock();
  }
  Manager::Get<AudioManager>()->PlaySound("game_smechanic_blanket_rollclose");
  Get<Animator>().Trigger("Hide");
}

void Blanket::OnGameLost() { Get<Animator>().Trigger("Disable"); }

void Blanket::ShakeOnWind() {
  if (ShakeEffect* shake = Find<ShakeEffect>()) shake->ShakeOnWind({});
}
