/*
 * Checks how the goals of a competition collect points and turn them into a score. The cases find
 * goals by id in one shared set, which Begin ties to a named competition, and then play small
 * boards or raise the reward events themselves.
 */
#include "engine/Preferences.h"
#include "game/Game.h"
#include "game/LevelEvents.h"
#include "liveops/TournamentScoreConfig.h"
#include "mechanics/StreakManager.h"

static AllTournamentScoreConfigs& Goals() {
  return App::State<Content>().Get<AllTournamentScoreConfigs>("goals/All");
}

TEST_CASE("goals count cards of their colour, and an undo takes back what it undoes") {
  Game game({.board = "2S, 9C under 6D, 7C", .talon = "8S 8C 5S", .undos = 9});
  Goals().Begin("cup");
  const Ref<TournamentScoreConfig> black = Goals().Find("BLACKCARDS"),
                                   red = Goals().Find("REDCARDS");

  game.Tap("6D").Tap("7C");
  CHECK(red->points() == 1);
  CHECK(black->points() == 1);
  game.Undo();
  CHECK(black->points() == 0);

  game.Draw();  // a black card that doesn't lie on the board
  CHECK(black->points() == 0);
  game.Undo();
  CHECK(black->points() == 0);
  CHECK(red->points() == 1);
}

TEST_CASE("who takes back a move takes back every card that has counted, and no other") {
  Game game({.board = "~7S, 7C, 2S, 4S, QD under KH",
      .talon = "KD 8H 6H",
      .undos = 9,
      .pieces = {"rope 7C 2S"}});
  Goals().Begin("cup");
  const Ref<TournamentScoreConfig> black = Goals().Find("BLACKCARDS");
  // Starts above zero, so that a point taken away by mistake would show.
  black->SetPoints(5);
  game.Wait(1).Tap("7S").Wait(2).Undo().Wait(2);  // it has only lost its vine
  CHECK(black->points() == 5);
  // The rope ties 7C to 2S, so one tap plays two black cards, and the undo has to take back both.
  game.Tap("7C").Wait(2);
  CHECK(black->points() == 5 + 2);
  game.Undo().Wait(2);
  CHECK(black->points() == 5);
}

TEST_CASE("a goal scores with its multiplier, after the levels that it is meant for") {
  Game game({.board = "2S", .talon = "5S"});
  const Ref<TournamentScoreConfig> levels = Goals().Find("LEVELS"),
                                   streaks = Goals().Find("STREAK");
  levels->Multiplier = 3;
  // A won level scores by itself, 1 x 3; the streaks' points are multiplied, 2 x 5 = 10. Both give
  // 0 when the argument is false.
  CHECK(levels->GetTotalScore(true) == 3);
  CHECK(levels->GetTotalScore(false) == 0);

  streaks->Multiplier = 5;
  streaks->SetPoints(2);
  CHECK(streaks->GetTotalScore(true) == 10);
  CHECK(streaks->GetTotalScore(false) == 0);
}

TEST_CASE("a new competition counts from nothing, one that is announced again goes on") {
  Game game({.board = "2S under 6C", .talon = "5S"});
  Goals().Begin("first cup");
  game.Tap("6C");
  // The same name keeps the point for 6C; another name starts at 0.
  Goals().Begin("first cup");
  CHECK(Goals().Find("BLACKCARDS")->points() == 1);
  Goals().Begin("second cup");
  CHECK(Goals().Find("BLACKCARDS")->points() == 0);
}

TEST_CASE("a wild card counts until it is taken back, also when its reward was paid meanwhile") {
  Game game({.board = "2S", .talon = "5S"});
  Goals().Begin("cup");
  const Ref<TournamentScoreConfig> wildCards = Goals().Find("WILDCARDS");
  Content& content = App::State<Content>();

  auto& received = content.Get<RewardReceivedEvent>("events/RewardReceived");
  received.received = content.Get<Reward>("streaks/WildCard");
  received.Raise();
  CHECK(wildCards->points() == 1);

  auto& unreceived = content.Get<RewardUnreceivedEvent>("events/RewardUnreceived");
  // With a reward attached, the event concerns one that was never counted, so the point stays.
  // Null means that it was already paid, and the point goes.
  unreceived.unreceivedId = "WILD_CARD";
  unreceived.unreceived = received.received;  // another one, which hadn't come yet
  unreceived.Raise();
  CHECK(wildCards->points() == 1);
  unreceived.unreceived = nullptr;
  unreceived.Raise();
  CHECK(wildCards->points() == 0);
}
