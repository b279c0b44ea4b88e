#pragma once

#include <vector>

#include "levels/deal/IMinigameProvider.h"
#include "levels/deal/LevelScenarioController.h"

// A plain table to play the deal on: stacks of cards whose top cards are free. The player takes the
// first card that fits, and turns the talon when there is none.
class StackTable : public IMinigameProvider {
 public:
  StackTable(int stacks, int cardsInStack) : stacks(stacks), cardsInStack(cardsInStack) {}

  // True when the board was cleared.
  bool Play(LevelScenarioController& deal, const AdhocConfigWrapper& config, int seed) {
    boardCards = stacks * cardsInStack;
    talonCards = boardCards / 2;
    deal.InitData(*this, config, {}, seed);
    deal.InitializeDeck(CardValue::Two, CardValue::Ace, {});
    deal.OnNewGameStarted(talonCards, boardCards, 0, "stacks");

    Card pile;
    freeCards.assign(stacks, Card{});
    cardsBelow.assign(stacks, cardsInStack - 1);
    deal.SetStartingCards(freeCards, pile);
    --talonCards;
    faces = {pile};
    faces.insert(faces.end(), freeCards.begin(), freeCards.end());

    while (boardCards > 0) {
      if (TakeCardFrom(deal, pile)) continue;
      if (talonCards == 0) return false;
      --talonCards;
      pile = Card{};
      deal.SetNewRevealedTalonCard(pile, freeCards);
      faces.push_back(pile);
    }
    return true;
  }

  int GetTalonCardsCount() override { return talonCards; }
  void AdjustTalon(int requiredTalonCards) override { talonCards = requiredTalonCards; }
  int GetBoardCardsCount() override { return boardCards; }
  std::vector<Card> GetRevealedBoardCards() override { return freeCards; }

  int talonCards = 0;
  int boardCards = 0;
  std::vector<Card> faces;  // of the whole game, as they turned up

 private:
  bool TakeCardFrom(LevelScenarioController& deal, Card& pile) {
    for (size_t i = 0; i < freeCards.size(); ++i) {
      if (!CheckMatch(pile.value, freeCards[i].value)) continue;

      pile = freeCards[i];
      --boardCards;
      const int below = cardsBelow[i]--;
      freeCards.erase(freeCards.begin() + i);
      cardsBelow.erase(cardsBelow.begin() + i);

      std::vector<Card> newCards(below > 0 ? 1 : 0);
      deal.SetNewRevealedBoardCards(pile, newCards, freeCards);
      for (const Card& card : newCards) {
        freeCards.push_back(card);
        cardsBelow.push_back(below - 1);
        faces.push_back(card);
      }
      return true;
    }
    return false;
  }

  int stacks;
  int cardsInStack;
  std::vector<Card> freeCards;
  std::vector<int> cardsBelow;  // each free card
};
