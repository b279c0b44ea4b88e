#pragma once

#include <vector>

#include "mechanics/Reward.h"

class BoardCard;
class BoardCardItem;
class TweeningConfigsSet;
class Vector3Variable;

// Cards for the talon. Where the deal chooses the faces, they slip in below the top card; else they
// lie on top, and some of them fit on cards that lie open on the board.
class CardOnTopReward : public StreakReward {
  COMPONENT(CardOnTopReward, StreakReward)

 public:
  void AddMove(int amount, bool isRevertable) override;
  void ClaimReward(int amount, bool isRevertable) override;
  bool TakesTime() const override { return true; }
  std::vector<Ref<BoardCard>> PreparedCards() const override { return cards; }

  Ref<Vector3Variable> spawnPos;  // where the cards appear
  Ref<BoardCardItem> card;        // their kind
  Ref<TweeningConfigsSet> tweeningSet;
  int matchCount = 0;        // how many of them may fit
  int matchProbability = 0;  // percent, that one of these fits
  bool getMatchingFromModel = false;

 protected:
  std::vector<Ref<BoardCard>> cards;  // prepared, and not yet handed over

 private:
  void Prepare(int amount);
  void ChooseFaces();
  void AddCardsToTalon();

  int index = 0;  // their place in the talon, from the top; where the deal chooses the faces
};

// Those that an extra card brings: its move is told when it turns up.
class CardOnTopExtraReward : public CardOnTopReward {
  COMPONENT(CardOnTopExtraReward, CardOnTopReward)

 public:
  void ClaimReward(int amount, bool isRevertable) override;
};

// One special card somewhere in the talon, whatever the amount.
class CardAtRandomReward : public StreakReward {
  COMPONENT(CardAtRandomReward, StreakReward)

 public:
  void AddMove(int amount, bool isRevertable) override;
  void ClaimReward(int amount, bool isRevertable) override;
  bool TakesTime() const override { return true; }
  std::vector<Ref<BoardCard>> PreparedCards() const override { return {boardCard}; }

  Ref<Vector3Variable> spawnPos;
  Ref<BoardCardItem> card;

 private:
  Ref<BoardCard> boardCard;  // prepared by AddMove
  int index = 0;             // its place in the talon, from the top
};

// A card on the pile.
class CardOnPileReward : public Reward {
  COMPONENT(CardOnPileReward, Reward)

 public:
  bool CanBeClaimed() const override;  // no wild card on another one
  void ClaimReward(int amount, bool isRevertable) override;

  Ref<Vector3Variable> spawnPos;
  Ref<BoardCardItem> card;
};
