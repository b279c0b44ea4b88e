/*
 * Checks the map of levels, wheels and gate against a player's progress, and what winning a level
 * changes on it. Walker sets up a player whose levels each take a single tap; Know writes progress
 * and packed stars to the server and the running game and asks for the saga again, and Map turns
 * the resulting nodes into one line of text to compare. The SagaManager is shared, so a test that
 * needs certain wheel levels sets them there before it calls Know. Other tests win levels through
 * the real screens and watch the stars, the events and the selected level.
 */
#include "engine/ScrollView.h"
#include "engine/Text.h"
#include "game/Game.h"
#include "game/LevelEvents.h"
#include "game/Visitor.h"
#include "liveops/LeaguesManager.h"
#include "liveops/TournamentScoreConfig.h"
#include "player/LeagueStanding.h"
#include "server/Subject.h"
#include "story/SagaManager.h"
#include "story/saga/SagaMapElementIcon.h"

namespace {

SagaManager& Saga() { return *Manager::Get<SagaManager>(); }

// A player in a game of so many levels, all of them a card that fits at once.
struct Walker : Visitor {
  explicit Walker(int levels) : Visitor(ContentWith(levels)) {
    TakePresents(server);
    EndOffers(server);
  }

  // Static because it runs before the Visitor base exists: its result is the argument of the
  // base's constructor.
  static Texts ContentWith(int levels) {
    // The switch for the saga stands first so that each level can begin with a comma. Two levels
    // give "saga.enabled", "level.order.number.1" and "level.order.number.2", and the brace is
    // closed on return.
    std::string order = R"({ "saga.enabled": 1)";
    for (int level = 1; level <= levels; ++level) {
      order += ", \"level.order.number." + std::to_string(level) + "\": \"pond_noCheater\"";
    }
    return {{"levels/pond_noCheater.json", LevelFile({.board = "8C", .talon = "KD 9H"})},
        {"model/levelsInfo.json", order + " }"}};
  }

  // Who has won so many levels; their stars are packed as the server keeps them.
  Walker& Know(int won, std::vector<int32_t> grading = {}) {
    // Each level has two bits, counted from bit 2 for the first one: 0b11'01'00 gives level 1 one
    // star and level 2 three.
    server.server().LetHappen(1, [&](Turn& turn) {
      turn.player.mutable_progress()->set_levelprogress(won);
      turn.player.mutable_stars()->mutable_grading()->Assign(grading.begin(), grading.end());
    });
    // The game holds a progress of its own besides the server's. Both must agree before the saga
    // is asked for; the wait leaves time for the answer.
    TheLevel().levelProgress = won;
    Saga().AskForSaga();
    Wait(0.2);
    return *this;
  }

  // The map from the first level up: "1*** (o) 2 [3] |gate|". Locked levels stand in brackets, a
  // wheel is (o) when it was spun, (!) when it can be and (-) before; the newest level has a dot.
  std::string Map() {
    std::string map;
    // The nodes are stored from the top of the map down, so the walk from the back begins at level
    // 1. Their level numbers count from zero.
    for (int i = static_cast<int>(Saga().sagaNodes.size()) - 1; i >= 0; --i) {
      const SagaNode& node = Saga().sagaNodes[i];
      const std::string number = std::to_string(node.levelNumber + 1);
      if (!map.empty()) map += " ";
      switch (node.sagaNodeType) {
        case SagaNodeType::Wheel:
          // The letters follow the values of wheelLockedType: 0 is spun, 1 not yet reached, 2
          // ready. Whoever reorders that enum has to reorder this text.
          map += std::string("(") + "o-!"[static_cast<int>(node.wheelLockedType)] + ")";
          break;
        case SagaNodeType::LevelLocked: map += "[" + number + "]"; break;
        case SagaNodeType::LevelUnlocked: map += number + std::string(node.stars, '*'); break;
        case SagaNodeType::Masters: map += "gate"; break;
      }
      if (i == Saga().topSagaNodeIndex) map += ".";
    }
    return map;
  }
};

}  // namespace

TEST_CASE("levels, wheels and the gate stand on the map where progress and gradings say") {
  Walker player(4);
  // A wheel level of n puts a wheel behind the nth level: {1, 3, 9, 10} shows one after 1 and one
  // after 3, while 9 and 10 lie beyond this map. A number given three times makes three wheels in
  // a row. Behind four levels the gate takes the fifth place, which is why [6] follows it.
  const struct {
    int won;
    std::vector<int32_t> grading;
    std::vector<int> wheels;
    const char* map;
  } cases[] = {
      {0, {}, {9, 10}, "1. [2] [3] [4] gate [6]"},
      {2, {0b1110}, {9, 10}, "1*** 2 3. [4] gate [6]"},  // the lowest two bits are nobody's
      {3, {0b11'10'01'00}, {1, 3, 9, 10}, "1* (o) 2** 3*** (o) 4. gate [6]"},
      {1, {}, {1, 3, 9, 10}, "1 (o) 2. [3] (-) [4] gate [6]"},
      {1, {}, {2, 2, 2, 9, 10}, "1 2. (-) (-) (-) [3] [4] gate"},
      {4, {}, {9, 10}, "1 2 3 4 gate. [6]"},
  };
  for (const auto& expected : cases) {
    CAPTURE(expected.map);
    Saga().wheelLevels = expected.wheels;
    player.Know(expected.won, expected.grading);
    CHECK(player.Map() == expected.map);
  }

  Saga().wheelLevels = {};
  player.Know(0);
  CHECK(player.app.logger->TakeErrors().size() == 4);  // one a level
}

TEST_CASE("a won level opens the way, and any that was won before can be played again") {
  Walker player(6);
  Saga().wheelLevels = {3, 9, 10};
  player.Know(2, {0b11'01'00});
  OwnCoins(5000);
  // Needs the start panel to be open. The only card on the board fits right away, so one tap wins;
  // the waits cover the dealing and the way to the win screen.
  const auto play = [&] {
    player.Press("Panel/Start Game").Wait(7);
    REQUIRE(player.Place() == "MinigameState");
    TestFinger{player.app}.Tap(TheLevel().boardCards.at(0)->Owner());
    player.Wait(10);
    REQUIRE(player.Place() == "WinGameState");
  };

  player.Press("Below/PlayButton");
  CHECK(player.At("Panel/Sign/Label").Get<Text>().GetText() == "Level 3");
  play();
  CHECK(player.Map().starts_with("1* 2*** 3 (!) 4. [5]"));  // its stars count when they are saved
  player.Press("Panel/Continue").Wait(3);
  // One further in the list is one lower on the map: +1 is the wheel, +2 the level just won. Its
  // stars are read from the node, so the line below is about the places.
  const int stars = Saga().sagaNodes[Saga().topSagaNodeIndex + 2].stars;
  CHECK(player.Map() == "1* 2*** 3" + std::string(stars, '*') + " (!) 4. [5] [6] gate");
  CHECK(TheLevel().levelProgress == 3);
  // Tells the saga that the wheel is done with, without turning one.
  Saga().OnWheelSpinFinished();

  // Back to the first one: it pays, but the garden gets no star, and the way ahead stays.
  const int gardenStars = Manager::Get<CurrencyManager>()->starsAmount;
  player.Press("Below/PlayButton");
  player.At("Saga Map/Window").Get<ScrollView>().SetVerticalPosition(0);
  player.Wait(0.1);
  // An icon's level counts from zero, so 0 is the one whose sign says "Level 1".
  for (const auto& icon : player.Layout().FindAllBelow<SagaUnlockedMapElementIcon>()) {
    if (icon->Level() == 0) TestFinger{player.app}.Tap(icon->Owner());
  }
  player.Wait();
  CHECK(player.At("Panel/Sign/Label").Get<Text>().GetText() == "Level 1");
  play();
  player.Press("Panel/Continue").Wait(3);
  CHECK(Manager::Get<CurrencyManager>()->starsAmount == gardenStars);
  CHECK(TheLevel().levelProgress == 3);
  CHECK(Saga().selectedLevel() == 1);
  CHECK(!Saga().IsOnTopOfSaga());
}

// How often a win's new stars are told, and how many it were.
class StarsHeard : public Component, public IGameEventListener {
  COMPONENT(StarsHeard, Component)

 public:
  // Throws std::bad_cast for an event of another type, so it may be registered with StarsObtained
  // alone.
  void OnEventRaised(GameEvent& sender) override {
    ++times;
    amount = dynamic_cast<StarsObtainedEvent&>(sender).amount;
  }
  int times = 0, amount = 0;
};
DESCRIBE(StarsHeard)

// That fly out of the won level's window.
static int FlyingStars(const SceneObject& within = WorldRoot()) {
  // The count stops at a holder of this name: its children are the stars, and nothing below them
  // is searched. Without such a holder the sum is 0.
  if (within.name == "Won Stars") return static_cast<int>(within.Children().size());
  int stars = 0;
  for (const auto& child : within.Children()) stars += FlyingStars(*child);
  return stars;
}

TEST_CASE("a league and a mission get the stars of a level once") {
  Walker player(6);
  TheLeagues().SetEnabled(false);  // it would say that there is no league
  App::State<LeagueStanding>().collectsStars = true;
  StarsHeard& heard = player.app.Make<StarsHeard>();
  App::State<Content>().Get<GameEvent>("events/StarsObtained").RegisterListener(heard);
  const struct {
    int starsBefore;
    bool areNew;
  } cases[] = {{0, true}, {3, false}};
  for (const auto& [starsBefore, areNew] : cases) {
    CAPTURE(starsBefore);
    // Shifted past the two unused bits into the first level's place: 3 << 2 is 0b1100. Calling
    // Know again also puts the progress back to 2 for the second round.
    player.Know(2, {starsBefore << 2});
    Saga().SetCurrentSagaNode({SagaNodeType::LevelUnlocked, 0});
    player.Press("Below/PlayButton").Press("Panel/Start Game").Wait(7);
    // Cleared just before the winning tap, so that only this win is counted.
    heard.times = 0;
    TestFinger{player.app}.Tap(TheLevel().boardCards.at(0)->Owner());
    player.Wait(10);
    REQUIRE(player.Place() == "WinGameState");
    CHECK(heard.times == 1);
    // The event comes once even if no star is new; its amount then is 0.
    CHECK((heard.amount > 0) == areNew);

    player.Tap("Panel/Continue");
    // Looks every 0.02 seconds, for two seconds at most, to catch the stars in the air just after
    // the window has gone.
    for (int i = 0; i < 100 && player.Place() == "WinGameState"; ++i) player.Wait(0.02);
    CHECK((FlyingStars() > 0) == areNew);
    player.Wait(4);
  }
}

TEST_CASE("a level is won again with fewer stars, and keeps those that it had") {
  Walker player(6);
  player.Know(3, {0b11'00});
  Saga().SetCurrentSagaNode({SagaNodeType::LevelUnlocked, 0});
  // Two stars after three: the difference stays at 0 instead of falling to -1.
  Saga().UpdateSagaNode(2);
  CHECK(Saga().currentStarsDifference == 0);
  CHECK(Saga().previouslyCollectedStars == 3);
  for (const char* goal : {"STARS", "KEYS"}) {  // who has all of it can't win it once more
    const auto& goals = App::State<Content>().Get<AllTournamentScoreConfigs>("goals/All");
    CHECK(goals.Find(goal)->GetTotalScore(true) == 0);
  }
  Saga().UpdateSagaAfterTrueWin();
  CHECK(player.Map().starts_with("1*** 2 3 4. "));
}

TEST_CASE("who has won all levels stands at the gate, and plays old ones") {
  Walker player(4);
  // Both numbers lie beyond the four levels, so no wheel stands on the way to the gate.
  Saga().wheelLevels = {9, 10};
  player.Know(4).Press("Below/PlayButton");
  CHECK(player.At("Panel/Sign/Label").Get<Text>().GetText() == "Masters");
  // There is no level to start at the gate; a popup answers, and accepting it leads back to the
  // start panel.
  player.Press("Panel/Start Game");
  CHECK(player.Place() == "GenericPopupState");
  player.Press("Panel/Buttons/Accept");
  REQUIRE(player.Place() == "StartGameState");

  for (const auto& icon : player.Layout().FindAllBelow<SagaUnlockedMapElementIcon>()) {
    if (icon->Level() == 3) TestFinger{player.app}.Tap(icon->Owner());
  }
  player.Wait().Press("Panel/Start Game").Wait(5);
  CHECK(player.Place() == "MinigameState");
  // The running level counts from one, the icon tapped above from zero.
  CHECK(TheLevel().levelNumber == 4);
}
