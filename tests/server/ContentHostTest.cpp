/*
 * Runs a ContentHost on a temporary folder and asks it over HTTP. The files are written before the
 * host is made, and port 0 is passed, so the client takes the port in use from Port(). The tests
 * cover how paths map to files, what is refused, the survey's callback and a quick shutdown.
 */
#include "server/ContentHost.h"

#include <doctest/doctest.h>
#include <httplib.h>

#include <fstream>

#include "TemporaryFolder.h"

TEST_CASE("levels, pictures and bundles can be fetched, and nothing else") {
  TemporaryFolder content;
  for (const char* folder : {"levels", "host/Map3", "made"})
    std::filesystem::create_directories(content.path / folder);
  std::ofstream(content.path / "levels/first.json") << "{}";
  std::ofstream(content.path / "host/Map3/river.png") << "a picture";
  // It has to exist: a 404 for it below then means that it was refused, not that it was missing.
  std::ofstream(content.path / "server.json") << "not for players";
  std::ofstream(content.path / "made/survey layouts") << "a bundle";
  const ContentHost host(content.path, content.path / "made", 0);
  httplib::Client client("127.0.0.1", host.Port());

  CHECK(client.Get("/Levels/Levels7/first.txt")->body == "{}");
  CHECK(client.Get("/Map3/river.png")->body == "a picture");
  CHECK(client.Get("/Surveys/Survey4/survey%20layouts")->body == "a bundle");
  for (const char* path : {"/Levels/Levels7/second.txt", "/Levels/Levels7/../server.txt",
           "/Levels/Levels7/..%2Fserver.txt", "/server.json", "/../server.json",
           "/%2e%2e/server.json", "/Map3", "/Surveys/Survey4/offers", "/Surveys/.."}) {
    CAPTURE(path);
    CHECK(client.Get(path)->status == 404);
  }
}

TEST_CASE("the partner's survey tells who has taken it") {
  TemporaryFolder content;
  std::filesystem::create_directories(content.path / "host");
  std::ofstream(content.path / "host/survey.html") << "questions";
  // Outlives the host, whose callback writes to it, and is read only once the host is gone.
  std::string taken;
  {
    const ContentHost host(
        content.path, content.path, 0, [&](const std::string& playerId) { taken = playerId; });
    httplib::Client client("127.0.0.1", host.Port());
    CHECK(client.Get("/s3/game?playerid=AB12")->body == "questions");
    CHECK(client.Post("/s3/game?playerid=AB12")->status == 200);
  }
  CHECK(taken == "AB12");
}

// Its thread had not begun to listen, and then nobody could stop it any more.
TEST_CASE("a content host that is of no use after all goes at once") {
  const TemporaryFolder content;
  // The unnamed host is destroyed at the end of its own statement, so stopping follows starting at
  // once; the rounds vary the timing.
  for (int i = 0; i < 20; ++i) ContentHost(content.path, content.path, 0);
}
