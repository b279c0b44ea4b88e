// What happens on the table, also when a player is faster than the cards.

#include "game/BoardCardItem.h"
#include "game/Game.h"
#include "game/LoseGameState.h"
#include "game/MemoryManager.h"
#include "game/MinigameState.h"
#include "game/Pile.h"
#include "game/Talon.h"
#include "game/WinGameState.h"
#include "hub/MainHubState.h"
#include "mechanics/StreakManager.h"
#include "player/GameplayManager.h"
#include "player/Purse.h"
#include "presentation/TweenIntervalsConfig.h"
#include "presentation/TweeningManager.h"
#include "screens/StateMachineManager.h"
#include "solo/HastyPlayer.h"

namespace {

// Inactive objects are counted too, so a card that is merely switched off doesn't look like one
// that is gone.
size_t CardObjects() {
  constexpr bool inactiveToo = true;
  return FindAllInWorld<BoardCard>(inactiveToo).size();
}

// Turned over wholly, either way.
bool ShowsFace(const BoardCard& card) {
  // The sign is dropped because a card may turn either way round: -180 shows the face just as 180
  // does. A card caught halfway, at 60 say, fails the check, so callers have to wait until it has
  // settled.
  const float turn = std::abs(card.visualization->Angles().y);
  CHECK((turn < 0.1f || std::abs(turn - 180) < 0.1f));
  return turn > 90;
}

}  // namespace

TEST_CASE("cards at the same height leave each other free, and one below both waits for both") {
  // The last card named in the talon is its top one and opens the pile: here 6H lies there at the
  // start, and 2C is left to draw.
  Game game({.board = "8C under 7D and 5S", .talon = "2C 6H", .undos = 2});
  CHECK(game.IsOpen("7D"));
  CHECK(game.IsOpen("5S"));
  game.Tap("7D").Wait(1);
  CHECK(game.IsFaceDown("8C"));
  // Both undos are spent here: the first brings 2C back, the second 7D. With 7D home again, taking
  // 5S uncovers 8C no more than taking 7D did.
  game.Draw().Wait(1).Undo().Wait(1).Undo().Wait(1).Tap("5S").Wait(1);
  CHECK(game.IsFaceDown("8C"));
  CHECK(game.Pile() == "6H 5S");
}

TEST_CASE("a card that doesn't fit stays, and so does what is dealt face down") {
  Game game({.board = "7C under 9S, 2D", .talon = "KD 6H"});
  game.Tap("9S").Wait(1).Tap("2D").Wait(1).Tap("7C").Wait(1);
  CHECK(game.Pile() == "6H");
  CHECK(game.Moves() == "3,");
}

TEST_CASE("a card that is tapped while it turns over still ends face up") {
  Game game({.board = "3C under 7D, 2D", .talon = "KD 6H"});
  // 3C is still turning after a tenth of a second. It doesn't fit on 7D, so the tap must leave the
  // pile alone and must not stop the turn halfway.
  game.Tap("7D").Wait(0.1).Tap("3C").Wait(1);
  CHECK(game.Pile() == "6H 7D");
  CHECK(ShowsFace(game.Card("3C")));
  game.Undo().Wait(0.1).Tap("7D").Wait(1);
  CHECK(ShowsFace(game.Card("3C")));
}

TEST_CASE("who draws although a card fits sees that card shake, and can take it right after") {
  Game game({.board = "7D, 3S", .talon = "KD 8C 6H"});
  game.Draw();
  CHECK(game.Card("7D")._isShakenOnError);
  CHECK_FALSE(game.Card("3S")._isShakenOnError);
  // 7D fits on 8C as well as on 6H, so it isn't the value that refuses this tap, but that it
  // follows the draw at once. Half a second later the same tap is accepted.
  game.Tap("7D");
  CHECK(game.Pile() == "6H 8C");
  game.Wait(0.5).Tap("7D");
  CHECK(game.Pile() == "6H 8C 7D");
}

TEST_CASE("a card slips in under the top of the talon, never on top") {
  // The index says how many cards end up above the king, held between 1 and the number of the
  // others. With 2C 3C 4C left, 2 gives 2C KD 3C 4C, 10 is cut to 3 and puts him at the bottom,
  // and -1 and 0 both become 1, so 4C stays on top.
  const struct {
    int index;
    std::string talon;
  } cases[] = {{-1, "2C 3C KD 4C"}, {0, "2C 3C KD 4C"}, {1, "2C 3C KD 4C"}, {2, "2C KD 3C 4C"},
      {3, "KD 2C 3C 4C"}, {10, "KD 2C 3C 4C"}};
  Game game({.board = "9S, 10S", .talon = "KD 2C 3C 4C 6H"});
  auto& cards = game.manager().talon()->talonCards;
  // A copy, not a reference to the first element: the list changes in the loop, and a reference
  // would then name another card.
  const Ref<BoardCard> king = cards[0];
  for (const auto& [index, talon] : cases) {
    CAPTURE(index);
    // The king leaves from wherever the last case has put him, so each case starts from 2C 3C 4C.
    std::erase(cards, king);
    game.manager().AddToTalonAtRandom(*king, index, false);
    CHECK(game.Talon() == talon);
    CHECK(king->currentState == CardState::Taloon);
    CHECK(cards.back()->currentState == CardState::TopTaloon);
  }
}

TEST_CASE("a card that comes home below one that was laid there meanwhile is covered") {
  Game game({.board = "7D, 2C", .talon = "KD 6H"});
  const Vec3 place = game.Card("7D").Owner().WorldPosition();
  game.Tap("7D").Wait(1);
  // A smaller z is nearer to the player, so 2C now lies just above the empty place. Since it was
  // moved by hand, it is told so before 7D returns.
  game.Card("2C").Owner().SetWorldPosition(place - Vec3(0, 0, 0.1f));
  game.Card("2C").OnCardAppearOnBoard();
  game.Undo().Wait(1);
  CHECK(game.IsFaceDown("7D"));
}

TEST_CASE("a card can't be taken while another one flies home onto it") {
  Game game({.board = "5S under 7D, 2C", .talon = "KD 6H"});
  game.Tap("7D").Wait(1);
  CHECK(game.IsOpen("5S"));
  // 5S was open a moment ago and fits on 6H, so this tap would succeed if 7D covered it only after
  // landing.
  game.Undo().Tap("5S").Wait(1);
  CHECK(game.Pile() == "6H");
  CHECK(game.IsFaceDown("5S"));
}

TEST_CASE("a card that is taken on its way home comes back to its place after all") {
  Game game({.board = "8C under 7D, 9S", .talon = "KD 6H", .undos = 9});
  const Vec3 place = game.Card("7D").Owner().WorldPosition();
  const Vec3 angles = game.Card("7D").Owner().WorldAngles();
  // If a return took the spot where the card just was for its home, the error would grow with each
  // of the four rounds. That is why the place from before the first tap is compared.
  for (int i = 0; i < 4; ++i) game.Tap("7D").Wait(0.1).Undo().Wait(0.1);
  game.Wait(1);
  CHECK(glm::distance(game.Card("7D").Owner().WorldPosition(), place) < 1e-4f);
  CHECK(glm::distance(game.Card("7D").Owner().WorldAngles(), angles) < 1e-2f);
  CHECK(game.IsFaceDown("8C"));
}

TEST_CASE("whatever has interrupted a card, it is as large as the others when it lies") {
  Game game({.board = "7D, 8C, 4H under 9S, 2S", .talon = "KD 6H", .undos = 9});
  const auto check = [] {
    for (const Ref<BoardCard>& card : FindAllInWorld<BoardCard>()) {
      CAPTURE(card->ToString());
      // Two transforms have a say in the size, and only their product is compared: 0.5 in one and
      // 2 in the other would pass.
      const Vec3 size = card->visualization->scale * card->normalVisualizationTransform->scale;
      CHECK(glm::distance(size, Vec3(1)) < 1e-3f);
    }
  };
  game.Tap("7D").Wait(0.1).Tap("8C").Wait(1);  // it lands while the other one still settles
  check();
  game.Tap("9S").Wait(0.1).Undo().Wait(1);  // the one below was just turning over
  check();
  game.Tap("9S").Wait(0.4).Start().Wait(1);  // the same cards, in another game
  check();
  game.Tap("7D").Wait(0.1).Undo().Draw().Wait(1);  // it has hardly come back and shakes
  check();
  game.manager().PlayWhateverFits(game.Card("8C"));  // by a tool, and taken back in the same frame
  game.manager().Undo(0);
  game.Wait(1);
  check();
}

TEST_CASE("moves are taken back as quickly as somebody taps") {
  Game game({.board = "7D, 8C, 2S", .talon = "KD 6H", .undos = 9});
  game.Tap("7D").Wait(0.5).Tap("8C").Wait(0.5).Press("Undo").Wait(0.1).Press("Undo");
  CHECK(game.Pile() == "6H");
  game.Draw().Press("Undo").Wait(1);
  CHECK(game.Pile() == "6H");
  CHECK(game.Talon() == "KD");
}

TEST_CASE("cards that fly home in a hurry turn no other one over on their way") {
  Game game({.board = "7D, 8C, 9H, 10S, 2S", .talon = "KD 6H", .undos = 9});
  Manager::Get<StreakManager>()->areStreaksEnebled = false;
  for (const char* card : {"7D", "8C", "9H", "10S"}) game.Tap(card).Wait(0.5);
  bool wereAllOpen = true;
  // One second in 60 frames, with a press on every fifth: frames 0, 5, 10 and 15 are enough for
  // the four cards, a twelfth of a second apart.
  for (int frames = 0; frames < 60; ++frames) {
    if (frames % 5 == 0 && game.CanUndo()) game.Press("Undo");
    game.Wait(1 / 60.0);
    // The cards lie side by side, so all have to stay open. One bad frame clears the flag for
    // good, while a look at the end would miss a card that was covered for a moment.
    wereAllOpen &= game.manager().revealedBoardCards.size() == game.manager().boardCards.size();
  }
  CHECK(wereAllOpen);
  CHECK(game.Pile() == "6H");
}

TEST_CASE("three quick draws leave the talon where it belongs") {
  Game game({.board = "9S, 10S", .talon = "2C 3C 4C KD 6H"});
  game.Wait(1);
  const Vec3 top = game.manager().talon()->PeekAtTopCard()->Owner().WorldPosition();
  // KD, 4C and 3C go without a wait between them. Neither 9S nor 10S fits on 6H, KD or 4C, so no
  // draw counts as a missed card. In the end 2C has to lie where KD lay.
  for (int i = 0; i < 3; ++i) game.Draw();
  game.Wait(1);
  CHECK(game.Talon() == "2C");
  CHECK(
      glm::distance(game.manager().talon()->PeekAtTopCard()->Owner().WorldPosition(), top) < 1e-3f);
}

TEST_CASE("the board is ready when its last card has landed and settled") {
  Game game({.board = "7D, 8D, 9D", .talon = "KD 6H"});
  TweeningManager& tweening = *Manager::Get<TweeningManager>();
  tweening.intervals->boardStartInterval = 0.1f;
  tweening.GetSpawnConfigWrapper(CardSpawnPosition::Up).set->moveConfig->time = 0.6f;

  game.manager().RestartGameNormal();
  game.manager().SetState(GameState::Dealing);
  game.manager().StartGame();
  const double start = game.app.now;
  game.WaitUntil([&] { return game.manager().state() == GameState::Playing; });
  // Doctest's tolerance grows with the value: 0.05 * (1 + 1.4) = 0.12, so about 1.28 to 1.52
  // passes. The flight of the last card alone takes 0.6 of it.
  CHECK(game.app.now - start == doctest::Approx(1.4).epsilon(0.05));
}

TEST_CASE("ten levels in a row and one that is left in the middle need no new cards") {
  Game game({.board = "8C under 7D", .talon = "KD 2C 6H"});
  const size_t cards = CardObjects();
  Manager::Get<GameplayManager>()->OnPressedGoodRateButton();  // so nobody asks him any more
  for (int i = 0; i < 10; ++i) {
    CAPTURE(i);
    game.Tap("7D").Wait(0.1).Start().Wait(0.5);  // while a card is in the air
    // 7D was in the air when the level was started anew. Nothing of that flight may survive: no
    // extra card on the board, no hold on the pile, no input block.
    CHECK(game.manager().boardCards.size() == 2);
    CHECK(game.manager().cardsMovingToPile.IsFree());
    CHECK(game.manager().inputBlock() == BlockInputType::None);
    CHECK_FALSE(ShowsFace(game.Card("8C")));

    game.Tap("7D").Wait(0.5).Tap("8C");
    game.WaitFor<WinGameState>();
    game.Wait(1).Press("Continue");
    game.WaitFor<MainHubState>();
    game.Start();
  }
  CHECK(CardObjects() == cards);
}

TEST_CASE("a level that is given up while cards fly can be played again") {
  Game game({.board = "8C, 7D, 9S", .talon = "2C 6H"});
  game.Tap("7D").Draw();
  game.manager().GameOver();
  game.Tap("8C");
  CHECK(game.Pile() == "6H 7D 2C");
  game.WaitFor<LoseGameState>();
  game.Wait(1).Press("Again");
  game.WaitFor<MinigameState>();
  game.WaitUntil([&] {
    return game.manager().levelGenerated && game.manager().state() == GameState::Playing;
  });
  CHECK(game.Pile() == "6H");
  game.Tap("7D");
  CHECK(game.Pile() == "6H 7D");
}

TEST_CASE(
    "whoever holds a card that has left the game finds it missing, and its pool has it once") {
  Game game({.board = "8C under 7D, 9S", .talon = "KD 6H"});
  const Ref<BoardCard> seven = game.Card("7D");
  SceneObject& object = seven->Owner();
  game.manager().DestroyBoardCard(*seven);
  CHECK_FALSE(seven);
  CHECK(game.IsOpen("8C"));

  MemoryManager& memory = *Manager::Get<MemoryManager>();
  // The object went back to the pool with its card and is handed in a second time here. Were it
  // stored twice, both requests below would give out the same object, and two cards would share
  // it.
  memory.ReturnPooledCard(object);
  CHECK(memory.GetPooledCard("card") == &object);  // the last that came back
  CHECK(memory.GetPooledCard("card") != &object);
}

TEST_CASE("while the bot plays, a whole level ends within a frame and nothing comes after it") {
  Game game({.board = "8C under 7D, 9S", .talon = "KD 2C 6H"});
  game.manager().levelGenerated = false;
  HastyPlayer player(game.app, "test_noCheater_sc_blanky");
  // The frame counter must stand still during three whole levels, so the moves and the end of each
  // have to happen within the calls themselves.
  const int frame = game.app.frame;
  for (int seed = 1; seed <= 3; ++seed) {
    player.StartAgain(seed);
    CHECK(player.PlayToEnd());
  }
  CHECK(game.app.frame == frame);
  const std::string pile = game.Pile();
  game.Wait(3);
  CHECK(game.Pile() == pile);
  CHECK(game.manager().state() == GameState::Playing);
}

TEST_CASE("a level's screen that is opened without a level plays the one for this case") {
  Game game({.board = "9S", .talon = "KD 6H"});
  // This parameter carries no level name. The level above has a single card, so the 30 found below
  // show that another one was loaded.
  const auto nameless = std::make_shared<MinigameStateParam>();
  nameless->isRestart = true;
  TheScreens().SetState<MinigameState>(nameless);
  game.Wait(6);
  CHECK(game.manager().levelName == "t155_b30");
  CHECK(game.manager().boardCards.size() == 30);
}

// Else each could lie above the other, and the game would look for the deepest one for ever.
TEST_CASE("the cards of a level that was given up cover nothing on their way") {
  Game game({.board = "8C under 7D, 2S", .talon = "KD 6H"});
  BoardCard& seven = game.Card("7D");
  game.manager().GameOver();
  // 7D lay above 8C until now; one unit further back it lies below. With the level over, the
  // search for covering cards has to find none.
  seven.Owner().SetWorldPosition(game.Card("8C").Owner().WorldPosition() + Vec3(0, 0, 1));
  seven.DetectOverlay();
  CHECK(seven.aboveCards.empty());
}

TEST_CASE("a level can be given up while a card flies home, where a coin card lay below it") {
  Game game({.board = "9S under coins under 7D, 2S", .talon = "KD 6H"});
  game.Tap("7D").Wait(3).Press("Undo");
  game.manager().purse()->collectedItems = 0;  // or he would be warned
  game.manager().GameOver();
  game.WaitFor<LoseGameState>();
}

TEST_CASE("a level can be given up while a streak's cards are on their way") {
  for (const double seconds : {0.1, 0.6, 0.8, 1.0, 1.3}) {
    CAPTURE(seconds);
    Game game({.board = "7D, 8C, 9H, 2S", .talon = "KD 6H"});
    StreakManager& streaks = *Manager::Get<StreakManager>();
    // One known reward replaces the usual ones, and GenerateRewards has to run afterwards so that
    // it is the one to be paid.
    streaks.rewards = {App::State<Content>().Get<Reward>("streaks/TwoCards")};
    streaks.GenerateRewards();
    game.Tap("7D").Tap("8C").Tap("9H").Wait(seconds);
    game.manager().GameOver();
    game.WaitFor<LoseGameState>();
    game.Wait(1).Start().Wait(2);
    CHECK(game.Pile() == "6H");
    CHECK(game.Talon() == "KD");
    CHECK(game.manager().state() == GameState::Playing);
    CHECK(game.manager().inputBlock() == BlockInputType::None);
    CHECK_FALSE(streaks.IsPaying());
  }
}

TEST_CASE("a card that lay deep in the pile is seen again when it leaves it") {
  Game game({.board = "7D, 8C, 9H, 10S, JD", .talon = "KD 6H"});
  const Ref<BoardCard> seven = game.Card("7D");
  for (const char* card : {"7D", "8C", "9H", "10S", "JD"}) game.Tap(card).Wait(3);
  CHECK_FALSE(seven->IsVisible());
  // 7D leaves from below four other cards, whose order must stay as it was.
  game.manager().pile()->Remove(seven);
  CHECK(seven->IsVisible());
  CHECK(game.Pile() == "6H 8C 9H 10S JD");
}

TEST_CASE("whoever waits for a card to turn up hears of it, also while the bot plays") {
  for (const bool botPlays : {false, true}) {
    CAPTURE(botPlays);
    Game game({.board = "8C under 7D", .talon = "KD 6H"});
    if (botPlays) {
      game.manager().levelGenerated = false;
      HastyPlayer player(game.app, "test_noCheater_sc_blanky");
    }
    bool isUp = false;
    BoardCard& eight = game.Card("8C");
    eight.OnCardRevealed.push_back(Action(eight, [&] { isUp = true; }));
    BoardCard& seven = game.Card("7D");
    seven.cardItem->Play(seven, true);
    // With the bot, 8C is revealed within Play itself. Otherwise it takes time to turn, and the
    // news comes only in the frames that follow.
    CHECK(isUp == botPlays);
    game.Wait(1);
    CHECK(isUp);
  }
}
