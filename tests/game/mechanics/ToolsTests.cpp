// Boosters that are chosen first, and then used: scissors, trowel, wild card and wind.

#include "engine/Animator.h"
#include "engine/Camera.h"
#include "engine/Image.h"
#include "engine/TestFinger.h"
#include "game/Game.h"
#include "game/LoadLevelState.h"
#include "game/MinigameState.h"
#include "game/Pile.h"
#include "mechanics/Booster.h"
#include "mechanics/BoosterItem.h"
#include "mechanics/BoosterManager.h"
#include "mechanics/BoostersController.h"
#include "mechanics/CardMechanicsController.h"
#include "mechanics/PlayerBooster.h"
#include "mechanics/Rake.h"
#include "mechanics/Reward.h"
#include "mechanics/Scissors.h"
#include "mechanics/StreakManager.h"
#include "mechanics/Wind.h"
#include "player/CurrencyManager.h"
#include "presentation/BoosterCardEffect.h"
#include "screens/GenericPopupState.h"
#include "screens/StateMachineManager.h"

namespace {

// Looks the manager up anew at each call, because some tests build a fresh Game in every round of
// a loop. The result is dereferenced untested, so a Game has to exist first.
BoosterManager& Tools() { return *Manager::Get<BoosterManager>(); }

// Sets the count outright instead of adding to it, so 0 empties the stock. The id of a tool is not
// the name of its button: SHOVEL is pressed as Trowel.
void OwnTools(const std::string& id, int count) { Tools().playerBoosters[id] = count; }

// Nothing locked, chosen or running.
void CheckIdle(Game& game) {
  CHECK(game.manager().inputBlock() == BlockInputType::None);
  CHECK(game.manager().state() == GameState::Playing);
  CHECK_FALSE(Tools().CheckIfBoosterIsActive());
  CHECK(game.manager().checkCardOnPile);
  CHECK(game.manager().cardsMovingToPile.IsFree());
}

}  // namespace

TEST_CASE("scissors cut a row from right to left, but no held card, and one of two that are tied") {
  // The talon is read from its end: 6H opens the pile, and KD would be the first card drawn. In
  // the row the other KD lies covered, which leaves 2S, 4S, 9S, JS and 3H open.
  Game game({.board = "2S, 4S, 9S, JS, KD under 3H", .talon = "KD 6H", .pieces = {"rope 9S JS"}});
  OwnTools("SCISSORS", 1);
  // The held Two is absent from the pile expected below. Cutting from the right puts 3H, JS, 9S
  // and 4S on 6H, and the two cards on the rope land there once each.
  game.Card("2S").Block();
  game.Press("Scissors").Wait(0.5);
  CHECK(game.manager().state() == GameState::Booster);
  game.Tap("4S").Wait(4);
  CHECK(game.Pile() == "6H 3H JS 9S 4S");
  CHECK(Tools().GetBoosterCount("SCISSORS") == 0);
  CheckIdle(game);
  CHECK(game.manager().pile()->pilledCards.back()->IsVisible());
}

TEST_CASE("cards that are cut one right after the other are all seen on the pile") {
  Game game({.board = "2S, 4S, 9S, JS, 3H, 5D, 8C, KH under QD", .talon = "KD 6H"});
  OwnTools("SCISSORS", 1);
  game.Press("Scissors").Wait(0.5).Tap("4S").Wait(6);
  const auto& pile = game.manager().pile()->pilledCards;
  // Seven free cards and QD from above KH are cut, which makes nine with 6H. The test stops here
  // if fewer came, since the loop below would then look at too few cards, or at none, and still
  // pass.
  REQUIRE(pile.size() == 9);
  for (size_t i = 5; i < pile.size(); ++i) CHECK(pile[i]->IsVisible());
}

TEST_CASE("whoever quits while the scissors cut can play the next level") {
  for (const double seconds : {0.1, 0.5, 1.0}) {
    CAPTURE(seconds);
    Game game({.board = "2S, 4S, 9S, 9C under JS", .talon = "KD 6H"});
    OwnTools("SCISSORS", 1);
    game.Press("Scissors").Wait(0.3).Tap("4S").Wait(seconds).Start().Wait(1);
    CheckIdle(game);
    CHECK_FALSE(FindInWorld<Scissors>());
    game.Draw().Wait(1);
    CHECK(game.Pile() == "6H KD");
  }
}

TEST_CASE("the view comes near the scissors' cards, and is back when the game goes on") {
  Game game({.board = "2S, 4S, 9S, 9C under JS", .talon = "KD 6H"});
  const Camera& camera = Camera::Main();
  const float size = camera.orthographicSize;
  OwnTools("SCISSORS", 2);
  game.Press("Scissors").Wait(0.3).Tap("4S").Wait(1);
  CHECK(camera.orthographicSize < size);
  game.Wait(4);
  // Compared without Approx, because the old size has to be put back exactly and not merely
  // approached.
  CHECK(camera.orthographicSize == size);
  CheckIdle(game);

  game.Press("Scissors").Wait(0.3).Tap("9C").Wait(0.6);
  game.manager().GameOver();  // in the middle of their work
  game.Wait(1);
  CHECK_FALSE(FindInWorld<Scissors>());
  CHECK(FindInWorld<Wind>());  // it carries the cards away
  game.Wait(3);
  CHECK(camera.orthographicSize == size);
}

TEST_CASE("a tool that is tapped again is put back, and costs nothing") {
  Game game({.board = "2S, 7S", .talon = "KD 6H"});
  OwnTools("SHOVEL", 2);
  game.Press("Trowel").Wait(0.5).Press("Trowel").Wait(0.5);
  CHECK(Tools().GetBoosterCount("SHOVEL") == 2);
  CheckIdle(game);
  // A Two doesn't fit on a Six, so a plain tap changes nothing. Were the trowel still in hand,
  // this tap would dig the card and the pile would read 6H 2S.
  game.Tap("2S").Wait(1);
  CHECK(game.Pile() == "6H");
}

TEST_CASE("a tap on the card of a tool puts it back, or begins with it at once") {
  Game game({.board = "2S, 7S", .talon = "KD 6H"});
  OwnTools("SCISSORS", 1);
  // Makes the tool's card by hand, taps it and hides it, so that both halves of the test take the
  // same path. The half second at the end gives the card time to go, which the last check relies
  // on.
  const auto tapCardOf = [&](BoosterItem& item) {
    auto& card = App::State<Content>().Get<Template>("boosters/BoosterCard").Instantiate();
    card.position = {0, 0, -5};
    card.Get<BoosterCardEffect>().Init(nullptr, "Tap me", item);
    TestFinger{game.app}.Tap(card);
    card.Get<BoosterCardEffect>().Hide();
    game.Wait(0.5);
  };
  game.Press("Scissors").Wait(0.5);
  tapCardOf(*Tools().currentBooster->boosterItem);
  CHECK(Tools().GetBoosterCount("SCISSORS") == 1);
  CheckIdle(game);

  tapCardOf(App::State<Content>().Get<BoosterItem>("boosters/WildCard"));
  CHECK(Tools().boosterCardClicked);
  CHECK_FALSE(FindInWorld<BoosterCardEffect>());
}

TEST_CASE("nothing is taken back while a tool is chosen, and the tool isn't spent for it") {
  Game game({.board = "7D, 2S, 9S", .talon = "KD 6H", .undos = 2});
  OwnTools("SCISSORS", 1);
  game.Tap("7D").Wait(1).Press("Scissors").Wait(0.5);
  App::State<Content>().Get<Reward>("streaks/OneCard").ClaimReward(1, false);  // comes meanwhile
  // Undo is called on the manager and not by its button, so the refusal has to come from the
  // manager itself. The 7D stays on the pile although two undos were granted.
  game.Wait(3).manager().Undo(0);
  game.Wait(1);
  CHECK(game.Pile() == "6H 7D");
  CHECK(Tools().GetBoosterCount("SCISSORS") == 1);
  game.Press("Scissors").Wait(0.5).Undo().Wait(1);
  CHECK(game.Pile() == "6H");
  CheckIdle(game);
}

TEST_CASE("a tool can be used on a card that has turned up since it was chosen") {
  Game game({.board = "7D, 9S under 8D, 2S", .talon = "KD 6H", .pieces = {"rope 7D 8D"}});
  OwnTools("SHOVEL", 1);
  // No Wait stands between the tap and the press, so the trowel is taken up while 8D still covers
  // 9S. The rope then pulls 8D after 7D, and 9S turns up with the tool already chosen.
  game.Wait(2).Tap("7D").Press("Trowel").Wait(1.5);
  CHECK(game.Pile() == "6H 7D 8D");
  game.Tap("9S").Wait(3);
  CHECK(game.Pile() == "6H 7D 8D 9S");
  CheckIdle(game);
}

TEST_CASE("no tool is spent on a card that was covered since it was chosen") {
  Game game({.board = "7D, 2S, 9S", .talon = "KD 6H"});
  OwnTools("SHOVEL", 1);
  game.Press("Trowel").Wait(0.5);
  const Vec3 place = game.Card("7D").Owner().WorldPosition();
  game.Card("2S").Owner().SetWorldPosition(place - Vec3(0, 0, 0.1f));  // as a clam lays its cards
  game.Card("2S").OnCardAppearOnBoard();
  // The Two now lies in front, where a finger would meet it first, so the event is handed straight
  // to the Seven. The trowel has to judge the card when it is used, not by what was open when it
  // was chosen.
  game.Card("7D").OnPointerDown({});
  game.Wait(2);
  CHECK(Tools().GetBoosterCount("SHOVEL") == 1);
  CHECK(game.Pile() == "6H");
}

TEST_CASE("the trowel digs a card and what it uncovers, three at the most") {
  Game game({.board = "5C under 4C under 3C under 2C, 9S", .talon = "KD 6H", .undos = 9});
  OwnTools("SHOVEL", 1);
  game.Press("Trowel").Wait(0.5).Tap("2C").Wait(4);
  CHECK(game.Pile() == "6H 2C 3C 4C");
  CheckIdle(game);
  game.Undo().Wait(1);  // each of them by itself
  CHECK(game.Pile() == "6H 2C 3C");
}

TEST_CASE("everything fits on a wild card, but no second one") {
  Game game({.board = "2S, 9S", .talon = "KD 6H"});
  OwnTools("WILD_CARD", 3);
  // One of the three presses is paid for. The second comes at once and the third when a wild card
  // already lies on the pile; both are turned down, so the stock goes from 3 to 2.
  game.Press("Wild").Press("Wild").Wait(1).Press("Wild").Wait(1);
  CHECK(Tools().GetBoosterCount("WILD_CARD") == 2);
  CheckIdle(game);
  game.Tap("9S").Wait(1);
  CHECK(game.manager().pile()->pilledCards.size() == 3);
}

TEST_CASE("a wild card may wait for the next card, whichever that is, and cuts its vine") {
  for (const char* board : {"9S, 2S", "~9S, 2S"}) {
    Game game({.board = board, .talon = "KD 6H"});
    OwnTools("WILD_CARD", 1);
    auto& wild = App::State<Content>().Get<BoosterItem>("boosters/WildCard");
    wild.waitTime = 60;
    wild.disableCardChecking = true;
    game.Press("Wild").Wait(1).Tap("9S").Wait(2);
    CheckIdle(game);
    CHECK(Tools().GetBoosterCount("WILD_CARD") == 0);
    const bool hadVine = board[0] == '~';
    // Without a vine, 6H, the wild card and 9S make three, and 2S is left on the board. With a
    // vine the wild card is used up on it: the pile is back to 6H, and both cards are still on the
    // board.
    CHECK(game.manager().pile()->pilledCards.size() == (hadVine ? 1 : 3));
    CHECK(game.manager().boardCards.size() == (hadVine ? 2 : 1));
  }
}

TEST_CASE("open cards alone are bright until one lies on the wild card, or the wind is over") {
  Game game({.board = "5C under 4C, 9S, KS, 2H, 3H, 7H, 8H", .talon = "KD 6H"});
  const Image& shade = FindTagged("Minigame Fade Panel")->Get<Image>();
  OwnTools("WILD_CARD", 1);
  game.Press("Wild").Wait(3);
  // Binary fractions can't hold 0.7 exactly, hence Approx. They can hold 0, so the end of the fade
  // is compared as it is.
  CHECK(shade.color.a == doctest::Approx(0.7));
  game.Tap("9S").Wait(1.5);
  CHECK(shade.color.a == 0);

  PlayerBooster& wind = FindObject("Scissors")->Get<PlayerBooster>();
  wind.boosterItem = wind.boosterItem->windInstead;
  game.Press("Scissors").Wait(1.5);
  CHECK(shade.color.a == doctest::Approx(0.7));
  game.Wait(6);
  CHECK(shade.color.a == 0);
  CheckIdle(game);
}

TEST_CASE("a second wild card isn't overlooked, since it doesn't fit") {
  Game game({.board = "wild, wild", .talon = "KD 6H"});
  // Asked anew at each use: once the first wild card has gone to the pile, entry 0 is the second
  // one.
  const auto open = [&game] { return game.manager().revealedBoardCards[0]; };
  TestFinger{game.app}.Tap(open()->Owner());
  game.Wait(1).Draw();
  CHECK_FALSE(open()->_isShakenOnError);
  TestFinger{game.app}.Tap(open()->Owner());  // but on what was drawn it does
  CHECK(game.manager().boardCards.empty());
}

TEST_CASE("a bought wild card that has cut a vine comes back, and nothing below it is taken back") {
  Game game({.board = "~9S, 2S", .talon = "KD 8C 6H", .undos = 9});
  OwnTools("WILD_CARD", 1);
  game.Draw().Wait(1).Press("Wild").Wait(1).Tap("9S").Wait(2);
  CHECK(game.Pile() == "6H 8C");
  game.Undo().Wait(2);
  CHECK(game.manager().pile()->IsWildCardOnPile());
  // Nine undos were granted and one was used, so it isn't the stock that ends the undoing. The
  // returned wild card closes off the draw of 8C below it.
  CHECK_FALSE(game.CanUndo());
  CheckIdle(game);
}

TEST_CASE("a draw is taken back from below a bought wild card, which stays") {
  Game game({.board = "7D, 2S, 9S", .talon = "KD 10H 6H", .undos = 9, .pieces = {"rope 7D 2S"}});
  OwnTools("WILD_CARD", 1);
  game.Wait(2).Tap("7D").Draw().Press("Wild").Wait(2);  // the Two comes last
  // These are 6H, 7D, the drawn 10H, the wild card and 2S, which the rope pulls after 7D while the
  // others are being played.
  CHECK(game.manager().pile()->pilledCards.size() == 5);
  game.Undo().Wait(2);
  // One undo takes back what lies on both sides of the wild card: 2S goes to the board and 10H to
  // the talon.
  CHECK(game.IsOpen("2S"));
  CHECK(game.Talon() == "KD 10H");
  CHECK(game.manager().pile()->IsWildCardOnPile());
  CHECK_FALSE(game.CanUndo());
  CheckIdle(game);
}

TEST_CASE("what a wind has blown away comes back with one undo, and the streak is as it was") {
  Game game({.board = "7D, 2S, 9S, JS, ~4C", .talon = "KD 6H", .undos = 9});
  StreakManager& streaks = *Manager::Get<StreakManager>();
  game.Tap("7D").Wait(1);
  CHECK(streaks.currentStreakValue == 1);
  App::State<Content>().Get<Reward>("rewards/Wind").ClaimReward(1, false);
  game.Wait(6);
  // 6H, 7D and the three cards blown away. From 4C the wind takes the vine alone, and the card
  // stays on the board.
  CHECK(game.manager().pile()->pilledCards.size() == 5);
  CHECK_FALSE(game.Card("4C").IsUnderVine());
  CHECK(streaks.currentStreakValue == 1);
  CheckIdle(game);

  // The trowel's cards come back one by one, but the wind's three cards and the vine make a single
  // step.
  game.Undo().Wait(1);
  CHECK(game.Pile() == "6H 7D");
  for (const char* face : {"2S", "9S", "JS"}) {
    CHECK(game.Card(face).IsVisible());
    CHECK(game.Card(face).currentState == CardState::OnBoardRevealed);
  }
  CHECK(game.Card("4C").IsUnderVine());
  CHECK(streaks.currentStreakValue == 1);
  CheckIdle(game);
}

TEST_CASE("a card that was covered while the wind blows stays, and is no part of the undo") {
  Game game({.board = "8C, 5D, 2S", .talon = "KD 2C 6H"});
  game.Draw().Wait(1);
  App::State<Content>().Get<Reward>("rewards/Wind").ClaimReward(1, true);
  // The wind has to be there before the card is hidden. Hidden earlier, 8C wouldn't be open at the
  // start, and a change during the blowing would go untested.
  game.WaitUntil([] { return bool(FindInWorld<Wind>()); });
  game.Card("8C").Hide(true);  // as below a card that a weed has brought
  game.Wait(6);
  CHECK(game.manager().boardCards.size() == 1);
  game.Undo().Wait(3);
  // The wind took 5D and 2S and left 8C. The undo adds those two to the one on the board; counting
  // 8C again would give four.
  CHECK(game.manager().boardCards.size() == 3);
}

TEST_CASE("what the wind uncovers turns over before the player's eyes") {
  Game game({.board = "5C under 2S, 9S", .talon = "KD 6H"});
  const BoardCard& card = game.Card("5C");
  App::State<Content>().Get<Reward>("rewards/Wind").ClaimReward(1, false);
  game.WaitUntil([&card] { return card.currentState == CardState::OnBoardRevealed; }).Wait(0.1);
  const float turn = std::abs(ShortestTurn(0, card.visualization->Angles().y));
  // A card at rest stands near 0 or 180 degrees. Both bounds keep 10 degrees away from that, so a
  // card turned in one jump fails one of them.
  CHECK(turn > 10);
  CHECK(turn < 170);
}

TEST_CASE("the card of a streak's wind is held up until all is blown away") {
  Game game({.board = "7D, 2S, 9S", .talon = "KD 6H", .undos = 9});
  game.Tap("7D").Wait(1);
  App::State<Content>().Get<Reward>("streaks/Wind").ClaimReward(1, true);
  game.Wait(0.5);
  CHECK(FindInWorld<BoosterCardEffect>());
  CHECK(game.Pile() == "6H 7D");
  game.Wait(5);
  CHECK_FALSE(FindInWorld<BoosterCardEffect>());
  CHECK(game.manager().gameFinished());
}

TEST_CASE("a wind that comes after the win pays coins, and the win is shown") {
  Game game({.board = "7D", .talon = "KD 6H"});
  // Set by hand, as though a streak's reward were still under way when the last card goes. The
  // claim after the win has to clear it at once, since no Wait precedes the check.
  Manager::Get<StreakManager>()->isRewardRunning = true;
  game.Tap("7D").Wait(1);
  CHECK(game.manager().gameFinished());
  App::State<Content>().Get<Reward>("rewards/Wind").ClaimReward(1, true);
  CHECK_FALSE(Manager::Get<StreakManager>()->isRewardRunning);
}

TEST_CASE("who has neither tool nor coins is shown the way to the shop, and gets nothing later") {
  Game game({.board = "7D, 2S, 9S", .talon = "KD 6H"});
  for (const char* id : {"SCISSORS", "SHOVEL", "WILD_CARD"}) OwnTools(id, 0);
  Manager::Get<CurrencyManager>()->coinsAmount = 0;
  for (const char* tool : {"Scissors", "Trowel", "Wild"}) {
    CAPTURE(std::string(tool));
    game.Press(tool).Wait(1);
    CHECK(TheScreens().IsCurrentStateA<GenericPopupState>());
    game.Press("Close").Wait(1);
    CheckIdle(game);
  }
  game.Tap("7D").Wait(2);
  CHECK(game.Pile() == "6H 7D");
  CHECK(Tools().GetBoosterCount("WILD_CARD") == 0);
}

TEST_CASE("a tool that wins the level leaves nothing behind") {
  Game game({.board = "2S", .talon = "KD 6H"});
  OwnTools("SHOVEL", 1);
  // 2S doesn't fit on 6H, so it takes the trowel to win. CheckIdle can't follow here, as it asks
  // for a game still in play.
  game.Press("Trowel").Wait(0.5).Tap("2S").Wait(3);
  CHECK(game.manager().gameFinished());
  CHECK_FALSE(Tools().CheckIfBoosterIsActive());
}

TEST_CASE("a player without a move is shown the tool that would finish the streak") {
  const struct {
    const char* board;
    const char* tool;  // "": none would
  } cases[] = {
      {"2S, 9S, 9H, JS", "Scissors"}, {"5C, 9S", ""},  // a card fits
  };
  for (const auto& [board, tool] : cases) {
    CAPTURE(std::string(board));
    Game game({.board = board, .talon = "KD 6H 6D"});
    game.Draw().Wait(0.45);
    for (const char* each : {"Scissors", "Trowel", "Wild"}) {
      CAPTURE(std::string(each));
      const bool waves = FindObject(each)->Get<Animator>().State().name == "Shake";
      // A wrong button that shakes fails as much as the right one that doesn't. The empty name
      // equals none of the three, so for that board all of them have to be still.
      CHECK(waves == (std::string(each) == tool));
    }
  }
}

TEST_CASE("who has neither a move nor a card to draw is shown where more come from") {
  Game game({.board = "2S, 9S", .talon = "KD 6H"});
  const Ref<Booster> cards = game.manager().minigameState->connector()->extraCardsBooster;
  game.Draw().WaitUntil([&] { return cards->Owner().IsActive(); }).Wait(0.5);
  CHECK(cards->Get<Animator>().State().name == "Shake");
}

TEST_CASE("when a cut vine leaves a player without a move, a tool shows itself at once") {
  Game game({.board = "~7D, 9S, 9H, JS", .talon = "KD 6H 2C"});
  const auto waves = [](const char* tool) {
    return FindObject(tool)->Get<Animator>().State().name == "Shake";
  };
  // The draw lays 6H on 2C, and 7D would fit on it. The vine uses up 6H, which bares the 2C, and
  // none of 7D, 9S, 9H and JS fits on a Two.
  game.Draw().Wait(1).Tap("7D");
  CHECK_FALSE(waves("Scissors"));
  game.WaitUntil([&] { return !game.Card("7D").IsUnderVine(); }).Wait(0.1);
  // The inner parentheses are needed, because doctest can't take an expression with || apart.
  // Whichever of the tools shows itself will do.
  CHECK((waves("Scissors") || waves("Wild") || waves("Trowel")));
}

TEST_CASE("cards that are shuffled change places, and all that lie free are open") {
  Game game({.board = "5C under 4C under 3C, 2S, 9S under 8H", .talon = "KD 6H"});
  // Rounded to hundredths and sorted, two lists are equal when the same places are filled, no
  // matter which card lies where.
  const auto places = [&game] {
    std::vector<std::pair<float, float>> found;
    for (const Ref<BoardCard>& card : game.manager().boardCards) {
      const Vec3 place = card->Owner().WorldPosition();
      found.emplace_back(std::round(place.x * 100), std::round(place.z * 100));
    }
    std::ranges::sort(found);
    return found;
  };
  const auto before = places();
  const Vec3 place = game.Card("2S").Owner().WorldPosition();
  bool hasMoved = false;
  for (int i = 0; i < 5; ++i) {
    FindInWorld<BoostersController>()->ShuffleCards();
    FindInWorld<BoostersController>()->ShuffleCards();  // is one too many
    game.Wait(2);
    CHECK(places() == before);
    CheckIdle(game);
    // There are three heaps, 5C with 4C and 3C, 2S alone, and 9S with 8H, so three cards lie on
    // top whatever the shuffle does.
    CHECK(game.manager().revealedBoardCards.size() == 3);
    for (const Ref<BoardCard>& card : game.manager().boardCards) {
      CHECK(card->IsTop() == (card->currentState == CardState::OnBoardRevealed));
    }
    // One shuffle may well leave the Two where it was, so it is enough that it lay elsewhere after
    // one of the five rounds.
    hasMoved |= game.Card("2S").Owner().WorldPosition() != place;
  }
  CHECK(hasMoved);
}

TEST_CASE("a rake pulls one card after the other, and is gone when it has had them all") {
  Game game({.board = "2S, 9S", .talon = "KD 6H"});
  App::State<Content>().Add("templates/Rake",
      R"({ "Rake": { "cardAnchor": "Hook" }, "children": [ { "name": "Hook" } ] })");
  const Ref<Rake> rake = App::State<Content>().Get<Template>("Rake").Instantiate().Get<Rake>();
  const SceneObject& card = game.Card("2S").Owner();
  const Vec3 place = card.WorldPosition();
  rake->Init({game.Card("2S"), game.Card("9S")});
  game.Wait(0.1);
  CHECK(card.WorldPosition() == place);

  rake->Take();
  rake->Owner().SetWorldPosition({1, 2, -10});
  game.Wait(0.1);
  // The card follows the hook in x and y but keeps its own depth, so the rake's -10 doesn't reach
  // it.
  CHECK(card.WorldPosition() == Vec3(1, 2, place.z));
  rake->SetRakePosition();
  game.Wait(0.1);
  CHECK(card.WorldPosition() == Vec3(1, 2, place.z));
  // The first call let go of 2S, which stayed where it was; this one is for 9S, the last. The rake
  // then removes itself, and a Ref to an object that is gone tests false.
  rake->SetRakePosition();
  CHECK_FALSE(rake);
}

TEST_CASE("where the wind is a tool, the wild card lies in the trowel's place") {
  Garden garden({{"model/other.json", R"({ "windABEnable": 1 })"}});
  garden.app.Play(1);
  LoadLevelState::Play("t10_b22", 10);
  garden.app.Play(5);
  const auto place = [](const char* id) {
    return TheLevel().minigameState->connector()->GetBoosterWithId(id)->Owner().WorldPosition();
  };
  CHECK(place("WILD_CARD") == place("SHOVEL"));
}

TEST_CASE("the tool that could finish the streak shakes, and developers read why no other does") {
  const struct {
    std::string board, talon, told;
  } cases[] = {
      {"7D, 9S", "KD 6H", "no hint, a card fits"},
      {"9S, 9D, 9C, 9H", "KD 6H", "SCISSORS, not shovel_finisher (cards), not shovel (cards)"},
      {"9S under 9D", "KD 6H", "SHOVEL"},
      {"9S, 9D", "2C 2C 2C 2C 2C 2C 6H",
          "no hint, not shovel_finisher (cards), not shovel (maxTalon), not scissors (maxTalon), "
          "not wildcard (maxTalon)"},
      {"9S, 9D", "6H",
          "ADDITIONAL_CARDS, not shovel_finisher (cards), not shovel (cards), "
          "not scissors (cards), not wildcard (modifier)"},
  };
  for (const auto& [board, talon, expected] : cases) {
    CAPTURE(board);
    Game game({.board = board, .talon = talon});
    std::string told;
    // The listener writes into told, so told is declared first and outlives it. A later [POWERUP]
    // line replaces an earlier one, and the last one heard is compared.
    const auto listening = game.app.logger->Listen([&told](const LogEntry& entry) {
      if (entry.message.starts_with("[POWERUP]")) told = entry.message;
    });
    game.WaitUntil([&told] { return !told.empty(); }).Wait(0.1);
    CHECK(told == "[POWERUP] Six of Hearts: " + expected);
    for (const char* tool : {"SCISSORS", "SHOVEL"}) {
      const Booster& button = *game.manager().minigameState->connector()->GetBoosterWithId(tool);
      // The chosen tool's id stands at the head of the text, in capitals. A text that begins with
      // "no hint" or ADDITIONAL_CARDS matches neither id, so both buttons have to be still.
      CHECK((button.Get<Animator>().State().name == "Shake") == expected.starts_with(tool));
    }
  }
}
