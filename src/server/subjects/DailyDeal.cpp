#include <algorithm>
#include <vector>

#include "server/Chance.h"
#include "server/GameContent.h"
#include "server/Subject.h"
#include "server/subjects/Balances.h"

// Once a day the player turns one of three cards. Which one doesn't matter: what it holds is drawn
// and booked before the game knows of it.

namespace {

using Card = records::DailyDealSettings::Card;

constexpr int shown = 4;  // the game leaves one of them out

std::vector<Card> Draw(const Turn& turn) {
  const auto& all = turn.content.settings.dailydeal().cards();
  std::vector<Card> left(all.begin(), all.end());
  std::vector<Card> drawn;
  while (!left.empty() && drawn.size() < shown) {
    const int next = PickOne(left);
    drawn.push_back(left[next]);
    left.erase(left.begin() + next);
  }
  return drawn;
}

messages::DailyDealResponse Describe(const Card& card) {
  messages::DailyDealResponse reply;
  reply.set_type1(card.rewards(0).id());
  reply.set_amount1(card.rewards(0).amount());
  reply.set_type2(card.rewards(1).id());
  reply.set_amount2(card.rewards(1).amount());
  reply.set_rarity(card.rarity());
  return reply;
}

messages::DailyDealNewResponse Deal(Turn& turn, const messages::DailyDealNewRequest&) {
  constexpr double day = 24 * 60 * 60;
  const auto today = static_cast<int32_t>(turn.now / day);
  const std::vector<Card> cards = Draw(turn);
  messages::DailyDealNewResponse reply;
  if (turn.player.lastdailydeal() == today || cards.size() < shown) return reply;

  turn.player.set_lastdailydeal(today);
  const int won = RandomBelow(shown);
  Book(turn, cards[won].rewards());

  reply.set_rewardidx(won + 1);
  for (const Card& card : cards) *reply.add_todisplay() = Describe(card);
  return reply;
}

}  // namespace

const Subject subjects::dailyDeal = {.answers = {To(Deal)}};
