#pragma once

#include <string>
#include <vector>

#include "engine/Math.h"

class CardElement;
class LevelSetup;

// Of a blanket at scale 1.
constexpr Vec2 blanketSize{3, 2.8f};

bool Covers(const CardElement& card, Vec2 place);

// Finds out what lies on what when a level begins, as the game itself will, and notes it in the
// elements: their direct neighbours above and below, the cards that a piece holds, and the blanket
// that a card lies on. Cards that come later have no neighbours yet.
void FindStacking(LevelSetup& level);

// What is wrong with how the cards lie: outside the table, or touching so narrowly that players
// can't tell whether one covers the other.
std::vector<std::string> FindMisplacedCards(const LevelSetup& level);

// Cards that nobody can ever take, whatever their faces are: a rope ties one to another below it,
// a clam wants more cards than there are without it.
std::vector<std::string> FindStuckCards(const LevelSetup& level);
