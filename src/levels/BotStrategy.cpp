/*
 * Narrows down the cards that the bot may play, by one strategy per call of KeepBest. Scoring
 * strategies leave all cards that share the highest score, so a tie is passed on to the next
 * strategy, and the random one ends with a single card. For the longest row a depth-first search
 * runs over a graph of the open cards, which is built once and then searched from each candidate.
 */
#include "levels/BotStrategy.h"

#include <algorithm>
#include <cmath>
#include <functional>

#include "engine/Random.h"
#include "game/BoardCard.h"
#include "game/BoardCardItemNormal.h"
#include "game/BoardCardItemWild.h"

namespace {

using Cards = std::vector<Ref<BoardCard>>;

// The scores are complete before a card is erased, and index counts along with the cards as
// erase_if asks for them from front to back. The exact != works because highest is one of these
// same values. An empty list has no maximum, so there must be a card.
template <class Worth>
void KeepHighest(Cards& cards, Worth worth) {
  std::vector<float> worths;
  for (const Ref<BoardCard>& card : cards) worths.push_back(worth(*card));
  const float highest = std::ranges::max(worths);
  size_t index = 0;
  std::erase_if(cards, [&](const Ref<BoardCard>&) { return worths[index++] != highest; });
}

template <class Kind>
bool Is(const Ref<BoardCard>& card) {
  return dynamic_cast<Kind*>(card->cardItem.Get()) != nullptr;
}

// Looks for the longest row that begins with each of the open cards. The ways grow
// with the factorial of the cards, so each card gets only so many steps.
class RowSearch {
 public:
  RowSearch(const Cards& openCards, float depthWorth) : depthWorth(depthWorth) {
    for (const Ref<BoardCard>& card : openCards) {
      steps.push_back({.worth = card->cardItem->botConfig.streakValue,
          .depth = card->GetStackDepth(false),
          .isWild = Is<BoardCardItemWild>(card),
          .isNormal = Is<BoardCardItemNormal>(card)});
      for (size_t i = 0; i < openCards.size(); ++i) {
        if (openCards[i] == card || !card->cardItem->CheckMatch(*card, *openCards[i])) continue;
        // The indexes kept here are those of the cards that may follow: the card takes the part of
        // the pile, and openCards[i] is laid on it.
        steps.back().next.push_back(i);
      }
    }
  }

  float BestFrom(size_t first, float pileDepth) {
    // The steps start afresh for each first card, so one tangled search can't use up the next
    // one's. Rounding makes near equals tie: 4.3 and 4.4 both become 4.
    stepsLeft = 2000;
    return std::nearbyint(Follow(first, 0, pileDepth));
  }

 private:
  struct Step {
    float worth = 0, depth = 0;
    bool isWild = false, isNormal = false, isTaken = false;
    std::vector<size_t> next = {};
  };

  // Worth adds up along the row, while depth is only the deepest stack so far, the pile's
  // included. Three cards worth 1 each with a deepest stack of 4 and a depthWorth of 0.5 give 3 +
  // 4 * 0.5 = 5.
  float Follow(size_t index, float length, float depth) {
    Step& step = steps[index];
    length += step.worth;
    depth = std::max(depth, step.depth);
    float best = length + depth * depthWorth;
    if (--stepsLeft < 0) return best;

    step.isTaken = true;
    const auto isNormal = [this](size_t i) { return !steps[i].isTaken && steps[i].isNormal; };
    const bool savesWild = step.isWild && std::ranges::any_of(step.next, isNormal);
    for (const size_t next : step.next) {
      if (steps[next].isTaken || (savesWild && steps[next].isWild)) continue;
      best = std::max(best, Follow(next, length, depth));
    }
    // Freed again, as another branch may reach this card by a different way.
    step.isTaken = false;
    return best;
  }

  const float depthWorth;
  std::vector<Step> steps;
  int stepsLeft = 0;
};

// All open cards that fit, whatever was handed over; no wild one on a wild one as long as a normal
// one fits.
void KeepHighestStreak(Cards& matches, const BotSituation& situation) {
  const Cards& open = situation.openCards;
  BoardCard& pileCard = situation.pileCard;
  Cards first = open;
  std::erase_if(first, [&pileCard](const Ref<BoardCard>& card) {
    return !pileCard.cardItem->CheckMatch(pileCard, *card);
  });
  if (Is<BoardCardItemWild>(pileCard) && std::ranges::any_of(first, Is<BoardCardItemNormal>)) {
    std::erase_if(first, Is<BoardCardItemWild>);
  }
  if (!first.empty()) matches = first;  // it may be empty when every card counts as fitting

  RowSearch rows(open, situation.depthToStreakPriority);
  KeepHighest(matches, [&](const BoardCard& card) {
    // The place in open is also the index in the search's steps, so each match must be one of the
    // open cards.
    const auto place = std::ranges::find(open, &card, &Ref<BoardCard>::Get);
    return rows.BestFrom(place - open.begin(), pileCard.GetStackDepth(false));
  });
}

float Reveals(BoardCard& card) { return static_cast<float>(card.GetCardsToRevealCount(true)); }

}  // namespace

void KeepBest(BotStrategyName strategy, Cards& matches, const BotSituation& situation) {
  const float ration = situation.revealsToStackRation;
  const auto depth = [](const BoardCard& card) { return card.GetStackDepth(false); };
  switch (strategy) {
    case BotStrategyName::RandomStrategy:
      matches = {matches[situation.chance.Below(static_cast<int>(matches.size()))]};
      return;
    case BotStrategyName::MostReveals: return KeepHighest(matches, Reveals);
    case BotStrategyName::DeepestStack: return KeepHighest(matches, depth);
    case BotStrategyName::StackDepthToReveals:
      return KeepHighest(
          matches, [&](BoardCard& card) { return depth(card) + ration * Reveals(card); });
    case BotStrategyName::MostRevealsWithDepthChecking: {
      float most = 0;
      for (const Ref<BoardCard>& card : matches) most = std::max(most, Reveals(*card));
      // With 3 as the most reveals and a ration of 2, stacks count as deep from 6 on. All of those
      // stay, without being compared with each other.
      const auto isDeep = [&](const Ref<BoardCard>& card) { return depth(*card) >= ration * most; };
      if (std::ranges::none_of(matches, isDeep)) return KeepHighest(matches, Reveals);
      std::erase_if(matches, std::not_fn(isDeep));
      return;
    }
    case BotStrategyName::HighestStreak: return KeepHighestStreak(matches, situation);
  }
}
