/*
 * Checks that cards lie where they should when the window has another size or changes it. PlayIn
 * deals a level in one window, plays it in another and notes the places as shares of the window,
 * to be compared with a run that knew only the second size. The other tests change the window
 * while the talon moves up, and look at the talon just before it is dealt.
 */
#include <vector>

#include "engine/Camera.h"
#include "engine/Screen.h"
#include "game/Game.h"
#include "game/LoadLevelState.h"
#include "game/Pile.h"
#include "game/Talon.h"
#include "presentation/TweeningManager.h"

namespace {

// Where the player sees cards of a level that was dealt in one window and is played in another: on
// the board, on the pile and on the talon, 0 to 1 of the window.
std::vector<Vec2> PlayIn(Vec2 windowAtStart, Vec2 window) {
  Game game({.board = "8C under 7D, 9S", .talon = "KD 2C 6H"});
  App::State<Screen>().size = windowAtStart;
  // Dealt again, as the constructor set up its level before the window got this size.
  game.Start().Wait(1);
  App::State<Screen>().size = window;
  game.Wait(0.1);

  std::vector<Vec2> places;
  const auto note = [&](BoardCard& card) {
    const Camera& camera = Camera::Main();
    places.push_back(camera.WorldToScreen(card.Owner().WorldPosition()) / camera.PixelSize());
  };
  const auto noteAll = [&] {
    note(game.Card("9S"));
    note(*game.manager().pile()->PeekAtTopPileCard());
    note(*game.manager().talon()->PeekAtTopCard());
  };
  noteAll();
  game.Tap("7D").Wait(1);
  noteAll();
  game.Undo().Wait(1);
  note(game.Card("7D"));
  return places;
}

}  // namespace

TEST_CASE("a level in a changed window looks as if it had been dealt in it") {
  constexpr Vec2 wide(1600, 720), half(960, 1030);
  for (const auto& [before, after] : {std::pair(wide, half), std::pair(half, wide)}) {
    const std::vector<Vec2> expected = PlayIn(after, after), places = PlayIn(before, after);
    for (size_t i = 0; i < places.size(); ++i) {
      CAPTURE(after.x);
      CAPTURE(i);
      // Places are shares of the window, so 0.01 allows about 16 pixels across a width of 1600.
      CHECK(glm::distance(places[i], expected[i]) < 0.01f);
    }
  }
}

TEST_CASE("a talon whose cards move up while the window changes stays on the table") {
  // Three moments of the same move, so that the new size meets the cards at different points of
  // it.
  for (const double seconds : {0.04, 0.08, 0.12}) {
    CAPTURE(seconds);
    Game game({.board = "8C under 7D, 9S", .talon = "KD 4H 2C 6H"});
    App::State<Screen>().size = {800, 960};
    game.Start().Wait(1);
    const Talon& talon = *game.manager().talon();
    Manager::Get<TweeningManager>()->MoveTaloonForward(talon.talonCards, 1, 0);
    game.Wait(seconds);
    App::State<Screen>().size = {1024, 768};
    game.Wait(1);
    for (const Ref<BoardCard>& card : talon.talonCards) {
      CHECK(card->Owner().WorldPosition().y == doctest::Approx(talon.Owner().WorldPosition().y));
    }
  }
}

TEST_CASE("the talon's cards wait out of view until they are dealt, also on the widest phones") {
  Game game({.board = "8C under 7D, 9S", .talon = "KD 4H 2C 6H"});
  App::State<Screen>().size = {2520, 1080};
  LoadLevelState::Play(game.manager().levelName, 21);
  game.WaitUntil([&game] { return game.manager().state() == GameState::Dealing; });
  const SceneObject& top = game.manager().talon()->PeekAtTopCard()->Owner();
  // The wait ends as the deal begins, so the top card is still at its waiting place, left of the
  // window.
  CHECK(Camera::Main().WorldToScreen(top.WorldPosition()).x < 0);
}
