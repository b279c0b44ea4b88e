#include "mechanics/CardRewards.h"

#include <algorithm>
#include <stdexcept>

#include "framework/PositionVariables.h"
#include "game/BoardCardItem.h"
#include "game/MemoryManager.h"
#include "game/MinigameManager.h"
#include "game/MinigameMove.h"
#include "game/MinigameTweeningController.h"
#include "game/Pile.h"
#include "game/Talon.h"
#include "levels/AdhocMinigameController.h"
#include "levels/deal/LevelScenarioController.h"
#include "mechanics/BoosterManager.h"
#include "mechanics/StreakManager.h"
#include "model/BoosterModule.h"
#include "model/ModelManager.h"
#include "presentation/TweeningConfigsSet.h"
#include "presentation/TweeningManager.h"
#include "sound/AudioManager.h"

DESCRIBE(CardOnTopReward, spawnPos, card, tweeningSet, matchCount, matchProbability,
    getMatchingFromModel)
OPTIONAL(CardOnTopReward, tweeningSet)
DESCRIBE(CardOnTopExtraReward)
DESCRIBE(CardAtRandomReward, spawnPos, card)
DESCRIBE(CardOnPileReward, spawnPos, card)

namespace {

constexpr float cardInterval = 0.1f;  // seconds between two cards that fly to the talon
constexpr float loneCardInterval = 1;
constexpr int mostCards = 52;  // at once; the model may say anything

// A new card, face down and out of view: it belongs to the game, but to no list yet.
Ref<BoardCard> NewCard(BoardCardItem& kind) {
  SceneObject* object = Manager::Get<MemoryManager>()->GetPooledCard(kind.templateTag);
  if (!object) throw std::runtime_error("There is no pool of cards for " + kind.name);
  BoardCard& card = object->Get<BoardCard>();
  card.cardItem = kind;
  card.ResetCard();
  card.SetState(CardState::None);
  object->SetActive(true);
  card.InitBackfaceVisualisation();
  return card;
}

void RecordCard(const Ref<BoardCard>& card) {
  TheLevel().AddAdditionalMove(std::make_unique<RewardToPileMove>(card));
}

// From the top; 0 is the top card's.
int PlaceInTalon(const Ref<BoardCard>& card) {
  const auto& talon = TheLevel().talon()->talonCards;
  return static_cast<int>(talon.end() - std::ranges::find(talon, card)) - 1;
}

// A face of the deck that fits on one of the open cards. Each of them is used once.
Card TakeMatchingFace(std::vector<Ref<BoardCard>>& openCards) {
  DeckOfCards& deck = TheLevel().levelScenarioController().deck;
  for (auto open = openCards.begin(); open != openCards.end(); ++open) {
    const auto fitting = std::ranges::find_if(deck.allCards,
        [&open](const Card& face) { return CheckMatch((*open)->cardValues.value, face.value); });
    if (fitting == deck.allCards.end()) continue;
    const Card face = *fitting;
    deck.RemoveCardFromDeck(face.color, face.value);
    openCards.erase(open);
    return face;
  }
  return {};
}

}  // namespace

// ---- Cards on top of the talon

void CardOnTopReward::AddMove(int amount, bool isRevertable) {
  Prepare(std::min(amount, mostCards));
  if (!isRevertable) return;
  for (const Ref<BoardCard>& each : cards) RecordCard(each);
}

// All draws are made here and not when the bar has shown the reward, so that their order doesn't
// depend on how fast the player goes on.
void CardOnTopReward::Prepare(int amount) {
  cards.clear();
  for (int i = 0; i < amount; ++i) cards.push_back(NewCard(*card));
  LevelScenarioController& deal = TheLevel().levelScenarioController();
  const bool isPlanned = TheLevel().adhocMinigameController().useDynamicSystem;
  if (!isPlanned) ChooseFaces();  // else the deal does, when they are drawn
  deal.random.Shuffle(cards);
  if (isPlanned) index = deal.GetRandomTalonIndex();
}

void CardOnTopReward::ClaimReward(int amount, bool) {
  if (amount <= 0) return;
  amount = std::min(amount, mostCards);
  if (hasImpactOnWinrate) TheLevel().adhocMinigameController().AddNewTalonCardsChangeToWinrate();
  std::erase_if(cards, [](const Ref<BoardCard>& each) { return !each; });  // of an earlier level
  if (static_cast<int>(cards.size()) != amount) Prepare(amount);
  TheLevel().SetState(GameState::Dealing);
  AddCardsToTalon();
  cards.clear();
}

void CardOnTopReward::ChooseFaces() {
  if (getMatchingFromModel) {
    const BoosterModule& model = *ModelManager::GetModule<BoosterModule>();
    const int progress = TheLevel().GetLevelProgress();
    matchCount = model.GetExtraCardsMatchAmountAtTier(progress);
    matchProbability = model.GetExtraCardsMatchProbabilityAtTier(progress);
  }
  std::vector<Ref<BoardCard>> openCards = TheLevel().revealedBoardCards;
  int matchesLeft = matchCount;
  for (const Ref<BoardCard>& each : cards) {
    Card face = Manager::Get<StreakManager>()->GetInitializedCard();
    const bool isChosen = face.CheckIfCardIsSet();
    if (!isChosen && TheLevel().SeededRandomRange(1, 101) <= matchProbability && matchesLeft > 0) {
      face = TakeMatchingFace(openCards);
      if (face.CheckIfCardIsSet()) --matchesLeft;
    }
    each->SetVisualisation(face.color, face.value, true);
  }
}

void CardOnTopReward::AddCardsToTalon() {
  const int count = static_cast<int>(cards.size());
  if (TheLevel().adhocMinigameController().useDynamicSystem) {
    TheLevel().TweenTalonBackwardsAtIndex(index, count);
    for (auto each = cards.rbegin(); each != cards.rend(); ++each) {
      TheLevel().AddToTalonAtRandom(**each, index, true);
    }
  } else {
    TheLevel().TweenWholeTaloonBackwards(count);
    for (const Ref<BoardCard>& each : cards) TheLevel().AddToTalonOnTop(*each, true);
  }

  // The lowest first, so that each lands on the one before.
  std::ranges::sort(cards, std::greater(), PlaceInTalon);
  for (const Ref<BoardCard>& each : cards) {
    Manager::Get<TweeningManager>()->MoveCardToTalon(
        *each, PlaceInTalon(each), spawnPos->value, cardInterval, {}, tweeningSet);
  }
}

void CardOnTopExtraReward::ClaimReward(int amount, bool isRevertable) {
  AddMove(amount, isRevertable);
  for (const Ref<BoardCard>& each : cards) each->isFromExtraCard = true;
  CardOnTopReward::ClaimReward(amount, isRevertable);
}

// ---- One card within the talon

void CardAtRandomReward::AddMove(int, bool isRevertable) {
  index = TheLevel().levelScenarioController().GetRandomTalonIndex();
  boardCard = NewCard(*card);
  if (isRevertable) RecordCard(boardCard);
}

void CardAtRandomReward::ClaimReward(int amount, bool) {
  if (amount <= 0) return;
  if (!card->soundWhenReceived.empty()) {
    Manager::Get<AudioManager>()->PlaySound(card->soundWhenReceived);
  }
  const Ref<BoardCard> given = std::exchange(boardCard, nullptr);
  TheLevel().TweenTalonBackwardsAtIndex(index, 1);
  TheLevel().AddToTalonAtRandom(*given, index, true);
  Manager::Get<TweeningManager>()->MoveCardToTalon(
      *given, PlaceInTalon(given), spawnPos->value, loneCardInterval);
}

// ---- One card for the pile

bool CardOnPileReward::CanBeClaimed() const {
  return !TheLevel().CheckIfIsDoublingWildCards(card.Get());
}

void CardOnPileReward::ClaimReward(int amount, bool) {
  if (amount <= 0) return;
  const Ref<BoardCard> given = NewCard(*card);
  given->SetState(CardState::Reward);
  Manager::Get<BoosterManager>()->isRewardCardOnPile = true;
  TheLevel().AddToPile(*given);
  TheLevel().minigameTweeningController().MoveRewardCardToPile(*given, spawnPos->value);
  AdhocMinigameController& deal = TheLevel().adhocMinigameController();
  deal.AddCardsRemovedByBoosterToDynamicSystem(deal.GetLongestAvaliableStreak());
}
