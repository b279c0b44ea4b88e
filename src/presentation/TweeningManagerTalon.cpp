// The flights of the talon's cards.

#include <algorithm>

#include "engine/App.h"
#include "engine/Sprite.h"
#include "engine/WorldText.h"
#include "framework/PositionVariables.h"
#include "game/BoardCard.h"
#include "game/MinigameManager.h"
#include "game/MinigameTweeningController.h"
#include "game/Talon.h"
#include "levels/TaloonSetup.h"
#include "mechanics/StreakManager.h"
#include "presentation/TweenIntervalsConfig.h"
#include "presentation/TweeningManager.h"
#include "sound/AudioManager.h"

namespace {

// Seconds between two shifts of the talon: three quick draws should be seen as three.
constexpr double shiftInterval = 0.12;
constexpr double expandDelay = 0.3;

// A drawn card flies above the board. The camera stands at -10, and what comes so near isn't seen:
// the card would flicker when it sets off.
constexpr float flightDepth = -9;

}  // namespace

// Whatever the former level left is cleared before the timers start, or their first tick would
// work on its cards. Each tick handles at most one entry of its queue: a shift in MoveTalon(), a
// reward card in MoveNextCard().
void TweeningManager::StartMoveRoutines() {
  StopMoveRoutines();
  StopRoutines();  // of a level that was left
  talonMoveAtIndex.clear();
  rewardFlyingCards.clear();
  isMoving = mustSettle = false;
  shiftTimer = Every(shiftInterval, Do(&TweeningManager::MoveTalon));
  rewardTimer = Every(shiftInterval, Do(&TweeningManager::MoveNextCard));
}

void TweeningManager::StopMoveRoutines() {
  shiftTimer.Cancel();
  rewardTimer.Cancel();
}

// Index 0 lies on the talon's position itself, and each higher index one offset further away.
Vec3 TweeningManager::TalonPlace(int index) const {
  return taloonPosition->value - taloonSetup->offset * static_cast<float>(index);
}

// ---- The start

void TweeningManager::MoveTaloonAtStart(const std::vector<Ref<BoardCard>>& taloon) {
  wasBoardSetUpEventRaised = isTaloonSetUp = isBoardSetUp = false;
  MoveTaloonAtStartCO(taloon);
}

Routine TweeningManager::MoveTaloonAtStartCO(std::vector<Ref<BoardCard>> taloon) {
  const int count = static_cast<int>(taloon.size());
  for (int i = 0; i < count; ++i) {
    // The last card of the list gets index 0: of five cards, the first flies to index 4 and the
    // last to index 0.
    taloonSpawnConfigWrapper.set->Run(taloon[i]->Owner(), TalonPlace(count - 1 - i), Vec3(0));
    co_await Seconds(intervals->taloonStartInterval);
  }
  // The loop has waited only between the starts; the last card still needs its whole flight.
  co_await Seconds(taloonSpawnConfigWrapper.set->moveConfig->time);
  isTaloonSetUp = true;
  TellBoardIsSet();
}

// ---- Shifts

void TweeningManager::MoveTaloonForward(
    const std::vector<Ref<BoardCard>>& taloon, int count, int index) {
  // MoveTalon() subtracts the way, so a negative count moves the cards towards index 0. A negative
  // index counts as 0.
  AddShift(taloon, {std::max(index, 0), -count});
}

void TweeningManager::MoveTaloonBackwords(
    const std::vector<Ref<BoardCard>>& taloon, int count, int index) {
  // A positive count moves the cards to higher indices, which leaves room in front of them.
  AddShift(taloon, {index, count});
}

void TweeningManager::AddShift(const std::vector<Ref<BoardCard>>& taloon, Shift shift) {
  if (App::Current().instant) return;  // nobody sees where the cards lie
  // The newest list replaces the former one, for the shifts that still wait as well.
  taloonCards = taloon;
  talonMoveAtIndex.push_back(shift);
}

void TweeningManager::MoveTalon() {
  // Shifts wait while a reward card flies, since its target was fixed when it set off.
  if (!rewardFlights.IsFree()) return;
  if (talonMoveAtIndex.empty()) {  // and the last shift has ended
    // The order matters: `mustSettle` is cleared only once the talon is still, so a request that
    // comes too early stays for a later tick, and each one settles the talon once.
    if (IsTalonStill() && std::exchange(mustSettle, false)) SettleTalonCO();
    return;
  }
  const Shift shift = talonMoveAtIndex.front();
  talonMoveAtIndex.pop_front();
  const Vec3 way = taloonSetup->offset * static_cast<float>(shift.count);
  // The index leaves out that many cards at the end of the list: with ten cards and index 2, cards
  // 0 to 7 move. The size is made signed first, so an index beyond it moves none.
  for (int i = 0; i < static_cast<int>(taloonCards.size()) - shift.index; ++i) {
    if (!taloonCards[i] || taloonCards[i]->currentState == CardState::None) continue;
    SceneObject& card = taloonCards[i]->Owner();
    // The target is reckoned from where the card is now, not from TalonPlace(). SettleTalonCO()
    // puts the cards on their exact places later.
    taloonSet->Run(card, card.WorldPosition() - way);
  }
}

// ---- To the pile and back

void TweeningManager::MoveFromTaloonToPile(BoardCard& card, Action callback) {
  // This must come before the position is read: a card whose reward flight still waits is first
  // put where that flight would have begun.
  SkipRewardFlight(card);
  Vec3 start = card.Owner().WorldPosition();
  start.z = flightDepth;
  card.Owner().SetWorldPosition(start);
  taloonToPileSet->Run(card.Owner(), pilePosition->value,
      TheLevel().minigameTweeningController().GetPileRotation(card), std::move(callback));
  Manager::Get<AudioManager>()->PlaySound("game_talon_remove");
}

void TweeningManager::MoveFromPileToTaloon(BoardCard& card, Action callback) {
  pileToTaloonSet->Run(card.Owner(), taloonPosition->value, Vec3(0), std::move(callback));
  Manager::Get<AudioManager>()->PlaySound("game_talon_add");
}

// This flight doesn't pass through the queue, so FlyRewardCO() won't end the reward for it;
// ExpandTheTalonCO() is started here instead.
void TweeningManager::MoveRewardCardBack(BoardCard& card, Action callback) {
  SkipRewardFlight(card);
  rewardToTaloonSet->Run(card.Owner(), rewardPosition->value, {}, std::move(callback));
  ExpandTheTalonCO();
}

// ---- Reward cards

// It comes out of the picture that has promised it, which is smaller.
static void GrowUp(SceneObject& card) {
  constexpr float smallest = 0.25f, seconds = 0.25f;
  // The full size must be read before the card shrinks, as it is what the card grows back to.
  const Vec3 size = card.scale;
  card.scale *= Vec3(smallest, smallest, 1);
  ScaleTo(card, size, {.seconds = seconds, .ease = TweenEaseType::easeOutQuad});
}

void TweeningManager::MoveRewardCardTooPile(BoardCard& card, Vec3 pos, Action callback) {
  card.Owner().SetWorldPosition(pos);
  GrowUp(card.Owner());
  rewardToTaloonSet->Run(card.Owner(), pilePosition->value,
      TheLevel().minigameTweeningController().GetPileRotation(card), std::move(callback));
}

void TweeningManager::MoveCardToTalon(BoardCard& card, int index, Vec3 startPosition,
    float interval, Action callback, Ref<TweeningConfigsSet> set) {
  // Without flights there is nothing to wait for: the callback and the end of the reward follow at
  // once, and the queue stays untouched.
  if (App::Current().instant) {
    callback();
    return EndReward();
  }
  // The card sets off at a later tick of MoveNextCard(), in the order of the queue. A caller that
  // names no set gets the usual one for rewards.
  rewardFlyingCards.push_back({.set = set ? set : rewardToTaloonSet,
      .boardCard = card,
      .taloonIndex = index,
      .spawnPos = startPosition,
      .interval = interval,
      .callback = std::move(callback)});
}

void TweeningManager::MoveNextCard() {
  if (!rewardFlyingCards.empty() && !isMoving) FlyRewardCO();
}

Routine TweeningManager::FlyRewardCO() {
  // Held until `interval` has passed, which spaces the starts, not the landings: several cards can
  // be in the air together.
  isMoving = true;
  // Moved out first, because pop_front() destroys the entry.
  const TalonCardToTween flight = std::move(rewardFlyingCards.front());
  rewardFlyingCards.pop_front();
  // The card may be gone by now. The rest runs all the same, or the reward would not end and the
  // queue would stand still.
  if (flight.boardCard) {
    SceneObject& card = flight.boardCard->Owner();
    card.SetWorldPosition(flight.spawnPos);
    GrowUp(card);
    // What Take() returns lives in the callback, so `rewardFlights` stays occupied as long as the
    // callback exists. That holds back shifts and settling during the flight.
    flight.set->Run(card, TalonPlace(flight.taloonIndex), {},
        Action(card, [callback = flight.callback, flying = rewardFlights.Take()] {
          callback();
          Manager::Get<AudioManager>()->PlaySound("game_talon_add");
        }));
  }
  ExpandTheTalonCO();
  co_await Seconds(flight.interval);
  isMoving = false;
}

// A won card is wanted elsewhere before it has set off for the talon.
void TweeningManager::SkipRewardFlight(BoardCard& card) {
  // A card that isn't waiting in the queue is left as it is. For one that is, the flight's
  // callback goes with the entry and isn't called.
  const auto flight = std::ranges::find(rewardFlyingCards, Ref(card), &TalonCardToTween::boardCard);
  if (flight == rewardFlyingCards.end()) return;
  card.Owner().SetWorldPosition(flight->spawnPos);
  rewardFlyingCards.erase(flight);
  // FlyRewardCO() won't see this flight any more, so the reward is ended from here.
  ExpandTheTalonCO();
}

// The game goes on while the cards still fly.
Routine TweeningManager::ExpandTheTalonCO() {
  co_await Seconds(expandDelay);
  EndReward();
  // Only a request: MoveTalon() acts on it at a tick when no shift waits and the talon is still.
  mustSettle = true;
}

// The player may have drawn since they set off, or the window has changed.
Routine TweeningManager::SettleTalonCO() {
  while (!IsTalonStill()) co_await NextFrame();

  const Ref<Talon> talon = TheLevel().talon();
  if (!talon || TheLevel().gameFinished()) co_return;  // its cards are paid, or blown away
  // The places below are computed from the talon as it is now; a shift still waiting would push
  // the cards off them.
  talonMoveAtIndex.clear();
  const int count = static_cast<int>(talon->talonCards.size());
  for (int i = 0; i < count; ++i) {
    SceneObject& card = talon->talonCards[i]->Owner();
    // A running tween would carry the card away from the place it gets next.
    DropTweens(card);
    card.SetWorldPosition(TalonPlace(count - 1 - i));
  }
}

bool TweeningManager::IsTalonStill() const {
  // Waiting shifts aren't looked at here; MoveTalon() asks only when it has none left.
  return rewardFlyingCards.empty() && rewardFlights.IsFree() &&
         !TheLevel().CheckIfInputIsBlocked(BlockInputType::Talon);
}

void TweeningManager::EndReward() {
  Manager::Get<StreakManager>()->isRewardRunning = false;
  TheLevel().GoOn();
}

// ---- Coins

Routine TweeningManager::MoveTalonCardOnEndCO(
    std::vector<Ref<BoardCard>> cards, std::vector<int> cardScores) {
  // What the last card has won is still on its way to them.
  while (!rewardFlyingCards.empty() || !rewardFlights.IsFree() || !talonMoveAtIndex.empty()) {
    co_await NextFrame();
  }
  float interval = intervals->talonEndMaxInterval;
  for (size_t i = 0; i < cards.size(); ++i) {
    // Cards go from the last to the first while scores go forwards: `cardScores[0]` belongs to the
    // last card. An empty reference still takes its sound and its pause, and there must be a score
    // for each card present.
    if (const Ref<BoardCard> card = cards[cards.size() - 1 - i]) {
      card->frontRenderer->Owner().SetActive(false);
      LiftCoins(card->Owner(), *card, cardScores.at(i));
    }
    // The sounds climb from 1 to 5, and every card after the fifth repeats the fifth.
    const size_t sound = std::min<size_t>(i + 1, 5);
    Manager::Get<AudioManager>()->PlaySound("game_talon_win" + std::to_string(sound));
    co_await Seconds(interval);
    // The pauses shrink by a fixed step down to the minimum: from 0.3 with step 0.1 and minimum
    // 0.15 they are 0.3, 0.2, 0.15, 0.15.
    interval =
        std::max(intervals->talonEndMinInterval, interval - intervals->talonEndDeltaInterval);
  }
  co_await Seconds(interval);
}

void TweeningManager::PlayCurrencyAnimationOnCollect(BoardCard& card, int score) {
  if (score == 0 || App::Current().instant) return;
  // Here the object that LeaveCurrencyAnimation() returns rises, not the card's owner as at the
  // end of the game.
  LiftCoins(card.LeaveCurrencyAnimation(), card, score);
}

void TweeningManager::LiftCoins(SceneObject& object, BoardCard& card, int score) {
  card.PlayCurrencyAnimation(score, 0, 0);
  const Ref<WorldText> text = card.coinsText;
  // Only the text's alpha changes, from 1 to 0, and its colour stays.
  ChangeValue(object, 1, 0, Callback<float>(*text, [text](float alpha) { text->color.a = alpha; }),
      {.seconds = taloonEndSet->fadeConfig->time});
  taloonEndSet->Run(object, object.WorldPosition() + Vec3(0, 1, 0));
}
