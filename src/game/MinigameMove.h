#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/Math.h"
#include "engine/Ref.h"

class BoardCard;
class MinigameManager;

// A record of one move of the player, which knows how to revert it. What else the move has caused is
// recorded with it and reverted first, in the order in which it happened.
//
// A card that has gone back to its pool meanwhile is missing here, and nothing is done with it.
class MinigameMove {
 public:
  explicit MinigameMove(Ref<BoardCard> card);
  virtual ~MinigameMove() = default;

  virtual void Run();  // reverts it
  virtual bool CanRun() const { return true; }

  Ref<BoardCard> card;
  int streakValue = 0;         // of the streak when the move was made
  bool countedForStreak = false;
  bool hasReward = false;      // it completed a streak
  std::vector<std::unique_ptr<MinigameMove>> additionaleMoves;

 protected:
  static MinigameManager& Game();
};

struct CardPlace {
  Vec3 position{0}, rotation{0};  // in the world; degrees
};

// A board card went to the pile.
class BoardToPileMove : public MinigameMove {
 public:
  BoardToPileMove(Ref<BoardCard> card, Vec3 position, Vec3 rotation, bool isWeeded)
      : MinigameMove(card), place{position, rotation}, isWeeded(isWeeded) {}
  void Run() override;

  CardPlace place;
  bool isWeeded;
};

// The talon's top card was drawn.
class TaloonToPileMove : public MinigameMove {
 public:
  TaloonToPileMove(Ref<BoardCard> card, Vec3 position, Vec3 rotation)
      : MinigameMove(card), place{position, rotation} {}
  void Run() override;
  bool CanRun() const override;

  CardPlace place;
};

// A reward put a card into the talon.
class RewardToPileMove : public MinigameMove {
 public:
  RewardToPileMove(Ref<BoardCard> card, Vec3 position, Vec3 rotation)
      : MinigameMove(card), place{position, rotation} {}
  void Run() override;

  CardPlace place;
};

// A streak paid coins.
class CurrencyAddedMove : public MinigameMove {
 public:
  CurrencyAddedMove(Ref<BoardCard> card, int amount) : MinigameMove(card), amount(amount) {}
  void Run() override;

  int amount;
};

// The pile's top card cut a vine.
class CutVineByCardMove : public MinigameMove {
 public:
  CutVineByCardMove(Ref<BoardCard> card, Ref<BoardCard> cuttingCard)
      : MinigameMove(card), cuttingCard(cuttingCard) {}
  void Run() override;

  Ref<BoardCard> cuttingCard;
};
