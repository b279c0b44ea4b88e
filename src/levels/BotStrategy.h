#pragma once

#include <vector>

#include "engine/Describe.h"

class BoardCard;
class Random;

// How the bot chooses among cards that fit. It asks one after the other, until one card is left.
enum class BotStrategyName {
  RandomStrategy,                // any of them
  MostReveals,                   // uncovers most cards
  HighestStreak,                 // allows the longest row of cards
  DeepestStack,                  // lies on the deepest stack
  StackDepthToReveals,           // both at once, weighted
  MostRevealsWithDepthChecking,  // uncovers most, unless a stack is much deeper than that
};
NAMES(BotStrategyName, RandomStrategy, MostReveals, HighestStreak, DeepestStack,
    StackDepthToReveals, MostRevealsWithDepthChecking)

struct BotSituation {
  BoardCard& pileCard;
  const std::vector<Ref<BoardCard>>& openCards;  // of the board
  float revealsToStackRation = 0;   // what an uncovered card is worth, in cards of depth
  float depthToStreakPriority = 0;  // what a card of depth is worth, in cards of a row
  Random& chance;
};

// Leaves of the cards those that are best in the strategy's eyes, in their order. There must be
// one.
void KeepBest(
    BotStrategyName strategy, std::vector<Ref<BoardCard>>& matches, const BotSituation& situation);
