#pragma once

#include <functional>
#include <string>

#include "game/BoardCard.h"
#include "game/Garden.h"
#include "game/MinigameManager.h"
#include "screens/StateMachineManager.h"

// A level as a test writes it. Faces are "7D" or "10S".
struct LevelText {
  // "8C under 7D, 9S": stacks side by side. In "8C under 7D and 9S" both lie on the Eight, at the
  // same height, and touch each other. A card's id is its place, from 0.
  std::string board;
  // Also "~8C": under a vine, "?8C" and "^8C": it changes to any other, or up, "%8C": with a weed,
  // "wild", "coins" and "+3": extra cards.
  std::string talon;  // as it lies, the top card last: that one opens the pile
  int progress = 20;  // levels that the player has won before
  int undos = 1;      // that he owns
  // "rope 8C 9S", "blanket 7D": it lies right below that card, "cookie 8C 5 5 J" and "butterfly 8C
  // H S": on that card until these came, "clam 8C 3 2D 4D": until three in a row, then the last two
  // come, "weed 8C 2D 4D": these grow.
  std::vector<std::string> pieces = {};
};
std::string LevelFile(const LevelText& level);  // for content/levels; "…_noCheater" keeps its faces

// The real game without a window, in which a test plays a level like a player: with a finger.
//
//   Game game({.board = "8C under 7D, 9S", .talon = "KD 2C 6H"});
//   game.Tap("7D").Undo();
//   CHECK(game.IsFaceDown("8C"));
class Game : public Garden {
 public:
  explicit Game(const LevelText& level);

  Game& Start();                           // the same level again, wherever the player is
  Game& Tap(const std::string& face);      // a card on the board
  Game& Draw();                            // taps the talon
  Game& Undo();                            // by its button, as soon as that works
  Game& Press(const std::string& button);  // the widget of that name
  Game& Wait(double seconds);
  Game& WaitUntil(const std::function<bool()>& condition);  // throws when it takes a minute
  template <class Screen>
  Game& WaitFor() {  // until that screen is open
    return WaitUntil([] { return TheScreens().IsCurrentStateA<Screen>(); });
  }

  bool IsFaceDown(const std::string& face);
  bool IsOpen(const std::string& face);  // nothing covers or holds it
  bool CanUndo();
  std::string Pile();   // the top card last
  std::string Talon();  // the top card last
  std::string Moves();  // "3,1,U,": ids of the cards, in the order in which they were played
  int CardCoins();      // that the taken cards have paid

  BoardCard& Card(const std::string& face);  // on the board
  MinigameManager& manager();
};
