#include "game/BoardCardItemExtra.h"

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

// How deep it lies, once for each way up.
static int GetCardDepth(const LayeredBoardObject& object, int depth) {
  if (object.aboveLayerObjects.empty()) return depth;
  ++depth;
  for (const Ref<LayeredBoardObject>& above : object.aboveLayerObjects) {
    if (above) depth = GetCardDepth(*above, depth);
  }
  return depth;
}

float BoardCardItemExtra::GetBoardValueForDynamicSystem(BoardCard& card) {
  const float brings =
      TheLevel().levelScenarioController().GetAverageStreak() * static_cast<float>(card.amount) + 1;
  return -brings / (static_cast<float>(GetCardDepth(card, 0)) / 3 + 1);
}
