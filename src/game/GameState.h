#pragma once

#include "engine/Describe.h"

// Where a level is. Lost is never entered: a lost level is a matter of the screens.
enum class GameState { Init, Dealing, Playing, Won, Lost, Booster };
NAMES(GameState, Init, Dealing, Playing, Won, Lost, Booster)

// Where a card object is. On the board, it is in one of the first two.
enum class CardState {
  OnBoardRevealed,  // face up and uncovered: it can be played
  OnBoardHidden,    // face down, or covered
  Taloon,
  Pile,
  TopTaloon,  // the talon's top card, drawn next
  Reward,     // put on the pile by a reward
  UsedByBooster,
  None  // removed from the game
};
NAMES(
    CardState, OnBoardRevealed, OnBoardHidden, Taloon, Pile, TopTaloon, Reward, UsedByBooster, None)

// How a changing card changes.
enum class NormalCardVariationType { None, Morphing, ChangingCharger, ChangingDischarger };
NAMES(NormalCardVariationType, None, Morphing, ChangingCharger, ChangingDischarger)

// The side from which a card flies in when it is dealt.
enum class CardSpawnPosition {
  Up,
  UpperRight,
  Right,
  BottomRight,
  Down,
  BottomLeft,
  Left,
  UpperLeft,
  Center
};
NAMES(CardSpawnPosition, Up, UpperRight, Right, BottomRight, Down, BottomLeft, Left, UpperLeft,
    Center)
