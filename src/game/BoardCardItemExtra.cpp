/*
 * Hands a face-up card of extra cards to CollectedCard, which claims the reward and removes the
 * card. For the dynamic system it reckons a value that grows more negative with the cards it
 * brings and weaker the deeper it is buried.
 */
#include "game/BoardCardItemExtra.h"

#include <map>

#include "game/CardToPile.h"
#include "game/CollectedCard.h"
#include "game/MinigameManager.h"
#include "levels/deal/LevelScenarioController.h"
#include "mechanics/Reward.h"
#include "presentation/TweeningConfigsSet.h"

DESCRIBE(BoardCardItemExtra, reward, set, heldAt)

void BoardCardItemExtra::Init(MonoCard& card, int amount) {
  card.amount = amount;
  card.SetExtraCardsText(amount);
}

void BoardCardItemExtra::Play(BoardCard& card, bool) { CardToPile::AddToHistory(card); }

void BoardCardItemExtra::Reveal(BoardCard& card) {
  BoardCardItem::Reveal(card);
  card.Get<CollectedCard>().GiveCards(*reward, *set, heldAt);
}

// How deep it lies, once for each way up. Each card of a stack doubles their number, so none is
// walked twice.
using Depths = std::map<const LayeredBoardObject*, float>;
static float GetCardDepth(const LayeredBoardObject& object, Depths& known) {
  if (object.aboveLayerObjects.empty()) return 0;
  // Entered before the walk goes on upwards; a std::map keeps its iterators valid while the
  // recursion inserts more. Two free cards on top give 1, and a card under two such cards gives 1
  // + 1 + 1 = 3.
  const auto [place, isNew] = known.emplace(&object, 1.0f);
  if (!isNew) return place->second;
  for (const Ref<LayeredBoardObject>& above : object.aboveLayerObjects) {
    if (above) place->second += GetCardDepth(*above, known);
  }
  return place->second;
}

float BoardCardItemExtra::GetBoardValueForDynamicSystem(BoardCard& card) {
  const float brings =
      TheLevel().levelScenarioController().GetAverageStreak() * static_cast<float>(card.amount) + 1;
  Depths known;
  // With an average streak of 4, an amount of 3 and a depth of 3, this is -(4 * 3 + 1) / (3 / 3 +
  // 1) = -6.5.
  return -brings / (GetCardDepth(card, known) / 3 + 1);
}
