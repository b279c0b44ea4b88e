// Cards that are shuffled by an unseen hand.

#include "engine/Random.h"
#include "game/BoardCard.h"
#include "presentation/TweeningManager.h"

namespace {

// It lays no card down quite straight.
void LayOnStack(TweeningConfigsSet& set, BoardCard& card, const CardStack& stack, size_t place,
    float askew = 0.4f) {
  // Every call draws a new turn, within `askew` to either side, and adds it to the stack's own
  // rotation.
  const Vec3 turn(0, App::State<Random>().Between(-askew, askew), 0);
  set.Run(card.Owner(), stack.position + stack.offset * static_cast<float>(place),
      stack.rotation + turn);
}

}  // namespace

void TweeningManager::MoveUnshuffledCardsToCenter(
    const std::vector<Ref<BoardCard>>& cards, const CardStack& stack, Action callback) {
  // Each reference must hold a card here; the routines below test for empty ones.
  for (size_t i = 0; i < cards.size(); ++i) LayOnStack(*unshuffledToStack, *cards[i], stack, i);
  // The flights have only been started by now: nothing here waits for them to end.
  callback();
}

Routine TweeningManager::MoveUnshuffledCardsToSides(
    std::vector<Ref<BoardCard>> cards, CardStack left, CardStack right, Action callback) {
  co_await Seconds(1);
  // An odd card goes to the right: five cards make a left half of two and a right half of three.
  const size_t half = cards.size() / 2;
  for (size_t i = 0; i < half; ++i) {
    if (cards[i]) LayOnStack(*unsshuffledToSides, *cards[i], left, i, 2);
  }
  co_await Seconds(0.2);
  // Places count from 0 again in the right stack, hence `i - half`.
  for (size_t i = half; i < cards.size(); ++i) {
    if (cards[i]) LayOnStack(*unsshuffledToSides, *cards[i], right, i - half);
  }
  // Counted from the start of the last flight, so the callback comes when that one has had its
  // time.
  co_await Seconds(unsshuffledToSides->moveConfig->time);
  callback();
}

Routine TweeningManager::MoveShuffledCardsToStack(
    std::vector<Ref<BoardCard>> cards, CardStack stack, Action callback) {
  constexpr double interval = 0.02;
  const size_t half = cards.size() / 2;
  for (size_t i = 0; i < 2 * half; ++i) {
    // Six cards are taken in the order 0, 3, 1, 4, 2, 5, and both cards of a pair get the same
    // place, `i / 2`.
    const Ref<BoardCard> card = cards[i / 2 + i % 2 * half];  // one from each half
    if (card) LayOnStack(*shufflingToStack, *card, stack, i / 2);
    co_await Seconds(interval);
  }
  co_await Seconds(shufflingToStack->moveConfig->time);
  callback();
}

void TweeningManager::MoveScissors(SceneObject& scissors) {
  const Vec3 place = scissors.WorldPosition();
  MoveTo(scissors, {-10, place.y, place.z}, {.seconds = 3});
}
