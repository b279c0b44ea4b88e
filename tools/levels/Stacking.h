#pragma once

#include <string>
#include <vector>

#include "engine/Math.h"

class CardElement;
class LevelElement;
class LevelSetup;

// Of a blanket at scale 1.
constexpr Vec2 blanketSize{3, 2.8f};

Vec2 SizeOf(const LevelElement& element);
bool Covers(const CardElement& card, Vec2 place);
bool GoesByItself(const CardElement& card);  // as soon as nothing lies on it: nobody takes it

// Finds out what lies on what when a level begins, as the game itself will, and notes it in the
// elements: their direct neighbours above and below, the cards that a piece holds, and the blanket
// that a card lies on. Cards that come later have no neighbours yet.
void FindStacking(LevelSetup& level);

// Something that lies outside the table, or two that touch so narrowly that players can't tell
// whether one covers the other.
struct Misplaced {
  std::vector<const LevelElement*> elements;
  std::string problem;
};
std::vector<Misplaced> FindMisplacedCards(const LevelSetup& level);

// Cards with which a player gets stuck whatever their faces are: a rope ties one to another below
// it, a clam or a cookie wants more cards than there are without it, or nothing is left but wild
// cards. And others that don't do what they are there for.
std::vector<std::string> FindStuckCards(const LevelSetup& level);
