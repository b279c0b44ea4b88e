#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/Ref.h"
#include "game/LayeredBoardObject.h"
#include "levels/GradingManager.h"

class BoardCard;

// A record of one move of the player, which knows how to revert it. What else the move has caused
// is recorded with it and reverted first, in the order in which it happened.
//
// A card that has gone back to its pool meanwhile is missing here, and nothing is done with it.
class MinigameMove {
 public:
  explicit MinigameMove(Ref<BoardCard> card);
  virtual ~MinigameMove() = default;

  // Reverts what it has caused, then the move itself. False when it doesn't fit the table any more:
  // then it has left everything as it was.
  bool Revert();
  virtual bool CanRun() const { return true; }        // now
  virtual bool FliesToPile() const { return false; }  // undo is offered when its card has landed

  Ref<BoardCard> card;
  int streakValue = 0;  // of the streak when the move was made
  GradingManager::Score scoreBefore;
  bool countedForStreak = false;
  std::vector<std::unique_ptr<MinigameMove>> additionaleMoves;

 protected:
  virtual bool FitsTheTable() const { return true; }
  virtual void Run() {}
};

// A board card went to the pile.
class BoardToPileMove : public MinigameMove {
 public:
  BoardToPileMove(Ref<BoardCard> card, BoardPlace place, bool isWeeded)
      : MinigameMove(card), place(place), isWeeded(isWeeded) {}
  bool FliesToPile() const override { return true; }

 private:
  bool FitsTheTable() const override;
  void Run() override;

  BoardPlace place;
  bool isWeeded;
};

// The talon's top card was drawn.
class TaloonToPileMove : public MinigameMove {
 public:
  using MinigameMove::MinigameMove;
  bool CanRun() const override;

 private:
  bool FitsTheTable() const override;
  void Run() override;
};

// A reward put a card into the talon.
class RewardToPileMove : public MinigameMove {
 public:
  using MinigameMove::MinigameMove;
  bool CanRun() const override;  // not while the reward still waits for its bar

 private:
  void Run() override;
};

// A streak paid coins.
class CurrencyAddedMove : public MinigameMove {
 public:
  CurrencyAddedMove(Ref<BoardCard> card, int amount) : MinigameMove(card), amount(amount) {}
  bool CanRun() const override;  // as above

 private:
  void Run() override;

  int amount;
};

// The pile's top card cut a vine.
class CutVineByCardMove : public MinigameMove {
 public:
  CutVineByCardMove(Ref<BoardCard> card, Ref<BoardCard> cuttingCard)
      : MinigameMove(card), cuttingCard(cuttingCard) {}

 private:
  void Run() override;

  Ref<BoardCard> cuttingCard;
};
