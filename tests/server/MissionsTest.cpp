/*
 * Follows one player through series of timed missions. Progress makes her eligible, steps add
 * points, and a reached goal pays and leads to the next mission or, after the last one, to a
 * pause. Tasks supplies the content and the running server, and FirstTask goes on until the first
 * mission has begun. The tests move the clock past the limits and log in again to see what the
 * server has kept.
 */
#include "server/TestServer.h"

namespace {

struct Tasks : TestServer {
  Tasks() {
    std::ofstream(folder.path / "content/server.json") << R"({"missions": {
      "fromLevel": 1, "pauseSeconds": 50, "series": [
        {"look": {"type": "MAP", "graphicElementsNames": "a@b"}, "missions": [
          {"type": "MATCH_BLACK", "goal": 2, "seconds": 100, "rewards": [{"id": "CURRENCY", "amount": 500}]},
          {"type": "STARS", "goal": 9, "seconds": 200, "rewards": [{"id": "UNDO", "amount": 1}]}]},
        {"missions": [{"type": "LEVELS", "goal": 1, "seconds": 100}]}]}})";
    Start();
  }
};

// Anna has won a level, and her first mission has begun.
struct FirstTask : Tasks {
  // Progress comes first, because a visit to the garden without a won level starts no mission.
  FirstTask() {
    anna.Ask("MiniGameProgressRequest", R"({"progress":1})");
    anna.ReachGarden();
  }
  // Initialised after the base class and before the constructor's body, so the server already runs
  // when she connects, and she exists when the body uses her.
  TestPlayer anna{*this};
};

}  // namespace

TEST_CASE("missions follow each other, and each pays once") {
  Tasks tasks;
  TestPlayer anna(tasks);
  anna.ReachGarden();
  CHECK(anna.pushes.empty());  // not yet

  anna.Ask("MiniGameProgressRequest", R"({"progress":1})");
  tasks.server->TimeHasPassed();
  anna.Ask("Ping");
  auto mission = anna.LastPush<messages::MissionAvailable>();
  CHECK(mission.type() == messages::MATCH_BLACK);
  CHECK(mission.time() == 100);
  CHECK(mission.visualconfig().graphicelementsnames() == "a@b");

  anna.pushes.clear();
  // The points go 1, 0, 1 and stay below the goal of 2. If the negative step were ignored, the
  // third would already finish the mission.
  for (const int delta : {1, -1, 1}) {
    CHECK(anna.Ask("MissionStep", R"({"delta":)" + std::to_string(delta) + "}") == "Ping {}");
    CHECK(anna.pushes.empty());
  }
  anna.Ask("MissionStep", R"({"delta":1})");
  CHECK(anna.Coins() == 500);
  mission = anna.LastPush<messages::MissionAvailable>();
  CHECK(mission.type() == messages::STARS);
  CHECK(mission.seqnr() == 1);

  anna.Ask("NextBatchRequest");  // too early
  anna.Ask("MissionStep", R"({"delta":3})");
  anna.StartGame();
  anna.ReachGarden();
  // The early NextBatchRequest has changed nothing: the same mission goes on with its points.
  CHECK(anna.LastPush<messages::MissionAvailable>().points() == 3);

  // 3 + 6 reaches the goal of 9 and ends the series.
  anna.Ask("MissionStep", R"({"delta":6})");
  for (int starts = 0; starts < 2; ++starts) {
    const auto end = anna.LastPush<messages::MissionAvailable>();
    CHECK(end.type() == messages::NONE);
    CHECK(end.time() > 0);
    anna.StartGame();
    anna.ReachGarden();
  }
  // Asking skips the rest of the pause, for the test hasn't moved the clock.
  anna.Ask("NextBatchRequest");
  CHECK(anna.LastPush<messages::MissionAvailable>().type() == messages::LEVELS);
}

TEST_CASE("what was done in time counts, also when the line was lost till after the end") {
  FirstTask tasks;
  TestPlayer& anna = tasks.anna;
  // 40 seconds after the end the steps still count. In the next test, 61 seconds after it, they
  // don't.
  tasks.network.time += 140s;
  anna.Ask("MissionStep", R"({"delta":2})");
  CHECK(anna.Coins() == 500);
}

TEST_CASE("a mission that runs out of time pays nothing and comes again after a while") {
  FirstTask tasks;
  TestPlayer& anna = tasks.anna;
  anna.Ask("MissionStep", R"({"delta":1})");
  tasks.network.time += 161s;
  // This would be the second of two points, but it comes too late to pay.
  anna.Ask("MissionStep", R"({"delta":1})");
  CHECK(anna.Coins() == 0);

  tasks.server->TimeHasPassed();
  anna.Ask("Ping");
  CHECK(anna.pushes.size() == 2);
  CHECK(anna.LastPush<messages::MissionAvailable>().points() == 0);
}

TEST_CASE("who doesn't ask for the next series of missions finds it there another day") {
  FirstTask tasks;
  TestPlayer& anna = tasks.anna;
  anna.Ask("MissionStep", R"({"delta":2})");
  anna.Ask("MissionStep", R"({"delta":9})");
  CHECK(anna.LastPush<messages::MissionAvailable>().type() == messages::NONE);

  // One second longer than the pause, so the login alone brings the next series.
  tasks.network.time += 51s;
  anna.StartGame();
  anna.ReachGarden();
  const auto mission = anna.LastPush<messages::MissionAvailable>();
  CHECK(mission.type() == messages::LEVELS);
  CHECK(mission.seqnr() == 0);
  // The full time shows that the mission begins when she arrives. Counted from the end of the
  // pause, 99 seconds would be left.
  CHECK(mission.time() == 100);
}
