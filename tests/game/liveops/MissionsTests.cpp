/*
 * Hands missions to the client as the server would and checks how their points are counted, taken
 * back, paid and shown. Mission builds a valid message, which a case may spoil or extend before it
 * goes to OnMissionAvailable; EndMissions keeps the server's own missions out of the way. Points
 * then come from cards played on a small board, from raised events or from IncrementScore. The
 * cases with a Game look at the counting, those with a Visitor at the screens that follow.
 */
#include <set>

#include "engine/Text.h"
#include "engine/Widget.h"
#include "game/Game.h"
#include "game/Visitor.h"
#include "game/economy/Purchases.h"
#include "liveops/MissionConfig.h"
#include "liveops/MissionsManager.h"
#include "mechanics/StreakManager.h"
#include "model/TranslationsManager.h"
#include "protocol/Messages.h"

namespace {

MissionsManager& Missions() { return *Manager::Get<MissionsManager>(); }

// The reward types and amounts are parallel lists and need equally many entries, here one each.
// The sequence number starts at 0 within a series: the same message again tells of the same
// mission, a higher number of a later one.
messages::MissionAvailable Mission(messages::MissionsType type, int goal, int sequenceNr = 0) {
  messages::MissionAvailable push;
  push.set_type(type);
  push.set_goal(goal);
  push.set_seqnr(sequenceNr);
  push.set_time(3600);
  push.set_rewardtypes("UNDO");
  push.set_rewardamounts("1");
  return push;
}

// The server has no mission of its own, so that it doesn't go on to the next one.
void EndMissions(SoloServer& server) {
  server.server().LetHappen(1, [](Turn& turn) { turn.player.mutable_missions()->set_number(99); });
}

// What the server hears of each step.
std::shared_ptr<std::string> StepsOf(SoloServer& server) {
  // The string is shared because the server keeps the lambda after this function has returned. It
  // replaces an earlier log and collects only what comes from now on. A space follows each step,
  // so the expected texts end with one.
  auto steps = std::make_shared<std::string>();
  server.log = [steps](const std::string& line) {
    const std::string message = "> MissionStep ";
    const size_t at = line.find(message);
    if (at != line.npos) *steps += line.substr(at + message.size()) + " ";
  };
  return steps;
}

}  // namespace

TEST_CASE("each step of a mission is told to the server, until its goal is reached") {
  Game game({.board = "5C, 4D, 3S, 2S, KH", .talon = "9H 6H", .undos = 9});
  EndMissions(game.server);
  const auto steps = StepsOf(game.server);
  Missions().OnMissionAvailable(Mission(messages::MATCH_BLACK, 2));
  // 5C counts, is taken back and counts again; 4D is red and sends nothing; 3S reaches the goal of
  // 2. 2S is black too, but sends no step any more and leaves the points at 2.
  game.Tap("5C").Undo().Tap("5C").Tap("4D").Tap("3S").Tap("2S").Wait(1);
  CHECK(*steps == R"({"delta":1} {"delta":-1} {"delta":1} {"delta":1} )");
  CHECK(Missions().currentMission->points() == 2);
}

TEST_CASE("a wind and a streak are undone while missions count what they brought") {
  for (const auto type : {messages::MATCH_BLACK, messages::MATCH_RED, messages::GET_WC}) {
    CAPTURE(type);
    Game game({.board = "5C, 4D, 3S, 2S, KH, KD, KC", .talon = "9H 8H 6H", .undos = 9});
    EndMissions(game.server);
    // A goal of 50 is out of reach here, so the mission can't be completed and stop counting
    // halfway.
    Missions().OnMissionAvailable(Mission(type, 50));
    game.Draw();
    App::State<Content>().Get<Reward>("rewards/Wind").ClaimReward(1, false);
    // The talon's last card, 6H, opens the pile, and the draw has put 8H on it. This undo takes
    // back just the wind, so both cards have to remain; the next one takes back the draw.
    game.Wait(4).Undo().Wait(2);
    CHECK(game.Pile() == "6H 8H");

    StreakManager& streaks = *Manager::Get<StreakManager>();
    game.Undo().Wait(2).Tap("5C").Tap("4D").Tap("3S").Tap("2S").Wait(3);
    const int reached = Missions().currentMission->points();
    const int streak = streaks.currentStreakValue;
    game.Undo().Wait(2);
    CHECK(game.Pile() == "6H 5C 4D 3S");
    CHECK(streaks.currentStreakValue == streak - 1);
    // The undone card is 2S, so only the mission for black cards loses a point: the comparison is
    // subtracted as 1 for that type and as 0 for the two others.
    CHECK(Missions().currentMission->points() == reached - (type == messages::MATCH_BLACK));
  }
}

TEST_CASE("a complete mission pays once, and the next one counts") {
  Visitor visitor;
  TakePresents(visitor.server);
  EndOffers(visitor.server);
  WinLevels(12);
  // Empties the player's record of missions after his twelve wins, so that the server starts with
  // the first one again.
  visitor.server.server().LetHappen(1, [](Turn& turn) { turn.player.mutable_missions()->Clear(); });
  visitor.Wait(3);
  REQUIRE(visitor.Place() == "MissionsStatState");
  CHECK(Label(visitor, "Panel/Mission/Points") == "0 / 3");
  visitor.Press("Panel/OK");

  const MissionConfig& first = *Missions().currentMission;
  BoosterManager& boosters = *Manager::Get<BoosterManager>();
  const int undos = boosters.GetBoosterCount("UNDO");
  const int entries = TheLevel().freeEntries;
  // Three events reach the goal of 3 without playing any levels.
  for (int wins = 0; wins < 3; ++wins)
    App::State<Content>().Get<GameEvent>("events/LevelWon").Raise();
  visitor.Wait();
  REQUIRE(visitor.Place() == "MissionsRewardState");
  // Two hits on the button, yet the undo and the free entry below may each rise by one only.
  visitor.Tap("Panel/Collect").Press("Panel/Collect").Wait(2);
  CHECK(boosters.GetBoosterCount("UNDO") == undos + 1);
  CHECK(TheLevel().freeEntries == entries + 1);

  REQUIRE(visitor.Place() == "MissionsStatState");
  // Compares the objects themselves: the next mission has to be a new one that starts at 0, not
  // the first with another goal.
  CHECK(Missions().currentMission != Ref(first));
  CHECK(Label(visitor, "Panel/Mission/Points") == "0 / 30");
  visitor.Press("Panel/OK");
  Missions().currentMission->IncrementScore();
  CHECK(Missions().currentMission->points() == 1);
}

TEST_CASE("a mission that was done in time pays, also when the server says so later") {
  for (const bool isDone : {true, false}) {
    Visitor visitor;
    TakePresents(visitor.server);
    EndOffers(visitor.server);
    EndMissions(visitor.server);
    messages::MissionAvailable mission = Mission(messages::STREAK, 1);
    // So short that it is over after the Wait(3) below. A point made before that still earns the
    // reward.
    mission.set_time(3);
    Missions().OnMissionAvailable(mission);
    visitor.Wait().Press("Panel/OK");
    if (isDone) Missions().currentMission->IncrementScore();
    visitor.Wait(3);
    CHECK(!Missions().showMissionPanel());
    // The mission with the next number brings up what is still owed: the reward if the former one
    // was done, otherwise the new mission's own panel.
    Missions().OnMissionAvailable(Mission(messages::STARS, 3, 1));
    visitor.Wait();
    CHECK(visitor.Place() == (isDone ? "MissionsRewardState" : "MissionsStatState"));
  }
}

TEST_CASE("a mission that was done pays, also when none follows it") {
  Visitor visitor;
  TakePresents(visitor.server);
  EndOffers(visitor.server);
  EndMissions(visitor.server);
  Missions().OnMissionAvailable(Mission(messages::STREAK, 1));
  visitor.Wait().Press("Panel/OK");
  Missions().currentMission->IncrementScore();
  // NONE says that no further mission follows. It must not take away the reward of the one that is
  // done.
  Missions().OnMissionAvailable(Mission(messages::NONE, 0));
  visitor.Wait();
  CHECK(visitor.Place() == "MissionsRewardState");
}

TEST_CASE("a mission that is told of again wasn't paid, and counts anew") {
  Visitor visitor;
  TakePresents(visitor.server);
  EndOffers(visitor.server);
  EndMissions(visitor.server);
  Missions().OnMissionAvailable(Mission(messages::STREAK, 1));
  visitor.Wait().Press("Panel/OK");
  Missions().currentMission->IncrementScore();
  // The same message again means that the server doesn't know of the completion. The reward is
  // dropped and the client stays in the garden, with a fresh mission at 0 points.
  Missions().OnMissionAvailable(Mission(messages::STREAK, 1));
  visitor.Wait();
  CHECK(visitor.Place() == "MainHubState");
  // Raised as an event rather than by IncrementScore, to show that the fresh mission is listening,
  // and that the former one doesn't add to it.
  App::State<Content>().Get<GameEvent>("events/StreakFull").Raise();
  CHECK(Missions().currentMission->points() == 1);
}

TEST_CASE("the missions of a story count, also while its pictures are missing") {
  Visitor visitor;
  TakePresents(visitor.server);
  EndOffers(visitor.server);
  EndMissions(visitor.server);
  for (const int number : {0, 1}) {
    messages::MissionAvailable push = Mission(messages::STREAK, 1, number);
    // The second name has no picture. Counting must not depend on whether the look of the story
    // can be loaded.
    push.mutable_visualconfig()->set_graphicelementsnames("comic_1@nobody_drew_it");
    Missions().OnMissionAvailable(push);
    visitor.Wait(2);
    // The first mission was completed by its single point, so its reward has to be collected
    // before the second one can be played.
    if (number > 0) visitor.Press("Panel/Collect").Wait(2);
    App::State<Content>().Get<GameEvent>("events/StreakFull").Raise();
    CHECK(Missions().currentMission->points() == 1);
  }
  // Takes whatever was logged about the pictures without checking it, as the case is about the
  // points.
  visitor.app.logger->TakeErrors();
}

TEST_CASE("an unfinished mission counts no more when another one takes its place") {
  Game game({.board = "5C, 4D, 3S, KH", .talon = "9H 6H"});
  Missions().OnMissionAvailable(Mission(messages::MATCH_BLACK, 9));
  const Ref<MissionConfig> former = Missions().currentMission;
  Missions().OnMissionAvailable(Mission(messages::MATCH_RED, 9));
  const auto steps = StepsOf(game.server);
  // The black 5C would have counted for the former mission, the red 4D counts for the new one. So
  // there is one step, and the former mission stays at 0.
  game.Tap("5C").Tap("4D").Wait(1);
  CHECK(former->points() == 0);
  CHECK(Missions().currentMission->points() == 1);
  CHECK(*steps == R"({"delta":1} )");
}

TEST_CASE(
    "a puzzle shows the pieces that are won, and the garden works after a look at the level") {
  Visitor visitor;
  EndOffers(visitor.server);
  // Number 2 means that the missions 0 and 1 are done, so pieces 1 and 2 of the four are shown and
  // 3 and 4 are not.
  messages::MissionAvailable push = Mission(messages::STREAK, 5, 2);
  messages::MissionAvailable::VisualConfig& look = *push.mutable_visualconfig();
  look.set_type(messages::PUZZLE_HORIZONTAL);
  look.set_graphicelementsnames("pond_1@pond_2@pond_3@pond_4");
  look.set_ribbonshape("ribbon");
  Missions().OnMissionAvailable(push);
  visitor.Wait(2);
  REQUIRE(visitor.Place() == "VisualMissionStatsState");

  const std::string pieces = "Panel/Stage/Puzzle/Horizontal 4/";
  for (const int piece : {1, 2, 3, 4}) {
    CHECK(visitor.At(pieces + std::to_string(piece)).IsActive() == (piece <= 2));
  }
  visitor.Press("Panel/Play");
  REQUIRE(visitor.Place() == "StartGameState");
  visitor.Press("Panel/Close");
  REQUIRE(visitor.Place() == "MainHubState");
  visitor.Press("Below/PlayButton");
  CHECK(visitor.Place() == "StartGameState");
}

TEST_CASE("who has won every level is told so, and can leave his mission") {
  // There are two levels and the second has no content. With a progress of 1 the player has won
  // the first and has nothing left to play.
  Visitor visitor({{"model/levelsInfo.json",
      R"({ "level.order.number.1": "tut0_noCheater", "level.order.number.2": "to_be_drawn" })"}});
  EndOffers(visitor.server);
  TheLevel().levelProgress = 1;
  Missions().OnMissionAvailable(Mission(messages::STREAK, 5));
  visitor.Wait();
  // Goes round twice, so that the popup can be opened again after it has led back to the mission.
  for (int times = 0; times < 2; ++times) {
    visitor.Press("Panel/Play");
    REQUIRE(visitor.Place() == "GenericPopupState");
    visitor.Press("Panel/Buttons/Accept");
    REQUIRE(visitor.Place() == "MissionsStatState");
  }
  visitor.Press("Panel/OK");
  CHECK(visitor.Place() == "MainHubState");
}

TEST_CASE("what the server says of a mission has to make sense") {
  Visitor visitor;
  messages::MissionAvailable withoutGoal = Mission(messages::STREAK, 0);
  messages::MissionAvailable torn = Mission(messages::STREAK, 5);
  torn.set_rewardamounts("1@2");
  // A number outside the known types, as a later server might send it.
  const messages::MissionAvailable ofLaterGame =
      Mission(static_cast<messages::MissionsType>(99), 5);
  for (const auto& push : {withoutGoal, torn, ofLaterGame}) {
    Missions().OnMissionAvailable(push);
    CHECK(!Missions().currentMission);
    CHECK(!Missions().showMissionPanel());
  }
  // Only the message with one type and two amounts is logged; the two others are passed over
  // silently.
  CHECK(visitor.app.logger->TakeErrors().size() == 1);  // of the lists that don't fit together
}

TEST_CASE("every mission and every story has room for its texts, in all languages") {
  Visitor visitor;
  EndOffers(visitor.server);
  std::vector<messages::MissionAvailable> pushes;
  visitor.server.server().LetHappen(1, [&](Turn& turn) {
    for (const auto& series : turn.content.settings.missions().series()) {
      // Goes one past the last mission on purpose: that extra message has the type NONE and brings
      // up what a series shows at its end.
      for (int number = 0; number <= series.missions_size(); ++number) {
        const bool isOver = number == series.missions_size();
        auto push = Mission(isOver ? messages::NONE : series.missions(number).type(), 100, number);
        if (series.has_look()) *push.mutable_visualconfig() = series.look();
        pushes.push_back(push);
      }
    }
  });

  std::set<std::string> tooLong;
  for (const auto language :
      {rules::LanguageId::English, rules::LanguageId::German, rules::LanguageId::Polish}) {
    Manager::Get<TranslationsManager>()->SetLanguage(language);
    visitor.Wait();
    for (const messages::MissionAvailable& push : pushes) {
      // Each series starts at number 0, so what the client remembers of the former series is
      // cleared there. The current mission is dropped before every message, so that no reward
      // comes up in between.
      if (push.seqnr() == 0) Missions().ResetContext();
      Missions().currentMission = nullptr;
      Missions().OnMissionAvailable(push);
      visitor.Wait(0.1);
      // Without an open panel the loop would measure the garden's texts and find nothing wrong.
      REQUIRE(visitor.Place() != "MainHubState");
      for (const Ref<Text>& text : FindAllInWorld<Text>()) {
        const Vec2 room = text->Get<Widget>().Size(), needed = text->Layout().Size();
        // A size of zero sets no limit. Otherwise one unit of overhang is allowed in each
        // direction: a room 200 wide takes a text of 201, but not of 202.
        const bool fits = room == Vec2(0) || (needed.x <= room.x + 1 && needed.y <= room.y + 1);
        if (!fits) tooLong.insert(text->GetText());
      }
      TheScreens().PopState();
      visitor.Wait(0.1);
    }
  }
  // Reports every text that is too long, once each, instead of stopping at the first.
  for (const std::string& text : tooLong) FAIL_CHECK(text);
}
