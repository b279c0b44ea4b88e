#include "server/TestServer.h"

// A computer whose clock was a year ahead, and has been set right, once kept its player waiting for
// a year: for the next watering, and for another competition than the one of that day.
TEST_CASE("a clock that was ahead and is set right makes nothing last longer") {
  TestServer server;
  std::ofstream(server.folder.path / "content/server.json") << R"({
    "newPlayer": {"progress": {"levelProgress": 1}},
    "watering": {"waitSeconds": 60},
    "missions": {"series": [{"missions": [{"type": "LEVELS", "goal": 3, "seconds": 600}]}]},
    "offers": {"offers": [{"shown": {"name": "spring"}, "packs": ["seeds"], "seconds": 600}]},
    "leagues": {"competitions": [{"id": "cup", "seconds": 86400,
      "prizes": [{"lastPlace": 9, "rewards": [{"id": "UNDO", "amount": 1}]}]}]}})";
  server.Start();
  server.network.time = 24h * 366;
  TestPlayer anna(server);
  anna.ReachGarden();
  anna.Ask("WateringUseRequest");

  server.network.time = 24h;
  anna.StartGame();
  anna.pushes.clear();
  anna.ReachGarden();
  anna.Ask("InitRequest");
  CHECK(anna.LastAnswer<messages::InitResponse>().offers(0).duration() == 600);
  anna.Ask("WateringWaitTimeRequest");
  CHECK(anna.LastAnswer<messages::WateringWaitTimeResponse>().time() == 60);
  REQUIRE(anna.pushes.size() == 2);
  CHECK(anna.pushes[0].find(R"("time":86400)") != std::string::npos);
  CHECK(anna.pushes[1].find(R"("time":600)") != std::string::npos);

  server.network.time += 60s;
  anna.Ask("WateringUseRequest");
  CHECK(anna.LastAnswer<messages::WateringUseResponse>().success());
}
