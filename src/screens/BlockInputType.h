#pragma once

#include <memory>
#include <source_location>
#include <string>
#include <vector>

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
  // Until the last copy of the Hold goes.
  [[nodiscard]] Hold Take(
      BlockInputType inputs, std::source_location by = std::source_location::current());
  [[nodiscard]] Hold Take(BlockInputType inputs, std::string by);
  BlockInputType Taken() const;
  // For developers: "Weed.cpp:100, flights/PileToTalon".
  std::string TakenBy(BlockInputType inputs) const;

 private:
  struct Lock {
    BlockInputType inputs;
    std::string by;
  };
  std::vector<std::weak_ptr<const Lock>> locks;  // with some that have been given back
};
