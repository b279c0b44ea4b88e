#pragma once

#include <vector>

#include "engine/Ref.h"
#include "levels/deal/Card.h"

class BoardCard;
struct BotInfo;
class MinigameManager;
class SolitaireBot;
class TalonLoseManiputalionConfig;

// Lets the bot play on from the table as it lies, and changes faces in the talon until the level
// ends as it is meant to, or can't be helped. The table itself looks the same afterwards.
class TalonManipulation {
 public:
  TalonManipulation(
      SolitaireBot& bot, MinigameManager& manager, const TalonLoseManiputalionConfig& situations);

  // Before a draw. How many of a level's draws may change something, the model says.
  void HandleDraw(bool shouldWin);

 private:
  using Cards = std::vector<Ref<BoardCard>>;

  // How a game ended that was only thought through.
  struct Simulation {
    Cards boardCards, talonCards;  // the talon's next card first
    std::vector<bool> hasMatch;    // for each of the talon: a card of the board went on it
    int taken = 0;
    bool IsLost() const { return taken < static_cast<int>(boardCards.size()); }
  };

  bool ChangeOneCard(bool shouldWin, int run);  // false: nothing is to be changed any more
  Simulation Simulate();
  bool IsChangeWanted(const Simulation& end, bool shouldWin, int run) const;
  BotInfo Describe(const Simulation& end) const;
  struct NewFace {
    Ref<BoardCard> card;
    Card face;
  };
  NewFace FindFace(const Simulation& end, bool win) const;

  SolitaireBot& bot;
  MinigameManager& minigameManager;
  const TalonLoseManiputalionConfig& situations;
  const int maxPositiveManipulations, maxNegativeManipulations;
  int manipulationCount = 0;  // draws of this level that were looked at
};
