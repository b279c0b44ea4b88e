#pragma once

#include <string>
#include <vector>

class LevelSetup;

// Finds out which cards of a level lie on which, as the game itself will, and notes it in the
// elements: their direct neighbours above and below.
void FindStacking(LevelSetup& level);

// What is wrong with how the cards lie: outside the table, or touching so narrowly that players
// can't tell whether one covers the other.
std::vector<std::string> FindMisplacedCards(const LevelSetup& level);
