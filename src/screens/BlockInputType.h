#pragma once

#include "engine/Describe.h"
#include "engine/Hold.h"

// What the player can do on the board; several at once may be locked.
enum class BlockInputType { None = 0, Talon = 1, Board = 2, Booster = 4, Undo = 8, All = 15 };
void Read(Reader&, BlockInputType&);  // "Board", or several: ["Board", "Undo"]
void Write(Writer&, BlockInputType);

// The locks of a level's inputs, one an App. Popups take them, too, so they lie below the card
// game.
class InputLocks {
 public:
  [[nodiscard]] Hold Take(BlockInputType inputs);  // until the last copy of the Hold goes
  BlockInputType Taken() const;

 private:
  HoldCounter locks[4];  // one for each bit of BlockInputType
};
