/*
 * Chooses the faces of cards at the moment they turn up, so that the level follows its drawn plan
 * and ends as decided. InitData comes first, then InitializeDeck and OnNewGameStarted, then
 * SetStartingCards; after that each reveal on the board or from the talon is one step. A step
 * settles whether the card should match, either from the plan or, near the end, from the cards
 * left, and SetFace then takes a fitting face out of the deck. Mistakes, long talons and streaks
 * act through `nextMovePropabilityAdjustment`, which the next decision uses up. All chance comes
 * from one seeded generator, so adding, dropping or reordering draws changes existing levels.
 */
#include "levels/deal/LevelScenarioController.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <limits>

#include "levels/deal/IMinigameProvider.h"
#include "levels/deal/Streaks.h"

namespace {

// Halves go to the even neighbour.
int Round(double value) { return static_cast<int>(std::nearbyint(value)); }

}  // namespace

int LevelScenarioController::SeededRandomRange(int min, int max) {
  // Numbers the draws for the log, which helps to find where two runs with the same seed part.
  // `max` itself is never drawn unless it equals `min`.
  ++randomRun;
  const int selected = random.Next(min, max);
  DebugMessage("Rand: {0} selected: {1} in range: {2} - {3} ||", randomRun, selected, min, max);
  return selected;
}

// ---- The start of a level

void LevelScenarioController::InitData(IMinigameProvider& minigameProvider,
    AdhocConfigWrapper config, std::vector<OutcomeRewardWrapper> rewards, int seed) {
  // The generator starts anew before anything is drawn, so a level doesn't depend on the levels
  // played before it.
  random = DeterministicRNG(seed);
  randomRun = 0;
  // Only the address is kept, so the provider has to live as long as the level runs.
  this->minigameProvider = &minigameProvider;
  adhocConfig = std::move(config);

  scenario.adhocData.rewards = std::move(rewards);
  // Read from the member, because `config` has already been moved from.
  scenario.adhocData.streakWeight = adhocConfig.streakConfig;
  scenario.SetOutcomeData(adhocConfig.winRate, adhocConfig.talonWeight, adhocConfig.boardWeight);
  // Has to follow the assignment of the rewards, as it writes the weights into that list.
  scenario.SetRewardsData(adhocConfig.rewardsConfig);
}

void LevelScenarioController::InitializeDeck(
    CardValue lowestValue, CardValue highestValue, const std::vector<Card>& boardCards) {
  deck.FillDecksWithValues(lowestValue, highestValue);
  // Faces that already lie on the board leave the deck, so they aren't dealt a second time from
  // the new deck.
  for (const Card& card : boardCards) deck.RemoveCardFromDeck(card.color, card.value);
}

void LevelScenarioController::OnNewGameStarted(
    int talonCards, int boardCards, int boardMechnicsModificator, const std::string& levelName) {
  this->levelName = levelName;
  usedCardMap.clear();
  // A level before this one may have ended in the other strategy.
  currentMatchingStarategy = MatchingStrategy::Requirements;

  // The order is fixed: the number of moves is needed for the plan, and the rewards, the plan and
  // the outcome each take their draws in turn.
  scenario.SetCardsData(talonCards, boardCards, boardMechnicsModificator);
  minigameProvider->AddRewardsToProvider(scenario.GenerateRewards());
  scenario.GenereteMatches();
  scenario.SetOutcome(0);
  DebugMessage("Player should {0}. At the end of the level there should be {1} cards left {2}",
      scenario.shouldWin ? "win" : "lose",
      scenario.shouldWin ? scenario.talonCardsWhenGameIsWon : scenario.boardCardsWhenGameIsLost,
      scenario.shouldWin ? "in talon" : "on board");

  // Comes last, since the size of the talon depends on the rewards that the finished plan pays.
  minigameProvider->AdjustTalon(AdjustTalonSize(boardMechnicsModificator, boardCards));
}

int LevelScenarioController::AdjustTalonSize(int boardMechnicsModificator, int boardCards) {
  // Called before the early return below, because it also makes the plan longer by those cards.
  const int rewardCards = scenario.GetAdditionalCardsCount();
  const float averageStreak = scenario.CalculateAverageStreak();
  // Also avoids a division by zero. The size is left as it came, without the minimum or the limits
  // below.
  if (averageStreak <= 0) return scenario.startingTalonCardsCount;  // a plan without board moves

  const int cardsToTake = boardCards + boardMechnicsModificator;
  DebugMessage("mechanic will modifiy board by {0}, so board will have {1} cards",
      boardMechnicsModificator, cardsToTake);

  // Each talon card is expected to bring one average run. 30 cards at an average of 2 need 15
  // talon cards, half of that rounds to a buffer of 8, and 3 cards from rewards leave 20.
  const int required = Round(static_cast<float>(cardsToTake) / averageStreak);
  const int buffer = Round(static_cast<float>(required) * 0.5f);
  int size = required + buffer - rewardCards;
  DebugMessage("talon requires min {0} cards", adhocConfig.minTalonCards);
  DebugMessage("talon requires {0} card and currently has {1}", size, required + buffer);

  if (size < adhocConfig.minTalonCards) {
    size = adhocConfig.minTalonCards;
    DebugMessage("Talon size will be clamped to {0}", size);
  }
  // The extra cards come on top of the minimum, so a tutorial level that was raised to it still
  // gets them.
  if (levelName.find("tut") != std::string::npos) {
    constexpr int tutorialCardsBuffer = 5;
    size += tutorialCardsBuffer;
    DebugMessage(
        "Talon size will increased by {0} because it is a tutorial level", tutorialCardsBuffer);
  }
  constexpr int most = 200;  // enough for any level; the server may ask for any number
  return std::clamp(size, 1, most);
}

void LevelScenarioController::SetStartingCards(
    std::vector<Card>& startingCards, Card& firstTalonCard) {
  // What was left over from the previous level must not change the first moves of this one.
  nextMovePropabilityAdjustment = -1;
  isTalonTooLong = false;
  minigameProvider->ResetVariables();

  // Only colour and value are copied, so whatever else the card holds stays. A card that came with
  // a face keeps it, and no draw is made for it.
  const auto dealFrom = [this](Card& card, const std::vector<Card>& avaliableCards) {
    if (card.CheckIfCardIsSet()) return;
    const Card face = deck.GetRandomCard(0, avaliableCards);
    card.color = face.color;
    card.value = face.value;
  };
  // Reads `firstTalonCard` by reference, so it may be called only after that card has its face. If
  // the restriction leaves nothing that fits, the wish to match is dropped and the restricted deck
  // is used.
  const auto avaliableCards = [&](bool isMatching, const std::vector<Card>& alreadySetCards) {
    const std::vector<Card> needed = minigameProvider->TryToRestrictCards(
        isMatching ? deck.GetAllMatchingCardsToSelected(firstTalonCard)
                   : deck.GetAllNotMatchingCardsToSelected(firstTalonCard),
        alreadySetCards);
    return needed.empty() ? minigameProvider->TryToRestrictCards(deck.allCards, alreadySetCards)
                          : needed;
  };

  dealFrom(firstTalonCard, deck.allCards);
  // One or two matches, as the upper bound is excluded. No draw is made if the plan starts with a
  // talon move.
  previousMatches = scenario.CheckIfMoveHasMatches() ? SeededRandomRange(1, 3) : 0;
  DebugMessage("Starting first talon card witch {0} matches", previousMatches);

  // A board whose free cards are all of special kinds has none to set.
  if (!startingCards.empty()) {
    // This card takes the first planned match; the loop below deals with the others.
    dealFrom(startingCards[0], avaliableCards(previousMatches > 0, {}));

    std::vector<Card> alreadySetCards = {startingCards[0]};
    const int maxStreak = scenario.GetNextStreakLength();
    for (size_t i = 1; i < startingCards.size(); ++i) {
      if (startingCards[i].CheckIfCardIsSet()) continue;
      // With two planned matches the card at index 1 matches as well, with one match none of these
      // does.
      const bool isMatching = static_cast<int>(i) < previousMatches;
      SetFace(startingCards[i], Card{}, alreadySetCards,
          avaliableCards(isMatching, alreadySetCards), 0, maxStreak);
      // Later cards have to see this one, both for the length of streaks and for the choice of
      // rare values.
      alreadySetCards.push_back(startingCards[i]);
    }
  }
  // The start uses up the first step of the plan.
  ++scenario.currentMove;
}

// ---- The steps of a game

void LevelScenarioController::SetNewRevealedBoardCards(const Card& currentPileCard,
    std::vector<Card>& newCards, const std::vector<Card>& alreadyRevealedCards) {
  // From here on each source overwrites the adjustment of the one before, so the order is a
  // ranking: mistake, long talon, mechanics, near streak, same stack. The last one that applies
  // wins.
  if (!minigameProvider->isBoosterInUse() && minigameProvider->CheckIfPlayerPickedWrongStack()) {
    AddMinigameMistake(MinigameMistakeType::wrongStack);
  }
  CheckIfPlayerHasTooLongTalon();
  CheckIfShouldChangeStrategy();
  if (const int propability = minigameProvider->ChangeNextMatchPropability(); propability >= 0) {
    nextMovePropabilityAdjustment = propability;
    DebugMessage("Mechanics changed next match propability to {0}", propability);
  }
  // With the new setting these two checks act on the cards turned up now; with the old one they
  // run after the dealing and act on the next step.
  if (adhocConfig.abTestData.isNewStreakBreakingEnabled) CheckIfPlayerIsNearStreak();
  if (adhocConfig.abTestData.isNewSameStackBreakingEnabled) {
    CheckIfPlayerIsTakingCardsFromSameStack();
  }

  const bool followsPlan = currentMatchingStarategy == MatchingStrategy::Requirements;
  // A pending adjustment is about to overwrite the current step, so the plan isn't shifted for it.
  if (followsPlan && !IsAdjustmentPending()) {
    scenario.CheckIfPlayedAccordingToScenario(MinigameMoveType::Board);
  }

  const auto currentMatches =
      std::count_if(alreadyRevealedCards.begin(), alreadyRevealedCards.end(),
          [&](const Card& card) { return CheckMatch(currentPileCard.value, card.value); });
  // Runs under both strategies, so a pending adjustment and the draws are used up here even if the
  // count isn't needed below.
  const int cardsToSet =
      GetCardsToSetCount(static_cast<int>(newCards.size()), static_cast<int>(currentMatches));
  // Must follow GetCardsToSetCount, which may change the very step that this count starts from.
  const int maxStreak = scenario.GetNextStreakLength();

  // The new cards don't see each other, only what already lay open.
  for (size_t i = 0; i < newCards.size(); ++i) {
    if (newCards[i].CheckIfCardIsSet()) continue;
    if (followsPlan) {
      // The first cards in the list get the matches. Cards that already have a face take up a
      // place in this count.
      const bool isMatching = static_cast<int>(i) < cardsToSet;
      SetNewBoardCard(newCards[i], currentPileCard, alreadyRevealedCards, isMatching, maxStreak);
    } else {
      SetNewRevealedBoardCardWithResultStrategy(
          newCards[i], currentPileCard, alreadyRevealedCards, maxStreak);
    }
  }

  // What is set here stays pending until the next step.
  if (!adhocConfig.abTestData.isNewStreakBreakingEnabled) CheckIfPlayerIsNearStreak();
  if (!adhocConfig.abTestData.isNewSameStackBreakingEnabled) {
    CheckIfPlayerIsTakingCardsFromSameStack();
  }
  ++scenario.currentMove;
}

void LevelScenarioController::SetNewRevealedTalonCard(
    Card& newCard, const std::vector<Card>& alreadyRevealedCards) {
  CheckIfShouldChangeStrategy();
  CheckIfPlayerHasTooLongTalon();
  if (newCard.CheckIfCardIsSet()) return;  // it wasn't planned, so the plan stays where it is

  if (currentMatchingStarategy == MatchingStrategy::Requirements) {
    // The adjustment is written into the plan and read back on the next line, so the streak length
    // used for this card agrees with it.
    if (IsAdjustmentPending()) scenario.ModifyNextMatch(CheckIfShouldAdjustToMatchMatch());
    const bool isMatching = scenario.CheckIfMoveHasMatches();
    DebugMessage("Next move has {0} matches at index {1}", isMatching, scenario.currentMove);
    SetNewTalonCard(newCard, alreadyRevealedCards, isMatching);
  } else {
    // Called even if an adjustment then overrides its answer, so its draw takes place in either
    // case.
    const bool isMatching = ChooseMoveByResult().isMatching;
    SetNewTalonCard(newCard, alreadyRevealedCards,
        IsAdjustmentPending() ? CheckIfShouldAdjustToMatchMatch() : isMatching);
  }
  ++scenario.currentMove;
  DebugMessage("There were {0} draws", randomRun);
}

int LevelScenarioController::GetCardsToSetCount(int newCards, int currentMatches) {
  if (IsAdjustmentPending()) scenario.ModifyNextMatch(CheckIfShouldAdjustToMatchMatch());
  // Without a planned match there is no roll, and `previousMatches` stays for the next time.
  if (!scenario.CheckIfMoveHasMatches()) return 0;

  const int matches = GetMatchesCountForNewBoardCards(currentMatches, newCards);
  // The count is negative if more cards match already than are wanted, and it may exceed the cards
  // at hand.
  const int cardsToSet = std::clamp(matches, 0, newCards);
  DebugMessage("Final cards to set is {0} with {1} new cards revealing", cardsToSet, newCards);
  return cardsToSet;
}

int LevelScenarioController::GetMatchesCountForNewBoardCards(int currentMatches, int newCards) {
  // The number of matches wanders between one and three: after so many, a roll up to `upTo` aims
  // for `matches`.
  struct Aim {
    int upTo;
    int matches;
  };
  constexpr Aim aims[4][3] = {
      {{70, 1}, {100, 2}},
      {{60, 2}, {99, 3}, {100, 1}},
      {{60, 3}, {79, 1}, {100, 2}},
      {{30, 2}, {40, 1}, {100, 3}},
  };
  // After two matches, a roll of 85 passes 60 and 79 and aims for two again. With one match on the
  // board already, one new card should match.
  const int roll = SeededRandomRange(1, 101);
  DebugMessage(
      "Currently there are {0} matches on board, previously player should have had {1}. Chance is "
      "{2}",
      currentMatches, previousMatches, roll);

  int target = previousMatches;
  if (0 <= previousMatches && previousMatches < 4) {
    // The search can't leave the row: each one has an entry for 100, the highest roll. A number of
    // matches outside the table is its own target.
    const Aim* aim = aims[previousMatches];
    while (roll > aim->upTo) ++aim;
    target = aim->matches;
  }
  DebugMessage("Will try to have {0} matches", target);

  int matches = target - currentMatches;
  DebugMessage("Will try to match {0} new cards because there are {1} matches on board already",
      matches, currentMatches);
  // At least one new card is kept from matching. With one match on the board, a target of three
  // and two new cards, the count drops from 2 to 1.
  if (currentMatches > 0 && matches > 1) {
    matches = std::min(matches, newCards - 1);
    DebugMessage("Match cards count will be capped to {0} because there are {1} cards to reveal",
        matches, newCards);
  }
  // Stores what was aimed for, before the caller limits it to the new cards. It selects the row of
  // the table next time.
  previousMatches = currentMatches + matches;
  DebugMessage("Player will have {0} matches next", previousMatches);
  return matches;
}

// Compares the board cards still to be taken with the talon cards left to do it, and lets the
// chance of a match follow from the two. The closer they are, the likelier a match.
LevelScenarioController::ResultMove LevelScenarioController::ChooseMoveByResult() {
  const int boardCards = CalculateBoardCardsLeftAdjustedWithSpecials();
  const int talonCards = CalculateTalonCardsLeftAdjustedWithSpecials() + 1;
  if (boardCards < 2 || talonCards <= 1) DebugUsedCardsMap();

  // Until the planned end the player takes so many board cards, with so many talon cards.
  int cardsToTake = boardCards;
  int cardsToTurn = talonCards;
  if (scenario.shouldWin) {
    // A card may lie on a special one that makes up for both, and has to go all the same.
    cardsToTake = std::max(1, cardsToTake);
    cardsToTurn -= scenario.talonCardsWhenGameIsWon;
    DebugMessage("Player should win with {0} talon cards left and there are {1} cards in talon",
        scenario.talonCardsWhenGameIsWon, talonCards);
    DebugMessage("{0} cards should be collced from talon", cardsToTurn);
  } else {
    // If no more cards are to go than are left, this is zero or less, and the roll below can't
    // match.
    cardsToTake -= scenario.boardCardsWhenGameIsLost;
    DebugMessage("Player should lose with {0} board cards left and there are {1} cards on board",
        scenario.boardCardsWhenGameIsLost, boardCards);
    DebugMessage("{0} cards should be collced from board", cardsToTake);
  }

  // Fewer turns than cards means that the planned end is already slipping away, so nothing is left
  // to chance and no draw is made.
  if (cardsToTurn < cardsToTake) {
    DebugMessage(
        scenario.shouldWin
            ? "There are more board cards to collect that talon card to match so card will "
              "be matched"
            : "There are more cards on board to collect that in talon so card has to be "
              "matched");
    return {.isMatching = true, .isForced = true};
  }

  DebugMessage("There is a {0}/{1} chance that card will match", cardsToTake, cardsToTurn);
  // With 3 cards to take in 6 turns, rolls of 1 to 3 out of 6 match. With equal numbers each roll
  // matches, yet the move doesn't count as forced.
  const int roll = SeededRandomRange(1, cardsToTurn + 1);
  const bool isMatching = roll <= cardsToTake;
  DebugMessage(isMatching ? "The chance {0} is <= {1} so the card will be matching"
                          : "The chance {0} is > {1} so the card will NOT be matching",
      roll, cardsToTake);
  return {.isMatching = isMatching, .isForced = false};
}

void LevelScenarioController::SetNewRevealedBoardCardWithResultStrategy(Card& card,
    const Card& pileCard, const std::vector<Card>& alreadyRevealedCards, int maxStreak) {
  const auto setCard = [&](bool isMatching) {
    // A matching card is held to a streak of two, whatever the plan says; others use the planned
    // length.
    SetNewBoardCard(card, pileCard, alreadyRevealedCards, isMatching, isMatching ? 2 : maxStreak);
  };
  const ResultMove move = ChooseMoveByResult();
  // On the way to a win the numbers alone decide.
  if (scenario.shouldWin) return setCard(move.isMatching);

  // On the way to a loss, a card that matched by chance goes through the second choice as well. It
  // keeps its face, but the adjustment is used up and the deck may be filled up.
  if (move.isMatching && !move.isForced) setCard(true);
  setCard(IsAdjustmentPending() ? CheckIfShouldAdjustToMatchMatch() : move.isMatching);
}

void LevelScenarioController::SetNewBoardCard(Card& card, const Card& pileCard,
    const std::vector<Card>& alreadyRevealedCards, bool isMatching, int maxStreak) {
  // A function, because the search has to be repeated once the deck has been filled up.
  const auto findCards = [&] {
    return minigameProvider->TryToRestrictCards(
        isMatching ? deck.GetAllMatchingCardsToSelected(pileCard)
                   : deck.GetAllNotMatchingCardsToSelected(pileCard),
        alreadyRevealedCards);
  };
  std::vector<Card> avaliableCards = findCards();
  if (avaliableCards.empty()) {
    DebugMessage("There are no avaliable cards to take. Deck will be added");
    deck.FillSingleDeck(CardValue::Ace, CardValue::Two);
    avaliableCards = findCards();
  }
  // What a blocker needs comes before what the plan wants: else it would never open.
  if (avaliableCards.empty()) {
    avaliableCards = minigameProvider->TryToRestrictCards(deck.allCards, alreadyRevealedCards);
  }
  // Tested after the search, so a card that has its face may still cause the deck to be filled.
  if (card.CheckIfCardIsSet()) return;
  SetFace(card, pileCard, alreadyRevealedCards, avaliableCards, isMatching ? 1 : 0, maxStreak);
}

void LevelScenarioController::SetNewTalonCard(
    Card& card, const std::vector<Card>& alreadyRevealedCards, bool isMatching) {
  if (isMatching) {
    // One or two. The number also guides the next cards on the board, since
    // GetMatchesCountForNewBoardCards starts from it. A card that doesn't match leaves it as it
    // was.
    previousMatches = SeededRandomRange(1, 3);
    DebugMessage("Player will have {0} matches next", previousMatches);
  }
  const auto findCards = [&] {
    return isMatching ? deck.GetAllMatchingCardsToBoard(alreadyRevealedCards, previousMatches)
                      : deck.GetAllNotMatchingCardsToBoard(alreadyRevealedCards);
  };
  std::vector<Card> avaliableCards = findCards();
  if (avaliableCards.empty()) {
    DebugMessage("There are no avaliable cards to take");
    deck.FillSingleDeck(CardValue::Ace, CardValue::Two);
    avaliableCards = findCards();
  }
  // The talon card becomes the pile card itself, so there is no other card to pass as the pile.
  SetFace(card, Card{}, alreadyRevealedCards, avaliableCards, isMatching ? 1 : 0,
      scenario.GetNextStreakLength());
}

void LevelScenarioController::SetFace(Card& card, const Card& pileCard,
    const std::vector<Card>& alreadySetCards, const std::vector<Card>& avaliableCards,
    int minStreak, int maxStreak) {
  // The wishes are given up one by one: a streak within both bounds, then one that isn't too long,
  // then any available card, and at last the whole deck.
  const auto [validCards, backupCards] = deck.GetCardsNotExeedingStreakForGivenCards(
      pileCard, alreadySetCards, avaliableCards, minStreak, maxStreak);
  const std::vector<Card>& candidates = !validCards.empty()    ? validCards
                                        : !backupCards.empty() ? backupCards
                                                               : avaliableCards;
  // The face is a copy. That matters, as `candidates` may refer to the deck, which changes when
  // the card is removed.
  const Card face = SelectCardWithMinOccurenciesOnBoard(
      candidates.empty() ? deck.allCards : candidates, alreadySetCards);
  card.color = face.color;
  card.value = face.value;
  deck.RemoveCardFromDeck(face.color, face.value);
}

// Prefers values that are rare among the open cards, which keeps the board varied. The candidates
// must not be empty, as one of them is always returned; SetFace sees to that.
Card LevelScenarioController::SelectCardWithMinOccurenciesOnBoard(
    const std::vector<Card>& candidates, const std::vector<Card>& alreadySetCards) {
  const deal::ValueCounts onBoard = deal::CountValues(alreadySetCards);
  const auto occurencies = [&](const Card& card) { return onBoard[static_cast<int>(card.value)]; };

  // If two Twos and one Ace lie open, a candidate Two counts 2 and an Ace 1, so only the Aces
  // remain for the draw.
  int fewest = std::numeric_limits<int>::max();
  for (const Card& card : candidates) fewest = std::min<int>(fewest, occurencies(card));

  std::vector<Card> rarest;
  std::copy_if(candidates.begin(), candidates.end(), std::back_inserter(rarest),
      [&](const Card& card) { return occurencies(card) == fewest; });
  // Uses a draw even if a single card is left.
  return rarest[SeededRandomRange(0, static_cast<int>(rarest.size()))];
}

// ---- What may change the next move of the plan

void LevelScenarioController::CheckIfShouldChangeStrategy() {
  // Rounded up: a quarter of 26 cards is 7.
  const auto quarter = [](int cards) {
    return static_cast<int>(std::ceil(0.25f * static_cast<float>(cards)));
  };
  const int boardCards = minigameProvider->GetBoardCardsCount();
  const int talonCards = minigameProvider->GetTalonCardsCount();
  const int fewBoardCards = quarter(scenario.startingBoardCardsCount);
  const int fewTalonCards = quarter(scenario.startingTalonCardsCount);

  // Checked anew at each step and in both directions: new talon cards can bring the plan back.
  // With 20 talon cards at the start, the change comes when 5 are left.
  if (boardCards > fewBoardCards && talonCards > fewTalonCards) {
    currentMatchingStarategy = MatchingStrategy::Requirements;
    return;
  }
  currentMatchingStarategy = MatchingStrategy::Result;
  DebugMessage(
      "Cards required to change strategy is: {0} talon (starting {1}) na is {2}, {3} board "
      "(starting {4}) and is {5}",
      fewTalonCards, scenario.startingTalonCardsCount, talonCards, fewBoardCards,
      scenario.startingBoardCardsCount, boardCards);
}

void LevelScenarioController::CheckIfPlayerHasTooLongTalon() {
  // At least one of each, as the talon cards are the divisor below and the board cards select the
  // setting.
  const int boardCards = std::max(1, CalculateBoardCardsLeftAdjustedWithSpecials());
  const int talonCards = std::max(1, minigameProvider->GetTalonCardsCount());
  const int longTalon =
      adhocConfig.GetMinTalonLengthForGivenBoardCardsToChangeMatchPropability(boardCards);
  // A negative length means that there is no such rule for this number of board cards.
  if (longTalon < 0) return;
  // Once the talon was too long, the adjustment is made at each later check, even when the talon
  // has become shorter. SetStartingCards ends this.
  if (talonCards < longTalon && !isTalonTooLong) return;

  isTalonTooLong = true;
  const int change = adhocConfig.GetPropabilityChangeForGivenBoardCardsWithLongTalon(boardCards);
  // The fewer talon cards are left, the stronger the change: 100 gives 12 percent with 8 cards and
  // 25 with 4.
  nextMovePropabilityAdjustment = Round(static_cast<double>(change) / talonCards);
  DebugMessage(
      "There are {0} talon cards and {1} board cards. Talon was longer that {2} so match will be "
      "modified by {3} / {4} = {5}",
      talonCards, boardCards, longTalon, change, talonCards, nextMovePropabilityAdjustment);
}

void LevelScenarioController::CheckIfPlayerIsNearStreak() {
  const int maxStreak = minigameProvider->GetMaxStreak();
  const int propability = adhocConfig.GetPropabilityForStreakMatch(maxStreak);
  // For a streak of 4 this applies at a value of 3. A negative probability means that no setting
  // covers this streak.
  if (propability < 0 || minigameProvider->GetCurrentStreakValue() + 1 != maxStreak) return;

  nextMovePropabilityAdjustment = propability;
  DebugMessage("Player is one move from completing streak {0}. Next match propability is {1}",
      maxStreak, propability);
}

void LevelScenarioController::CheckIfPlayerIsTakingCardsFromSameStack() {
  const int cardsInARow = minigameProvider->WhichCardInrRowIsPlayerTakingFromSameStack();
  // Zero or less leaves a pending adjustment alone; otherwise it is replaced.
  if (cardsInARow <= 0) return;
  nextMovePropabilityAdjustment = adhocConfig.GetPropabilityForNextStackedCard(cardsInARow);
}

bool LevelScenarioController::CheckIfShouldAdjustToMatchMatch() {
  // The draw goes from 0 to 100, so an adjustment of 0 never matches and 25 matches on 0 to 24.
  const bool isMatching = SeededRandomRange(0, 101) < nextMovePropabilityAdjustment;
  DebugMessage(
      "next match probabilty is going to ba changed with {1} probabilty. Player will match = {0}",
      isMatching, nextMovePropabilityAdjustment);
  // An adjustment counts for one decision only.
  nextMovePropabilityAdjustment = -1;
  return isMatching;
}

// ---- What else happened in the game

void LevelScenarioController::AddMinigameMistake(MinigameMistakeType mistake) {
  // Zero is a real setting, which rules out a match; only negative values mean no change.
  if (const int propability = adhocConfig.GetMistakePropabilityChange(mistake); propability >= 0) {
    nextMovePropabilityAdjustment = propability;
    DebugMessage(
        "Player made a wrongStack mistake so next match will have {0} propability", propability);
  }
  const int delta = adhocConfig.GetMistakeWinrateDelta(mistake);
  // Zero must not be passed on: SetOutcome would take it as a fresh decision and draw the final
  // card counts again.
  if (delta != 0) scenario.SetOutcome(delta);
}

void LevelScenarioController::AddCardsRemovedByBooster(int removedCardsCount) {
  if (scenario.startingBoardCardsCount <= 0) return;

  const float share =
      static_cast<float>(removedCardsCount) / static_cast<float>(scenario.startingBoardCardsCount);
  // Rounded to steps of five, in which the setting is looked up: 4 of 30 cards are 13.3 percent
  // and count as 15.
  const int percent = 5 * Round(share * 100 / 5);
  const int delta = adhocConfig.GetBoosterUsageWinrateDelta(percent);
  DebugMessage(
      "player removed {0} from {1} starting board cards by using booster. Its {2} prc. Winrate "
      "changed by {3}",
      removedCardsCount, scenario.startingBoardCardsCount, percent, delta);
  if (delta != 0) scenario.SetOutcome(delta);
}

void LevelScenarioController::AddNewTalonCards() {
  const int cardsLeft = std::max(1, CalculateBoardCardsLeftAdjustedWithSpecials());
  const int winRate = adhocConfig.GetExtraTalonWinrate(cardsLeft);
  DebugMessage(
      "player added  cards with {0} cards left on board. Winrate will be {1}", cardsLeft, winRate);
  // Zero stands for no change here, so the outcome stays as decided.
  if (winRate == 0) return;

  scenario.adhocData.winRate = static_cast<float>(winRate);
  // The new rate replaces the old one along with all changes gathered so far, and the call with
  // zero also draws the final card counts anew.
  scenario.winrateDelta = 0;
  scenario.SetOutcome(0);
}

void LevelScenarioController::AddCardToUsedMap(const Card& card) { ++usedCardMap[card.ToString()]; }

void LevelScenarioController::DebugUsedCardsMap() {
  DebugMessage("List all used cards");
  for (const auto& [face, times] : usedCardMap) {
    DebugMessage("{0} was used {1} times", face, times);
  }
}

std::vector<Card> LevelScenarioController::GetCardsToBlowByWind(std::vector<Card>& revealedCards) {
  constexpr size_t cardsAWindBlows = 5;
  std::vector<Card> cards;
  while (!revealedCards.empty() && cards.size() < cardsAWindBlows) {
    // The cards are taken out of the caller's list, so none is picked twice. Fewer than five are
    // returned if the list runs out.
    const auto card =
        revealedCards.begin() + SeededRandomRange(0, static_cast<int>(revealedCards.size()));
    cards.push_back(std::move(*card));
    revealedCards.erase(card);
  }
  return cards;
}

int LevelScenarioController::GetLongestAvaliableStreak() {
  return deck.GetLongestAvaliableStreak(minigameProvider->GetRevealedBoardCards());
}

std::string LevelScenarioController::GetRealWinrate() const {
  // A share from 0 to 1 of the decisions to let the player win, not of games really won.
  return deal::DebugText(static_cast<float>(scenario.wins) / static_cast<float>(scenario.results));
}

// ---- How many cards are left

int LevelScenarioController::CalculateBoardCardsLeftAdjustedWithSpecials() {
  const int boardCards = minigameProvider->GetBoardCardsCount();
  // The specials together can at most double the board cards or cancel them.
  const int modificator = std::clamp(
      GetBoardCardsModificatorByBoardSpecials() + GetBoardCardsModificatorByTalonSpecials(),
      -boardCards, boardCards);
  DebugMessage(
      "There are {0} board cards and the system will modify it by {1}", boardCards, modificator);
  // The base may be smaller than the number used for the limits, so the result can drop below
  // zero: 5 cards, a base of 3 and -5 give -2. Callers that need a positive number raise it to 1.
  return GetRealBoardcardsNumber() + modificator;
}

int LevelScenarioController::GetRealBoardcardsNumber() {
  const int boardCards = minigameProvider->GetBoardCardsCount();
  if (!adhocConfig.abTestData.isNewBoardCardsCountingEnabled) return boardCards;

  const std::vector<Card> freeCards = minigameProvider->GetRevealedNormalBoardCards();
  // The free cards are replaced by their streak cover: of 20 cards with 6 free ones and a cover of
  // 2, 16 count.
  return boardCards - static_cast<int>(freeCards.size()) +
         deal::MinimumStreakCover(deal::CountValues(freeCards));
}

int LevelScenarioController::GetBoardCardsModificatorByBoardSpecials() {
  float modificator = 0;
  for (const SpecialBoardCard& card : minigameProvider->GetSpecialBoardCards()) {
    DebugMessage("{0} on board will modify board cards number by {1}", card.cardId, card.value);
    modificator += card.value;
  }
  // Rounded once, after adding up: two cards of 0.5 count as 1, while each rounded alone would be
  // 0.
  return Round(modificator + minigameProvider->GetGlobalMechanicsBoardCardsModificatior());
}

int LevelScenarioController::GetBoardCardsModificatorByTalonSpecials() {
  const std::vector<Card> specials = minigameProvider->GetTalonSpecialCards();
  DebugMessage("There are {0} specials in talon", static_cast<int>(specials.size()));
  int modificator = 0;
  for (const Card& card : specials) {
    const int ratio = adhocConfig.GetTalonCardToBoardRatio(card.cardId);
    DebugMessage("{0} in talon will modify board cards number by {1}", card.cardId, ratio);
    // A special card in the talon makes up for board cards, so its ratio is subtracted.
    modificator -= ratio;
  }
  return modificator;
}

int LevelScenarioController::CalculateTalonCardsLeftAdjustedWithSpecials() {
  const int talonCards = minigameProvider->GetTalonCardsCount();
  const int specials = static_cast<int>(minigameProvider->GetTalonSpecialCards().size());
  DebugMessage("There are {0} cards in talon and {1} of those are special", talonCards, specials);
  // Specials are left out because they already count on the board side, through
  // GetBoardCardsModificatorByTalonSpecials.
  return talonCards - specials;
}
