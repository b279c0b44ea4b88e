#pragma once

#include <string_view>
#include <vector>

class LevelSetup;

// What a level can hold besides normal cards.
struct SpecialPiece {
  std::string_view name;  // of its kind, or of what makes its card special
  std::string_view sign;  // in the names of levels that have it; the wind has none
  bool isAlive = false;   // the game plays it; the others only lie in their places so far
};

std::vector<SpecialPiece> FindSpecialPieces(const LevelSetup& level);  // each once
