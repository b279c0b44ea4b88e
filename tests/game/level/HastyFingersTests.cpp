/*
 * Taps, draws and undoes at random and at high speed, and now and then lets the table rest to
 * check that it is in order. Each game is driven by a seeded generator, so a failing seed can be
 * played again with the same choices. The places of the cards are recorded before the first move,
 * because a card that comes back by undo has to lie exactly where it was dealt.
 */
#include <random>
#include <set>

#include "engine/TestFinger.h"
#include "framework/PositionVariables.h"
#include "game/Game.h"
#include "game/Pile.h"
#include "game/Talon.h"
#include "mechanics/StreakManager.h"
#include "presentation/TweeningManager.h"

namespace {

bool AreClose(Vec3 a, Vec3 b) { return glm::distance(a, b) < 2e-3f; }

// All that must hold when nobody has touched the table for a while.
void CheckTable(Game& game, const std::map<int, Vec3>& places) {
  MinigameManager& manager = game.manager();
  const TweeningManager& tweening = *Manager::Get<TweeningManager>();
  CHECK(manager.cardsMovingToPile.IsFree());
  CHECK(manager.inputBlock() == BlockInputType::None);

  // Shared by board, pile and talon, so a card that is in two of them, or twice in one, fails on
  // insertion.
  std::set<BoardCard*> seen;
  for (const Ref<BoardCard>& card : manager.boardCards) {
    CAPTURE(card->ToString());
    CHECK(seen.insert(card.Get()).second);
    const bool isOpen = card->currentState == CardState::OnBoardRevealed;
    CHECK(isOpen == card->aboveCards.empty());
    // The comparison binds tighter than the equality: an open card is turned by more than 90
    // degrees, a covered one by less.
    CHECK(isOpen == std::abs(card->visualization->Angles().y) > 90);
    CHECK(AreClose(card->Owner().WorldPosition(), places.at(card->GetElementId())));
  }
  for (const Ref<BoardCard>& card : manager.pile()->pilledCards) {
    CAPTURE(card->ToString());
    CHECK(seen.insert(card.Get()).second);
    CHECK(card->currentState == CardState::Pile);
    CHECK(AreClose(card->Owner().WorldPosition(), tweening.pilePosition->value));
  }
  CHECK(manager.pile()->pilledCards.back()->IsVisible());

  const auto& talon = manager.talon()->talonCards;
  for (size_t i = 0; i < talon.size(); ++i) {
    CAPTURE(talon[i]->ToString());
    // The talon is drawn from its end, so the last element is the top card, and only that one has
    // a checked place.
    const bool isTop = i + 1 == talon.size();
    CHECK(seen.insert(talon[i].Get()).second);
    CHECK(talon[i]->currentState == (isTop ? CardState::TopTaloon : CardState::Taloon));
    CHECK(std::abs(talon[i]->visualization->Angles().y) < 1);
    if (isTop) CHECK(AreClose(talon[i]->Owner().WorldPosition(), tweening.taloonPosition->value));
  }
}

}  // namespace

TEST_CASE("whatever is tapped however fast, the table is in order afterwards") {
  const PlayersBuild build;
  for (const int seed :
      {1, 2, 28, 70, 187, 308, 337, 398, 1114}) {  // most of them found a fault once
    CAPTURE(seed);
    Game game({.board = "8C under 7D under 6S, 9S under 8H, 10D under JC and QS, 5C under 4D, 3H",
        .talon = "KD 2C 9D 4S JH 7S 10H 5S 3D 8S QD 6H",
        .undos = 99});
    std::map<int, Vec3> places;
    for (const Ref<BoardCard>& card : game.manager().boardCards) {
      places[card->GetElementId()] = card->Owner().WorldPosition();
    }
    std::mt19937 random(seed);
    const auto below = [&random](size_t count) { return random() % count; };
    for (int i = 0; i < 150 && !game.manager().gameFinished(); ++i) {
      const size_t action = below(10);
      const auto& board = game.manager().boardCards;
      // Of ten values, 0 to 5 tap any board card, even a covered one, 6 draws and 7 to 9 undo.
      // When a branch isn't possible, the next one is tried: a 6 with an empty talon becomes an
      // undo.
      if (action < 6 && !board.empty()) {
        TestFinger{game.app}.Tap(board[below(board.size())]->Owner());
      } else if (action < 7 && !game.manager().talon()->talonCards.empty()) {
        game.Draw();
      } else if (game.CanUndo()) {
        game.Press("Undo");
      }
      // Pauses of 0 to 0.24 seconds let the next action fall into movements that are still
      // running.
      game.Wait(static_cast<double>(below(5)) * 0.06);
      // Every 30th step, so at 29, 59 and so on up to 149, the table gets five seconds to settle
      // and is checked.
      if (i % 30 != 29) continue;
      game.Wait(5);
      CheckTable(game, places);
    }
  }
}
