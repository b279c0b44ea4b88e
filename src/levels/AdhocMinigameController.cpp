/*
 * Stands between the card table and the deal: it turns cards on the table into plain Card values,
 * hands them to levelScenarioController, and paints the faces found in those lists afterwards. A
 * game starts with a seed and the decision whether the deal is used, then come deck, scenario and
 * starting cards. During play, uncovered cards gather in newRevealedBoardCards until
 * SetNewRevealedBoardCards gives them faces in one step and empties the list. In the other
 * direction the deal asks about talon, board and streak, and the answers come from minigameManager
 * and the mechanics' managers.
 */
#include "levels/AdhocMinigameController.h"
#include "levels/DealSettings.h"

#include <fmt/core.h>

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

#include "engine/App.h"
#include "engine/Log.h"
#include "engine/Random.h"
#include "framework/DeveloperModeBehaviour.h"
#include "game/BoardCardItemNormal.h"
#include "game/MinigameManager.h"
#include "game/Pile.h"
#include "game/Talon.h"
#include "levels/DifficultyManager.h"
#include "levels/LevelGenerator.h"
#include "levels/LevelSetup.h"
#include "levels/MinigameBotController.h"
#include "levels/SolitaireBot.h"
#include "levels/deal/LevelScenarioController.h"
#include "mechanics/BoosterManager.h"
#include "mechanics/CardMechanicsController.h"
#include "mechanics/SpecialMechanicsManager.h"
#include "mechanics/StreakManager.h"
#include "model/DynamicMinigameSystemModule.h"
#include "model/ModelManager.h"

DESCRIBE(AdhocMinigameController, useDynamicSystem, debugSeed)

namespace {

using Cards = std::vector<Ref<BoardCard>>;

// Entry i of the result belongs to card i of the input. ShowFaces relies on this when it writes
// the faces back, so nothing may be skipped or reordered here.
std::vector<Card> ParseBoardCardToCardList(const Cards& boardCards) {
  std::vector<Card> cards;
  for (const Ref<BoardCard>& card : boardCards) {
    cards.push_back({card->cardValues.color, card->cardValues.value, card->cardItem->id});
  }
  return cards;
}

// Goes by the item's class, so an item derived from BoardCardItemNormal counts as normal, too.
bool IsNormal(const Ref<BoardCard>& card) {
  return dynamic_cast<BoardCardItemNormal*>(card->cardItem.Get());
}

// Those that the deal gives faces, in the order of the level file: the order of its draws counts.
Cards InDealOrder(Cards cards) {
  // Cards whose item keeps its own values must be out before the list becomes faces: otherwise
  // they would take part in the deal's draws and be painted over.
  std::erase_if(
      cards, [](const Ref<BoardCard>& card) { return !card->cardItem->setValuesInAdhoc; });
  // Equal ids keep the order in which they came, so the same table leads to the same list again.
  std::ranges::stable_sort(
      cards, {}, [](const Ref<BoardCard>& card) { return card->GetElementId(); });
  return cards;
}

// Pairs cards and faces by index; faces must have at least as many entries as boardCards.
void ShowFaces(const Cards& boardCards, const std::vector<Card>& faces) {
  for (size_t i = 0; i < boardCards.size(); ++i) {
    boardCards[i]->SetFrontFaceVisualisation(faces[i].color, faces[i].value, true);
    boardCards[i]->cardMechanicsController->OnChangingCardVisualise();  // in the suit's colour
  }
}

}  // namespace

// Has to come first: the other methods use both references without checking them.
void AdhocMinigameController::SetReferences(
    MinigameManager& manager, LevelScenarioController& scenarioController) {
  minigameManager = manager;
  levelScenarioController = &scenarioController;
}

// ---- A level begins

void AdhocMinigameController::InitDynamicSystemData(
    AdhocConfigWrapper config, const std::string& levelName) {
  // The switches are written into this method's own copy of the config, before it is moved on to
  // the deal.
  const auto& model = *ModelManager::GetModule<DynamicMinigameSystemModule>();
  config.abTestData = {
      .isNewStreakBreakingEnabled = model.GetNewStreakBreakingEnabled(),
      .isNewSameStackBreakingEnabled = model.GetNewSameStackBreakingEnabled(),
      .isNewBoardCardsCountingEnabled = model.GetNewBoardCardsCountingEnabled(),
  };
  // Must run before InitData, which receives currentSeed.
  GenerateSeed(levelName);
  Log("[ADHOC] Init System Data");
  levelScenarioController->InitData(*this, std::move(config),
      Manager::Get<StreakManager>()->GetDefalutRewardWrappers(), currentSeed);
  // Tells EnableDynamicSystem that this game's data are in place, so that it doesn't draw a seed
  // and fill them in a second time.
  isLevelEntered = true;
}

// The first source that applies wins: debugSeed, the bot's fixed seed, the running bot's next
// seed, the level's own seed, and last a random one. 0 means none throughout. A running bot that
// wants no new seed plays again with the currentSeed of the game before.
void AdhocMinigameController::GenerateSeed(const std::string& levelName) {
  MinigameBotController& bot = minigameManager->minigameBotController();
  const int fixedSeed = debugSeed ? debugSeed : bot.seed;
  if (fixedSeed) {
    currentSeed = fixedSeed;
  } else if (minigameManager->botEnabled()) {
    if (bot.ShouldGenerateNewSeed()) currentSeed = bot.bot().GetNextSeed();
  } else {
    currentSeed = Manager::Get<DifficultyManager>()->GetLevelSeed(levelName);
    if (currentSeed == 0) {
      // The 1 in front keeps 0 out of the draw, since 0 would read as no seed.
      currentSeed = 1 + App::State<Random>().Below(std::numeric_limits<int>::max() - 1);
    }
  }
  // The table and the deal get separate generators with the same seed. Draws made by one don't
  // shift the sequence of the other, so a seed repeats the faces even if the table draws more or
  // fewer numbers.
  minigameManager->SetRandom(std::make_unique<DeterministicRNG>(currentSeed));
  levelScenarioController->random = DeterministicRNG(currentSeed);
  levelScenarioController->randomRun = 0;
  // Extra cards had changed it in the game before.
  levelScenarioController->scenario.adhocData.winRate =
      static_cast<float>(levelScenarioController->adhocConfig.winRate);
}

// A game that starts without InitDynamicSystemData before it gets its data here, from the deal
// settings for the current level progress. The flag is used up each time, so the next game
// prepares its own data and seed again.
void AdhocMinigameController::EnableDynamicSystem() {
  if (!isLevelEntered) {
    InitDynamicSystemData(
        OwnDealSettings(minigameManager->GetLevelProgress()), minigameManager->levelName);
  }
  isLevelEntered = false;

  // As long as reason stays null the deal is used. The bot's branch comes first and thereby skips
  // the checks below it, also those for tutorials and mechanics.
  const char* reason = nullptr;
  if (minigameManager->botEnabled()) {
    // The bot plays the deal that players get.
  } else if (!ModelManager::GetModule<DynamicMinigameSystemModule>()->GetDynamicSystemEnabled()) {
    reason = "it is disabled in game model";
  } else if (minigameManager->levelName.find("noCheater") != std::string::npos) {
    reason = "it is a tutorial level";
  } else if (!Manager::Get<SpecialMechanicsManager>()->AreMechanicsImpementedInDynamicSystem()) {
    reason = "at least one mechnic is not imlemented in ad hoc system";
  }
  useDynamicSystem = !reason;
  if (reason) Log(std::string("[ADHOC] Dynamic system will not be used because ") + reason);
}

void AdhocMinigameController::InitDeck() {
  Log("[ADHOC] Init Deck");
  const LevelSetup& level = *minigameManager->levelGenerator()->levelSetup;
  levelScenarioController->InitializeDeck(level.lowestValue, level.highestValue, {});
}

// The order of the overrides matters: debugDeal replaces the whole adhocData, win rate included,
// so the validation's win rate has to be set after it, and both before OnNewGameStarted.
void AdhocMinigameController::GenerateScenario() {
  Log("[ADHOC] Generate Scenario");
  if (!useDynamicSystem) return;
  if (debugDeal && DeveloperModeBehaviour::get()->isDeveloper) {
    levelScenarioController->scenario.adhocData = *debugDeal;
  }
  const LevelSetup& level = *minigameManager->levelSetup;
  // Whether a level can be cleared shows only when the deal doesn't want it to be lost.
  constexpr float alwaysWon = 1000;
  if (minigameManager->minigameBotController().IsValidateEnabled()) {
    levelScenarioController->scenario.adhocData.winRate = alwaysWon;
  }
  levelScenarioController->OnNewGameStarted(
      static_cast<int>(level.GetElementOfType<TalonCardElement>().size()),
      static_cast<int>(level.GetElementOfType<CardElement>().size()),
      GetBoardCardsModificatorOnStart(), minigameManager->levelName);
}

// Adds up how much special cards change the number of board cards the deal reckons with. A card
// under a vine counts 1, whatever its own value. One vine card and two cards of 0.75 make 2.5,
// which becomes 2; 3.5 would become 4.
int AdhocMinigameController::GetBoardCardsModificatorOnStart() {
  const LevelSetup& level = *minigameManager->levelSetup;
  float sum = 0;
  for (const CardElement* card : level.GetElementOfType<CardElement>()) {
    const float value = card->isUnderVine ? 1 : card->GetBoardValueForDynamicSystemOnStart(level);
    if (value == 0) continue;
    sum += value;
    Log(fmt::format("[ADHOC] {} on board will modify board cards number by {}",
        card->isUnderVine ? "Vine card" : minigameManager->FindBoardItem(card->card)->id, value));
  }
  return static_cast<int>(std::nearbyint(sum));  // halves go to the even neighbour
}

// The talon needs at least one card here, because its top one is dealt together with the revealed
// board cards.
void AdhocMinigameController::SetStartingCards() {
  const Cards revealed = InDealOrder(minigameManager->revealedBoardCards);
  std::vector<Card> startingCards = ParseBoardCardToCardList(revealed);
  const Ref<BoardCard> topTalonCard = minigameManager->talon()->PeekAtTopCard();
  Card firstTalonCard = ParseBoardCardToCardList({topTalonCard})[0];

  levelScenarioController->SetStartingCards(startingCards, firstTalonCard);
  ShowFaces({topTalonCard}, {firstTalonCard});
  ShowFaces(revealed, startingCards);
  // Cards that were waiting have just been dealt as starting cards; left in the list, they would
  // get another face at the next step.
  newRevealedBoardCards.clear();
}

// ---- While it is played

void AdhocMinigameController::AddCardToCurrentlyRevealingCard(BoardCard& card) {
  // A card entered twice would take two faces out of the deal, though it can show only one.
  if (!useDynamicSystem || !card.cardItem->setValuesInAdhoc) return;
  const bool isThere =
      std::ranges::find(newRevealedBoardCards, Ref(card)) != newRevealedBoardCards.end();
  if (!isThere) newRevealedBoardCards.push_back(card);
}

// The deal is also called when no card waits, with an empty list of new ones. If the pile is empty
// the method leaves early and keeps the waiting cards.
void AdhocMinigameController::SetNewRevealedBoardCards() {
  // Before a card lies on the pile, those that wait are among the starting cards.
  if (!useDynamicSystem || minigameManager->pile()->pilledCards.empty()) return;
  // Cards may have gone since they were entered, and InDealOrder reads the item of each one left.
  std::erase_if(newRevealedBoardCards, [](const Ref<BoardCard>& card) { return !card; });
  // The deal needs the faces already known apart from those still to be chosen: with A, B and C
  // revealed and C waiting, it gets A and B here and C as new.
  Cards alreadyRevealed = minigameManager->revealedBoardCards;
  std::erase_if(alreadyRevealed, [this](const Ref<BoardCard>& card) {
    return std::ranges::find(newRevealedBoardCards, card) != newRevealedBoardCards.end();
  });
  const Cards newOnes = InDealOrder(newRevealedBoardCards);
  std::vector<Card> newCards = ParseBoardCardToCardList(newOnes);
  const Card pileCard = ParseBoardCardToCardList({minigameManager->pile()->PeekAtTopPileCard()})[0];

  levelScenarioController->SetNewRevealedBoardCards(
      pileCard, newCards, ParseBoardCardToCardList(alreadyRevealed));
  ShowFaces(newOnes, newCards);
  newRevealedBoardCards.clear();
}

// newCard goes in with the values the card has now and is read again for ShowFaces, so the same
// variable must serve both calls.
void AdhocMinigameController::SetNewRevealingTalonCard(BoardCard& topTalonCard) {
  if (!useDynamicSystem) return;
  Card newCard = ParseBoardCardToCardList({topTalonCard})[0];
  levelScenarioController->SetNewRevealedTalonCard(newCard, GetRevealedBoardCards());
  ShowFaces({topTalonCard}, {newCard});
}

void AdhocMinigameController::AddCardToUsedMap(const Card& card) {
  if (useDynamicSystem) levelScenarioController->AddCardToUsedMap(card);
}

void AdhocMinigameController::AddCardsRemovedByBoosterToDynamicSystem(int count) {
  if (useDynamicSystem) levelScenarioController->AddCardsRemovedByBooster(count);
}

// During validation GenerateScenario has fixed the win rate so that the level isn't meant to be
// lost; extra talon cards mustn't alter it.
void AdhocMinigameController::AddNewTalonCardsChangeToWinrate() {
  const bool isAlwaysWon = minigameManager->minigameBotController().IsValidateEnabled();
  if (useDynamicSystem && !isAlwaysWon) levelScenarioController->AddNewTalonCards();
}

int AdhocMinigameController::GetLongestAvaliableStreak() {
  return levelScenarioController->GetLongestAvaliableStreak();
}

// ---- The deal asks

// What a streak has earned counts while the bar still shows it: the faces must not depend on how
// fast the player goes on.
int AdhocMinigameController::GetTalonCardsCount() {
  // With 12 cards in the talon and 2 waiting the answer is 14, and it stays 14 when those 2
  // arrive.
  return static_cast<int>(minigameManager->talon()->talonCards.size() +
                          Manager::Get<StreakManager>()->WaitingCards().size());
}

// Includes the special cards among those waiting, to agree with GetTalonCardsCount, which counts
// them as well.
std::vector<Card> AdhocMinigameController::GetTalonSpecialCards() {
  Cards cards = minigameManager->talon()->GetSpecialCards();
  std::ranges::copy_if(Manager::Get<StreakManager>()->WaitingCards(), std::back_inserter(cards),
      std::not_fn(IsNormal));
  return ParseBoardCardToCardList(cards);
}

int AdhocMinigameController::GetBoardCardsCount() {
  return static_cast<int>(minigameManager->boardCards.size());
}

std::vector<Card> AdhocMinigameController::GetRevealedNormalBoardCards() {
  Cards cards = minigameManager->revealedBoardCards;
  std::erase_if(cards, std::not_fn(IsNormal));
  return ParseBoardCardToCardList(cards);
}

std::vector<Card> AdhocMinigameController::GetRevealedBoardCards() {
  return ParseBoardCardToCardList(minigameManager->revealedBoardCards);
}

// Looks at the whole board, covered cards included, and leaves out those with value 0.
std::vector<SpecialBoardCard> AdhocMinigameController::GetSpecialBoardCards() {
  std::vector<SpecialBoardCard> special;
  for (const Ref<BoardCard>& card : minigameManager->boardCards) {
    const float value = card->GetBoardValueForDynamicSystem();
    if (value != 0) special.push_back({card->cardItem->id, value});
  }
  return special;
}

std::vector<Card> AdhocMinigameController::TryToRestrictCards(
    std::vector<Card> candidates, const std::vector<Card>& alreadyRevealed) {
  return Manager::Get<SpecialMechanicsManager>()->TryToRestrictCards(
      std::move(candidates), alreadyRevealed);
}

int AdhocMinigameController::ChangeNextMatchPropability() {
  return Manager::Get<SpecialMechanicsManager>()->ChangeNextMatchPropability();
}

float AdhocMinigameController::GetGlobalMechanicsBoardCardsModificatior() {
  return Manager::Get<SpecialMechanicsManager>()->GetGlobalMechanicsBoardCardsModificatior();
}

// One more than the manager's number: a currentStreakValue of 0 is answered with 1. GetMaxStreak
// passes its number on unchanged.
int AdhocMinigameController::GetCurrentStreakValue() {
  return Manager::Get<StreakManager>()->currentStreakValue + 1;
}

int AdhocMinigameController::GetMaxStreak() {
  return Manager::Get<StreakManager>()->currentMaxStreak;
}

bool AdhocMinigameController::isBoosterInUse() {
  return Manager::Get<BoosterManager>()->isBoosterRunning();
}

// Changes the level setup until it has the required number of talon cards. If 20 are required and
// 17 exist, missing is 3 and three cards without a face are added; with 22 it is -2 and two random
// ones are removed. The first loop ends at 0 or doesn't start, so just one of them does work.
void AdhocMinigameController::AdjustTalon(int requiredTalonCards) {
  LevelSetup& level = *minigameManager->levelSetup;
  int missing =
      requiredTalonCards - static_cast<int>(level.GetElementOfType<TalonCardElement>().size());
  for (; missing > 0; --missing) {
    auto card = std::make_unique<TalonCardElement>();
    card->color = CardColor::None;
    card->value = CardValue::None;
    card->card = "Card Normal";
    card->scale = Vec3(1);
    level.AddNewNodeAtRuntime(std::move(card));
  }
  for (; missing < 0; ++missing) level.RemoveRandomNodeOfType<TalonCardElement>();
}

void AdhocMinigameController::AddRewardsToProvider(
    const std::vector<OutcomeRewardWrapper>& rewards) {
  Manager::Get<StreakManager>()->SetScenarioRewards(rewards);
}

// True if the card that the player matched could also have been followed by a revealed card from a
// deeper stack. With a played card of depth 1, a fitting one of depth 3 that lies on exactly one
// card makes it true; equal depth doesn't, nor does a card that lies on two.
bool AdhocMinigameController::CheckIfPlayerPickedWrongStack() {
  const Pile& pile = *minigameManager->pile();
  if (pile.pilledCards.empty()) return false;
  // The played card is already on top of the pile, so the one it had to match is the second from
  // the top. The first card of a pile has none, and no choice to judge.
  const Ref<BoardCard> played = pile.PeekAtTopPileCard();
  const Ref<BoardCard> previous = pile.PeekAtSecondToTopPileCard();
  if (!previous) return false;

  // Another card fitted, too, and had more below it.
  return std::ranges::any_of(minigameManager->revealedBoardCards, [&](const Ref<BoardCard>& card) {
    return previous->cardItem->CheckMatch(*previous, *card) &&
           card->GetStackDepth(false) > played->GetStackDepth(false) &&
           card->belowCards.size() == 1;
  });
}

// Counts how long the player keeps taking the card that his last move uncovered. Playing a card
// that uncovers only A gives 1; playing A, which uncovers only B, gives 2. Playing something else
// instead, or uncovering none or several, gives 0 and ends the run. It reads
// newRevealedBoardCards, so it must be asked before that list is cleared.
int AdhocMinigameController::WhichCardInrRowIsPlayerTakingFromSameStack() {
  const bool isOneRevealed = newRevealedBoardCards.size() == 1;
  const bool goesOn = !lastRevealedSingleCard ||
                      lastRevealedSingleCard == minigameManager->pile()->PeekAtTopPileCard();
  if (!isOneRevealed || !goesOn) {
    ResetVariables();
    return 0;
  }

  // Without a remembered card a new run starts at 1, whatever the counter holds.
  const int cardsInARow = lastRevealedSingleCard ? stackCardsInARow + 1 : 1;
  stackCardsInARow = cardsInARow;
  lastRevealedSingleCard = newRevealedBoardCards[0];

  // Where the deal will interfere and there is more below, the run counts anew.
  const int chance =
      levelScenarioController->adhocConfig.GetPropabilityForNextStackedCard(cardsInARow);
  // A negative chance means no interference, and the run goes on. Otherwise, at the third card
  // with more below, 3 is still returned from the local copy, while the next single card begins at
  // 1.
  if (chance >= 0 && !lastRevealedSingleCard->belowCards.empty()) ResetVariables();
  return cardsInARow;
}

// Both must be cleared together: the empty reference is what lets the next uncovered card start a
// run, whichever card was played.
void AdhocMinigameController::ResetVariables() {
  stackCardsInARow = 0;
  lastRevealedSingleCard = nullptr;
}
