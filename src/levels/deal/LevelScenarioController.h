#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "levels/deal/AdhocConfigWrapper.h"
#include "levels/deal/DebugText.h"
#include "levels/deal/DeckOfCards.h"
#include "levels/deal/DeterministicRNG.h"
#include "levels/deal/LevelScenario.h"

class IMinigameProvider;

// The dynamic deal: a card gets its face only when it turns up. The faces are chosen so that the
// player has moves when the plan says so, and the level ends as planned. One seed and the same play
// always give the same faces, so the order of all draws here is part of the game.
//
// A level calls InitData, InitializeDeck, OnNewGameStarted and SetStartingCards, in this order,
// then one of the two SetNewRevealed… for each step. They set the faces in the records handed to
// them.
class LevelScenarioController {
 public:
  LevelScenarioController() : deck(*this), scenario(*this) {}
  LevelScenarioController(const LevelScenarioController&) = delete;

  // The provider has to live until the next call of it.
  void InitData(IMinigameProvider& minigameProvider, AdhocConfigWrapper config,
      std::vector<OutcomeRewardWrapper> rewards, int seed);

  // Faces that already lie on the board are not in the new deck.
  void InitializeDeck(
      CardValue lowestValue, CardValue highestValue, const std::vector<Card>& boardCards);

  // The modificator says how much more, or less, work the special cards are than normal ones.
  void OnNewGameStarted(
      int talonCards, int boardCards, int boardMechnicsModificator, const std::string& levelName);

  void SetStartingCards(std::vector<Card>& startingCards, Card& firstTalonCard);
  void SetNewRevealedBoardCards(const Card& currentPileCard, std::vector<Card>& newCards,
      const std::vector<Card>& alreadyRevealedCards);
  void SetNewRevealedTalonCard(Card& newCard, const std::vector<Card>& alreadyRevealedCards);

  // What else happened in the game.
  void AddMinigameMistake(MinigameMistakeType mistake);
  void AddCardsRemovedByBooster(int removedCardsCount);
  void AddNewTalonCards();
  void AddCardToUsedMap(const Card& card);

  // Takes up to five cards out of the list.
  std::vector<Card> GetCardsToBlowByWind(std::vector<Card>& revealedCards);

  // Where rewards slip cards into the talon: always at 1, but it takes a draw.
  int GetRandomTalonIndex() { return SeededRandomRange(1, 2); }

  float GetAverageStreak() const { return scenario.CalculateAverageStreak(); }
  int GetLongestAvaliableStreak();
  std::string GetRealWinrate() const;  // the share of levels that were planned as won

  // How many cards the player still has to take, special cards by their worth.
  int CalculateBoardCardsLeftAdjustedWithSpecials();

  int SeededRandomRange(int min, int max);  // without max; all draws of the deal come through here

  // Hands a line to whoever listens, with the values in the places of {0}, {1} …
  template <class... Values>
  void DebugMessage(std::string_view text, const Values&... values) const {
    if (debugListener) debugListener(deal::FillIn(text, {deal::DebugText(values)...}));
  }
  std::function<void(const std::string&)> debugListener;

  AdhocConfigWrapper adhocConfig;
  DeterministicRNG random{0};
  int randomRun = 0;  // draws since InitData
  DeckOfCards deck;
  LevelScenario scenario;

 private:
  // Follow the plan, or steer towards the planned end when few cards are left.
  enum class MatchingStrategy { Requirements, Result };

  int AdjustTalonSize(int boardMechnicsModificator, int boardCards);

  // What may change the next move of the plan.
  void CheckIfShouldChangeStrategy();
  void CheckIfPlayerHasTooLongTalon();
  void CheckIfPlayerIsNearStreak();
  void CheckIfPlayerIsTakingCardsFromSameStack();
  bool CheckIfShouldAdjustToMatchMatch();  // rolls for the pending adjustment, which is used up
  bool IsAdjustmentPending() const { return nextMovePropabilityAdjustment >= 0; }

  int GetCardsToSetCount(int newCards, int currentMatches);
  int GetMatchesCountForNewBoardCards(int currentMatches, int newCards);

  // Steering towards the end: a card gives a move when that is the only way left to the planned
  // end, or else by chance.
  struct ResultMove {
    bool isMatching;
    bool isForced;
  };
  ResultMove ChooseMoveByResult();
  void SetNewRevealedBoardCardWithResultStrategy(Card& card, const Card& pileCard,
      const std::vector<Card>& alreadyRevealedCards, int maxStreak);

  void SetNewBoardCard(Card& card, const Card& pileCard,
      const std::vector<Card>& alreadyRevealedCards, bool isMatching, int maxStreak);
  void SetNewTalonCard(Card& card, const std::vector<Card>& alreadyRevealedCards, bool isMatching);
  void SetFace(Card& card, const Card& pileCard, const std::vector<Card>& alreadySetCards,
      const std::vector<Card>& avaliableCards, int minStreak, int maxStreak);
  Card SelectCardWithMinOccurenciesOnBoard(
      const std::vector<Card>& candidates, const std::vector<Card>& alreadySetCards);

  int GetRealBoardcardsNumber();
  int GetBoardCardsModificatorByBoardSpecials();
  int GetBoardCardsModificatorByTalonSpecials();
  int CalculateTalonCardsLeftAdjustedWithSpecials();
  void DebugUsedCardsMap();

  IMinigameProvider* minigameProvider = nullptr;
  std::string levelName;
  std::map<std::string, int> usedCardMap;  // how often each face was shown
  MatchingStrategy currentMatchingStarategy = MatchingStrategy::Requirements;
  int previousMatches = 0;                 // that the player was meant to have after the last step
  int nextMovePropabilityAdjustment = -1;  // percent, that the next step is a board move; -1: none
  bool isTalonTooLong = false;             // was once in this level
};
