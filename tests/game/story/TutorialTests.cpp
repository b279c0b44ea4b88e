/*
 * Plays the lessons of a new player from the first card to the watered garden, and tests single
 * tutorials in a level, in the garden and between popups. Newcomer drives the first kind:
 * PlayUntil checks a condition, lets the test step in, and has DoNext do what the current screen
 * asks for, while the server's log tells which tutorials were reported. The other tests choose a
 * tutorial directly with Show or offer an event to StartProperTutorial, then let time pass until
 * its screen opens. The last ones check texts, the geometry of the mask and the order of the
 * levels in the content.
 */
#include <SDL_keycode.h>

#include <algorithm>
#include <map>
#include <regex>
#include <set>
#include <sstream>

#include "engine/Animator.h"
#include "engine/Button.h"
#include "engine/Canvas.h"
#include "engine/Preferences.h"
#include "engine/Screen.h"
#include "engine/TestFinger.h"
#include "engine/Text.h"
#include "engine/Widget.h"
#include "game/Game.h"
#include "game/MinigameState.h"
#include "game/Pile.h"
#include "game/PlayersTurn.h"
#include "game/Talon.h"
#include "game/Visitor.h"
#include "game/WinGameState.h"
#include "hub/MainHubState.h"
#include "levels/MinigameBotController.h"
#include "levels/SolitaireBot.h"
#include "mechanics/Booster.h"
#include "mechanics/SpecialMechanicsManager.h"
#include "model/TranslationsManager.h"
#include "player/TutorialProgress.h"
#include "screens/StateMachineManager.h"
#include "server/GameServer.h"
#include "story/NotebookManager.h"
#include "story/StoryManager.h"
#include "story/TutorialManager.h"
#include "story/dialogue/DialogueState.h"
#include "story/notebook/NotebookState.h"
#include "story/notebook/Task.h"
#include "story/tutorial/TutorialMask.h"
#include "story/tutorial/TutorialState.h"

namespace {

TutorialManager& Tutorials() { return *Manager::Get<TutorialManager>(); }

// Null when the screen on top is something else, also while a tutorial has been chosen but hasn't
// opened yet.
TutorialState* Shown() { return dynamic_cast<TutorialState*>(TheScreens().currentState()); }

// Somebody who has never played, and does what the game asks for. He can close the game at any
// moment, and comes back.
class Newcomer {
 public:
  Newcomer() {
    // Cuts the name out of the server's log: a line with TutorialDone {"name":"take_card" adds one
    // to reports["take_card"]. Other lines are passed over. The counts live in this object and not
    // in the game, so they outlast a restart.
    garden.server.log = [this](const std::string& line) {
      constexpr std::string_view report = "TutorialDone {\"name\":\"";
      const size_t place = line.find(report);
      if (place == std::string::npos) return;
      const size_t name = place + report.size();
      ++reports[line.substr(name, line.find('"', name) - name)];
    };
  }

  // "take_card, open": which tutorial, and how far it is.
  std::string Moment() const {
    const TutorialManager& tutorials = Tutorials();
    if (!tutorials.isTutorialOpened) return "";
    const TutorialState* screen = Shown();
    // A tutorial is marked as opened before its screen is on top; until then it is only "chosen".
    // While the screen goes away it is "closing", and once the mark is gone the moment is empty.
    const char* phase = !screen ? ", chosen" : screen->IsLeaving() ? ", closing" : ", open";
    return tutorials.currentTutorial->tutorialId + phase;
  }

  void Play(double seconds) {
    // Whole frames only, rounded up: 0.12 seconds take three frames of 0.05. Zero or less does
    // nothing.
    for (; seconds > 0; seconds -= frame) garden.loop.Advance(frame);
  }

  // What there is to do, and a moment to see what comes of it.
  void DoNext() {
    State* screen = TheScreens().currentState();
    // A tutorial goes before the screen below it. While it is only chosen or already closing there
    // is nothing to tap, and just time passes.
    if (Tutorials().isTutorialOpened) {
      if (Shown() && !Shown()->IsLeaving()) TapTutorial();
    } else if (TheScreens().IsCurrentStateA<DialogueState>()) {
      Manager::Get<StoryManager>()->SkipAction();
    } else if (TheScreens().IsCurrentStateA<MinigameState>()) {
      PlayCard();
    } else if (auto* won = dynamic_cast<WinGameState*>(screen)) {
      Tap(*won->instantiatedTemplate->At("Panel/Continue"));
    } else if (auto* notebook = dynamic_cast<NotebookState*>(screen)) {
      if (const Ref<Task> task = notebook->FindTask("e1_gate")) Tap(task->startTaskButton->Owner());
    } else if (auto* hub = dynamic_cast<UILayoutState*>(screen)) {
      // Any layout screen not named above ends up here, not the hub alone, so the button may be
      // missing. It is tapped only when the task can be paid for, as the notebook has nothing to
      // do otherwise.
      const Ref button = hub->instantiatedTemplate->At("QuestPanelAnchor/Notebook/Button");
      if (button && CanPayForTask()) Tap(*button);
    }
    // Single frames while a tutorial is there, so that PlayUntil gets to see its short phases too;
    // a step of 0.2 seconds could jump over "closing".
    Play(Tutorials().isTutorialOpened ? frame : 0.2);
  }

  void TapTutorial() {
    // Needs an open tutorial, as Shown() isn't checked here. Without an Ok button the way on is
    // the place that the mask leaves free.
    const TutorialStateConnector& ui = *Shown()->connector();
    Tap(ui.IsOkButtonVisible() ? *ui.Owner().At("Panel/Cloud/Ok") : ui.interactionPlace->Owner());
  }
  void Tap(const SceneObject& object) { TapAtPlace(TestFinger::PlaceOf(object)); }
  void TapAtPlace(Vec2 place) {
    using Kind = InputEvent::Kind;
    // Press and release come in frames of their own, so the game sees a finger go down and then
    // up.
    for (const Kind kind : {Kind::Press, Kind::Release}) {
      App::State<Input>().Push({.kind = kind, .position = place});
      garden.loop.Advance(frame);
    }
  }

  // Goes on until the condition holds; false when it doesn't within some minutes.
  bool PlayUntil(const std::function<bool()>& isReached, const std::function<void()>& before = {}) {
    // The condition is looked at first, then comes the test's own step, then DoNext. That step may
    // restart the game, which is why DoNext asks for the current screen itself.
    for (int i = 0; i < 2000; ++i) {
      if (isReached()) return true;
      if (before) before();
      DoNext();
    }
    return false;
  }

  void CloseAndComeBack() { garden.Restart(); }

  std::map<std::string, int> reports;  // that the server has heard, by tutorial

 private:
  void PlayCard() {
    // Taps during the dealing or a running move would be lost, so the step is skipped until it's
    // the player's turn.
    if (!IsPlayersTurn()) return;
    MinigameManager& game = TheLevel();
    // The level's own bot finds the matches; the first one is played. Without a match the top card
    // of the talon is drawn.
    const auto cards = game.minigameBotController().bot().GetFirstMatches();
    Tap(cards.empty() ? game.talon()->PeekAtTopCard()->Owner() : cards.front()->Owner());
  }

  static constexpr double frame = 0.05;
  // Declared after the reports and so destroyed before them: its server's log still writes into
  // them until it is gone.
  GardenLoop garden{{}, true};
};

// Tutorials of a test's own. They wait for events of this name.
std::string TutorialFile(const std::string& fields, const std::string& event = "events/LevelLeft") {
  // The given fields come last, so they have to be JSON members without a comma at the end. The
  // requirement holds wherever the level isn't "pond".
  return R"({ "TutorialObject": { "tutorialTextKey": "yes", "gameEventToReact": ")" + event +
         R"(", "requirementsToStartTutorial": [ { "TutorialNotThisLevelRequirement": { "levelName": "pond" } } ],
           "isOKButtonVisible": true, )" +
         fields + "} }";
}

}  // namespace

TEST_CASE("a new player is led to his first mended gate, however often he closes the game") {
  Newcomer player;
  std::set<std::string> moments;
  int taps = 0;
  // The report alone isn't enough: the last lesson must have left the screen as well.
  const auto hasWatered = [&] { return player.reports.contains("watering") && !Shown(); };
  CHECK(player.PlayUntil(hasWatered, [&] {
    const std::string moment = player.Moment();
    if (moment.empty() || moment.ends_with("chosen")) return;
    // insert tells whether the moment is new. Each one closes the game just once, so the walk goes
    // on after the restart instead of closing forever at the same place.
    if (moments.insert(moment).second) return player.CloseAndComeBack();
    if (moment.ends_with("closing")) return;
    // The second time around he taps somewhere before doing the right thing. The places wander
    // over the screen: (0, 0), (97, 53), (194, 106) and so on, wrapped at 1280 and 720. None of
    // them may break the lesson.
    player.TapAtPlace(Vec2(taps * 97 % 1280, taps * 53 % 720));  // he is impatient
    ++taps;
  }));
  CHECK(Manager::Get<NotebookManager>()->IsTaskAvaliable("e1_bench"));
  CHECK(TheLevel().inputBlock() == BlockInputType::None);
  for (const std::string tutorial : {"take_card", "draw_card", "open_notebook", "watering"}) {
    CAPTURE(tutorial);
    CHECK(player.reports[tutorial] > 0);
    for (const std::string phase : {", open", ", closing"}) {
      CAPTURE(phase);
      // A moment gets into the set only together with a restart, so this proves that the game was
      // closed in both phases of each of these lessons.
      CHECK(moments.contains(tutorial + phase));
    }
  }
}

TEST_CASE("whoever closes the game after his first win hears the story at the next start") {
  // The lesson counts as done when it begins to close: whoever leaves before that has 0 reports,
  // whoever leaves later has 1. The empty moment is the time after it has gone.
  const struct {
    std::string moment;
    int reports;
  } cases[] = {
      {"first_win, chosen", 0}, {"first_win, open", 0}, {"first_win, closing", 1}, {"", 1}};
  for (const auto& [moment, reports] : cases) {
    CAPTURE(moment);
    Newcomer player;
    REQUIRE(player.PlayUntil([] {
      return Tutorials().currentTutorial && Tutorials().currentTutorial->tutorialId == "first_win";
    }));
    REQUIRE(player.PlayUntil([&] { return player.Moment() == moment; }));
    player.CloseAndComeBack();
    player.Play(0.5);
    CHECK(TheScreens().IsCurrentStateA<DialogueState>());
    CHECK(player.PlayUntil([&] { return player.Moment() == "open_notebook, open"; }));
    // Looked at only after the next lesson has opened. A 0 that is still 0 shows that the lesson
    // left early wasn't given again on the way.
    CHECK(player.reports["first_win"] == reports);
  }
}

TEST_CASE("who was taught on another device hears the story right after his first win") {
  Newcomer player;
  App::State<Content>().Get<TutorialObject>("tutorials/first_win").SetDone();
  bool wasTaught = false;
  const auto hearsStory = [] {
    // The progress is part of the condition because a story is told at the very beginning too,
    // before any level is won.
    return TheLevel().levelProgress == 1 && TheScreens().IsCurrentStateA<DialogueState>();
  };
  // The step before each move remembers whether the lesson ever appeared; looking once at the end
  // would miss one that came and went.
  CHECK(
      player.PlayUntil(hearsStory, [&] { wasTaught |= player.Moment().starts_with("first_win"); }));
  CHECK_FALSE(wasTaught);
}

TEST_CASE("the beginning is told to whoever begins, on whichever device") {
  Newcomer player;
  REQUIRE(player.PlayUntil([&] { return player.Moment() == "open_notebook, open"; }));

  // These keys are kept on the device, the progress on the server. Without them the player must
  // still arrive in the hub, as he is no beginner.
  App::Current().preferences().DeleteKey("firstStoryDone");  // another device
  App::Current().preferences().DeleteKey("firstLevelPlayed");
  App::Current().preferences().DeleteKey("secondStoryDone");
  player.CloseAndComeBack();
  player.Play(1);
  CHECK(TheScreens().IsStateInStack(MainHubState::type));

  // With the account erased the same device has a beginner again: first the story, then the lesson
  // about taking a card.
  TheScreens().PushState("EraseAccountState");
  player.Play(1);
  dynamic_cast<UILayoutState&>(*TheScreens().currentState()).Perform("Erase");
  player.Play(3);
  CHECK(TheScreens().IsCurrentStateA<DialogueState>());
  CHECK(player.PlayUntil([&] { return player.Moment() == "take_card, open"; }));
}

TEST_CASE("only taps in the hole pass, on screens of all shapes") {
  for (const Vec2 size : {Vec2(1024, 768), Vec2(1280, 720), Vec2(1600, 720)}) {
    CAPTURE(size.x);
    Newcomer player;
    App::State<Screen>().size = size;
    REQUIRE(player.PlayUntil([&] { return player.Moment() == "open_notebook, open"; }));
    player.Play(0.5);
    const Widget& hole = Shown()->connector()->interactionPlace->Get<Widget>();
    const Vec2 middle = TestFinger::PlaceOf(hole.Owner());
    const SceneObject& button = *FindObject("QuestPanelAnchor")->At("Notebook/Button/Disc");
    // The hole must lie on the button itself, within 8 pixels, whatever the shape of the screen.
    CHECK(glm::distance(middle, TestFinger::PlaceOf(button)) < 8);

    // Distances go with the screen's height: 0.14 of 720 is about 101 pixels from the middle and
    // outside the hole, 0.05 is 36 and inside. The other places are the screen's middle and spots
    // near two of its corners. The lesson has to be still open after each, or the next tap would
    // prove nothing.
    for (const Vec2 place : {middle + Vec2(size.y * 0.14f, 0), middle + Vec2(0, size.y * 0.14f),
             size * 0.5f, size - Vec2(60, 60), Vec2(size.x - 100, 60), Vec2(size.x - 2, 2)}) {
      player.TapAtPlace(place);
      player.Play(1);
      REQUIRE(player.Moment() == "open_notebook, open");
    }
    player.TapAtPlace(middle + Vec2(size.y * 0.05f, 0));
    player.Play(1);
    CHECK(TheScreens().IsStateInStack(NotebookState::type));
  }
}

TEST_CASE("the most important tutorial for an event comes, and each of its steps is reported") {
  // "a" and "b" have the same priority and wait for the same event, so the first in the list
  // comes. "c" has another number but waits for another event, and so isn't taken.
  Garden garden({{"assets/events/LevelLeft.json", R"({ "GameEvent": {} })"},
      {"assets/events/Other.json", R"({ "GameEvent": {} })"},
      {"assets/tutorials/a.json", TutorialFile(R"("tutorialId": "a", "priority": 5)")},
      {"assets/tutorials/b.json", TutorialFile(R"("tutorialId": "b", "priority": 5)")},
      {"assets/tutorials/c.json",
          TutorialFile(R"("tutorialId": "c", "priority": 9)", "events/Other")}});
  App::State<TutorialProgress>().isSwitchedOff = false;
  TutorialManager& tutorials = Tutorials();
  const auto find = [](const char* name) -> TutorialObject& {
    return App::State<Content>().Get<TutorialObject>(std::string("tutorials/") + name);
  };
  tutorials.tutorials = {find("a"), find("b"), find("c")};
  GameEvent& levelLeft = App::State<Content>().Get<GameEvent>("events/LevelLeft");

  // Without an event no tutorial starts.
  tutorials.StartProperTutorial(nullptr);
  CHECK_FALSE(tutorials.isTutorialOpened);

  tutorials.StartProperTutorial(&levelLeft);
  CHECK(tutorials.currentTutorial->tutorialId == "a");
  // The input is blocked from the moment of choosing, before the screen is there; otherwise a tap
  // could change the game under the lesson.
  CHECK(TheLevel().inputBlock() == BlockInputType::All);
  garden.app.Play(1);
  REQUIRE(Shown());

  SUBCASE("the player has read it, and sees it again after a lost level") {
    TestFinger{garden.app}.Tap(*Shown()->connector()->Owner().At("Panel/Cloud/Ok"));
    garden.app.Play(1);
    // Reading this one marks it as shown but not as done. EnableShowing takes the mark away again.
    CHECK_FALSE(find("a").isDone());
    CHECK(find("a").wasShownAlready);
    tutorials.EnableShowing();
    CHECK_FALSE(find("a").wasShownAlready);
  }
  // doctest runs the whole test anew for each subcase, so the checks behind it hold for both ways
  // of ending: the tutorial is closed and the input is free again, even if its screen was simply
  // removed.
  SUBCASE("another screen takes its place") { TheScreens().PopStatesUntil<MainHubState>(); }
  garden.app.Play(1);
  CHECK_FALSE(tutorials.isTutorialOpened);
  CHECK(TheLevel().inputBlock() == BlockInputType::None);
}

TEST_CASE("the tap of a booster's tutorial uses one that the player has, and never buys one") {
  for (const int owned : {1, 0}) {
    CAPTURE(owned);
    Game game({.board = "8C under 7D, 9S, KH", .talon = "KD 2C 6H 2H"});
    OwnBoosters("WILD_CARD", owned);
    // Coins and moves are kept to compare: the lesson must neither spend money nor let a tap
    // outside the hole play a card.
    const int coins = Manager::Get<CurrencyManager>()->coinsAmount;
    const std::string moves = game.Moves();
    if (owned) game.Press("Trowel");  // is put back for it
    Tutorials().Show(App::State<Content>().Get<TutorialObject>("tutorials/wild_card"));
    game.Wait(1);
    REQUIRE(Shown());
    game.Tap("9S").Wait(1);
    CHECK(game.Moves() == moves);  // the hole is elsewhere
    TestFinger{game.app}.Tap(Shown()->connector()->interactionPlace->Owner());
    game.Wait(4);
    // None is left in either round: the one owned was used, and with none owned there was nothing
    // to use and nothing was bought.
    CHECK(Manager::Get<BoosterManager>()->GetBoosterCount("WILD_CARD") == 0);
    CHECK(Manager::Get<CurrencyManager>()->coinsAmount == coins);
    CHECK(TheLevel().inputBlock() == BlockInputType::None);
    CHECK(Manager::Get<BoosterManager>()->nonUndoBoostersUsed == 0);
    game.Tap("9S").Wait(1);
    // 9S fits only on the wild card. With one played it leaves the board, 3 of 4 cards remain;
    // without one it stays.
    CHECK(TheLevel().boardCards.size() == (owned == 1 ? 3 : 4));
  }
}

TEST_CASE("a lesson's tool isn't counted, also when the player taps another one meanwhile") {
  Game game({.board = "8C under 7D, 9S, KH", .talon = "KD 2C 6H 2H"});
  OwnBoosters("SCISSORS", 1);
  Tutorials().Show(App::State<Content>().Get<TutorialObject>("tutorials/scissors"));
  game.Wait(1);
  REQUIRE(Shown());
  TestFinger{game.app}.Tap(Shown()->connector()->interactionPlace->Owner());
  // The other tool is pressed a second after the scissors were used, and the long wait at the end
  // lets everything run out before the counts are read.
  game.Wait(1).Press("Trowel").Wait(1).Tap("9S").Wait(6);
  CHECK(Manager::Get<BoosterManager>()->GetBoosterCount("SCISSORS") == 0);
  CHECK(Manager::Get<BoosterManager>()->nonUndoBoostersUsed == 0);
}

TEST_CASE("a new player sees a booster as soon as its tutorial shows it") {
  Game game({.board = "8C under 7D, 9S", .talon = "KD 2C 6H", .progress = 3});
  Booster& button = FindObject("Wild")->Get<Booster>();
  CHECK(button.Owner().IsActive());

  App::State<TutorialProgress>().isTeaching = true;
  // The button decides in Init whether it can be seen, so each change of the state before needs
  // another Init to take effect.
  button.Init();
  CHECK_FALSE(button.Owner().IsActive());
  Tutorials().Show(App::State<Content>().Get<TutorialObject>("tutorials/wild_card"));
  // No time passes between Show and this check: the button has to be there at once, since the
  // lesson points at it.
  CHECK(button.Owner().IsActive());

  game.manager().levelProgress = 8;  // he knows how to play
  // Teaching is still switched on; at a progress of 8 that no longer hides the button, at 3 it
  // did.
  button.Init();
  CHECK(button.Owner().IsActive());
}

TEST_CASE("a new player sees his coins from the second level on") {
  Game game({.board = "8C under 7D, 9S", .talon = "KD 2C 6H"});
  App::State<TutorialProgress>().isTeaching = true;
  for (const int progress : {0, 1}) {
    game.manager().levelProgress = progress;
    // The level is started anew for each progress, as the panel of the coins is set up with it:
    // hidden at 0, shown at 1.
    game.Start();
    const SceneObject& coins = *game.manager().minigameState->connector()->creditsPanelAnchor;
    CHECK(coins.IsActive() == (progress == 1));
  }
}

TEST_CASE("the can that is shown to a new player pours before the coins are his") {
  Garden garden;
  garden.app.Play(1);
  Tutorials().Show(App::State<Content>().Get<TutorialObject>("tutorials/watering"));
  garden.app.Play(2);
  REQUIRE(Shown());
  TestFinger{garden.app}.Tap(Shown()->connector()->interactionPlace->Owner());
  while (Shown()) garden.app.Play(0.02);
  // Counted from the moment the lesson has gone, which the loop above finds to within 0.02
  // seconds. Half a second later the 500 coins mustn't be there yet; three seconds after that they
  // must.
  garden.app.Play(0.5);
  CHECK(Coins() == 3000);
  garden.app.Play(3);
  CHECK(Coins() == 3500);
}

TEST_CASE("a lesson for the garden waits while the player goes from a popup into another") {
  Visitor visitor;
  // An offer that opened by itself would come between the popups and change the order tested here.
  EndOffers(visitor.server);
  Tutorials().Show(App::State<Content>().Get<TutorialObject>("tutorials/watering"));
  visitor.Open("MissionsStatState");
  visitor.Press("Panel/Play").Wait();
  // On the way from one popup to the next the garden isn't free, so the lesson mustn't slip in
  // between. It opens only after the second one is closed.
  CHECK(visitor.Place() == "StartGameState");
  visitor.Press("Panel/Close").Wait();
  CHECK(visitor.Place() == "TutorialState");
}

TEST_CASE("the back key leaves no screen in which a lesson is about to open") {
  const auto choose = [](const char* lesson) {
    Tutorials().Show(App::State<Content>().Get<TutorialObject>(lesson));
  };
  const auto pressBack = [] {
    App::State<Input>().Push({.kind = InputEvent::Kind::KeyDown, .key = SDLK_ESCAPE});
  };
  SUBCASE("not the notebook") {
    Visitor visitor;
    visitor.Open("NotebookState");
    choose("tutorials/watering");
    // The key comes before any frame has passed since the choice, so the lesson is chosen but not
    // yet open. If the notebook took the key, the lesson would lose the screen it was chosen in.
    pressBack();
    visitor.Wait(2);
    CHECK(visitor.Place() == "TutorialState");
    CHECK(TheScreens().IsStateInStack(NotebookState::type));
  }
  SUBCASE("but the notebook, when the lesson waits for the garden") {
    Visitor visitor;
    // Here the order is turned round: the lesson is chosen in the garden and waits there, so
    // closing the notebook is what lets it open.
    choose("tutorials/watering");
    visitor.Open("NotebookState").Wait(2);
    pressBack();
    visitor.Wait(2);
    CHECK(visitor.Place() == "TutorialState");
    CHECK_FALSE(TheScreens().IsStateInStack(NotebookState::type));
  }
  SUBCASE("and it pauses no level") {
    Game game({.board = "8C under 7D, 9S", .talon = "KD 2C 6H"});
    choose("tutorials/wild_card");
    pressBack();
    game.Wait(2);
    CHECK(Shown());
  }
}

TEST_CASE("a tutorial may require how the game stands") {
  Game game({.board = "8C under 7D, 9S", .talon = "KD 2C 6H"});
  // Read by the two requirements about errors in the table. The limit itself is still allowed: 3
  // misses fail a maximum of 2 and hold for 3.
  game.app.preferences().SetInt("NumberOfMissedCards", 3);
  const struct {
    const char* requirement;
    bool holds;
  } cases[] = {{R"("TutorialLevelRequirement": { "levelName": "test_noCheater_sc_blanky" })", true},
      {R"("TutorialNotThisLevelRequirement": { "levelName": "test_noCheater_sc_blanky" })", false},
      {R"("TutorialOnAnyOfThoseLevelsRequirement": { "levelNames": ["pond", "lake"] })", false},
      {R"("TutorialSpecialMechanicsRequirement": { "mechanicId": "es" })", true},
      {R"("TutorialSpecialMechanicsRequirement": { "mechanicId": "Cheater" })", false},
      {R"("TutorialIsMinigameRequirement": {})", true},
      {R"("TutorialWateringRequirement": {})", false},
      {R"("TutorialCardNumberRequirement": { "numberOfCards": 3 })", true},
      {R"("TutorialIsTalonEmptyRequirement": {})", false},
      {R"("TutorialIsWindCardOnPileRequirement": {})", false},
      {R"("TutorialNoMatchingCardRequirement": {})", false},
      {R"("TutorialNotWonRequirement": {})", true},
      {R"("TutorialIsWinningWithBoosterRequirement": { "boosterType": "Shovel" })", false},
      {R"("TutorialStreakRequirement": {})", false},
      {R"("TutorialNumberOfErrorsRequirement": { "maxNumberOfErrors": 2 })", false},
      {R"("TutorialNumberOfErrorsRequirement": { "maxNumberOfErrors": 3 })", true},
      {R"("TutorialNoMoneyRequirement": {})", false},
      {R"("TutorialQuestNumberRequirement": { "currentEpisodeName": "e1_gate" })", false}};
  for (const auto& [text, holds] : cases) {
    CAPTURE(std::string(text));
    std::unique_ptr<TutorialRequirementObject> requirement;
    // The only key of the object names the kind of requirement, and the pointer to the base
    // receives it. The answer is a field that TryToFulfillRequirement sets, so it has to be called
    // before reading.
    FromJson("{ " + std::string(text) + " }", "a test", requirement);
    requirement->TryToFulfillRequirement();
    CHECK(requirement->isRequirementFulfilled == holds);
  }
}

TEST_CASE("the words of each tutorial fit on Alice's paper, in all languages") {
  Garden garden;
  const SceneObject& layout = App::State<Content>()
                                  .Get<Template>("screens/Tutorial")
                                  .Instantiate(&Canvas::Named("Canvas").Owner());
  Text& words = layout.FindBelow<TutorialCloudScaler>()->Owner().At("Text")->Get<Text>();
  for (const auto language :
      {rules::LanguageId::English, rules::LanguageId::German, rules::LanguageId::Polish}) {
    Manager::Get<TranslationsManager>()->UpdateCurrentLanguage(language);
    garden.app.Play(1);  // they come from the server
    for (const Ref<TutorialObject>& tutorial : Tutorials().tutorials) {
      words.SetText(Translate(tutorial->tutorialTextKey));
      // Has to come after each new text and before measuring, as it fits the paper to the words
      // that are there now.
      layout.FindBelow<TutorialCloudScaler>()->Scale();
      CAPTURE(words.GetText());
      const Vec2 room = words.Get<Widget>().Size(), needed = words.Layout().Size();
      // A text without a space is a single word or a key that found no translation.
      CHECK(words.GetText().find(' ') != std::string::npos);
      CHECK(std::ranges::count(words.GetText(), '\n') <= 2);
      std::istringstream lines(words.GetText());
      std::vector<size_t> lengths;
      for (std::string line; std::getline(lines, line);) lengths.push_back(line.size());
      const auto [shortest, longest] = std::ranges::minmax(lengths);
      // Compared in bytes: 20 and 39 pass, 20 and 40 don't. A single line is compared with itself
      // and passes.
      CHECK(2 * shortest > longest);  // they look even, and no word is left alone
      // Half a unit is left for rounding in the layout.
      CHECK((needed.x <= room.x + 0.5f && needed.y <= room.y + 0.5f));
    }
  }
}

TEST_CASE("a hole lies between four dark bands, also at the screen's edge") {
  const Vec2 canvas(1280, 720);
  const auto inside =
      GenericTutorialMaskGenerator::CreateMask({590, 310, 100, 100}, {240, 240}, canvas);
  // The hole is the given place grown by 15 on each side: 590 - 15 = 575, 100 + 30 = 130. The
  // first and last band take the full width, the two between only the hole's height, so they cover
  // the rest without overlapping: 575 + 130 = 705, and 1280 - 705 = 575.
  CHECK(inside[0] == Rect{575, 295, 130, 130});
  CHECK(inside[1] == Rect{0, 0, 1280, 295});
  CHECK(inside[2] == Rect{0, 295, 575, 130});
  CHECK(inside[3] == Rect{705, 295, 575, 130});
  CHECK(inside[4] == Rect{0, 425, 1280, 295});

  const auto atEdge =
      GenericTutorialMaskGenerator::CreateMask({-50, 310, 100, 100}, {240, 240}, canvas);
  // The hole begins at -50 - 15 = -65, so the band on its left would have a width below zero. It
  // gets a width of 1 and lies off the screen instead.
  CHECK(atEdge[2] == Rect{-65, 295, 1, 130});
}

TEST_CASE("each special piece is explained in the first level that has one") {
  // Kept in a variable because the iterator below points into this text; the same goes for the
  // expression.
  const std::string order = *Folder(PROJECT_FOLDER "/content").Read("model/levelsInfo.json");
  const std::regex level(R"re("level\.order\.number\.\d+": "([^"]+)")re");
  std::set<std::string> known, explained;
  Garden garden;
  for (const Ref<TutorialObject>& tutorial : Tutorials().tutorials) {
    explained.insert(tutorial->ConnectedLevel());
  }
  // The levels come in the order in which the file lists them, not sorted by number, so "first"
  // means first in the file.
  for (std::sregex_iterator found(order.begin(), order.end(), level), end; found != end; ++found) {
    const std::string name = (*found)[1];
    Manager::Get<SpecialMechanicsManager>()->CheckUsedMechanics(name);
    // Goes through the values 0 to 11 of GameMechanic; a further one is checked only if this bound
    // grows with the enum.
    for (int i = 0; i < 12; ++i) {
      const auto mechanic = static_cast<GameMechanic>(i);
      if (!Manager::Get<SpecialMechanicsManager>()->HasMechanic(mechanic)) continue;
      // Only the first level with a piece has to explain it; later ones are passed over. It counts
      // as explained when some tutorial is connected to that level.
      if (!known.insert(std::to_string(i)).second) continue;
      CAPTURE(name);
      CHECK(explained.contains(name));
    }
  }
}
