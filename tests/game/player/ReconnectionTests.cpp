/*
 * Cuts the line between a playing or starting game and its test server, or lets the server push
 * errors, and checks on which screen the player ends up. The usual order is to reach a known
 * screen, break the line, let played time pass so that the game can react, and then press Accept.
 * The app's flags `ended` and `quits` tell a new start from leaving for good.
 */
#include "engine/Button.h"
#include "engine/Preferences.h"
#include "engine/Text.h"
#include "game/Visitor.h"
#include "net/NetworkManager.h"
#include "protocol/Messages.h"
#include "screens/GenericPopupState.h"
#include "server/GameServer.h"

TEST_CASE("a lost line tells so above whatever is open, and leads to a new start") {
  Visitor visitor({{"model/other.json", R"({ "use.restart.reconnection": 1 })"},
      {"texts/en.json", R"({ "reconnection.generic.popup.title": "Lost" })"}});
  GenericPopupStateParameter::Builder("question", "description").SetAcceptButton("yes").Push();
  visitor.Wait();
  const Ref<State> question = TheScreens().currentState();

  visitor.server.Stop();
  Manager::Get<NetworkManager>()->GetWateringTime({});
  visitor.Wait(5);
  visitor.server.Start();  // it doesn't know the old session any more
  visitor.Wait(60);
  CHECK(TheScreens().currentState() != question.Get());
  CHECK(visitor.At("Panel/Sign/Label").Get<Text>().GetText() == "Lost");

  CHECK_FALSE(visitor.app.ended);
  visitor.Press("Panel/Buttons/Accept");
  CHECK(visitor.app.ended);
  CHECK_FALSE(visitor.app.quits);
}

TEST_CASE("who goes on playing on another device can only leave here, whatever the line does") {
  Visitor visitor;
  int logins = 0;
  visitor.server.log = [&](const std::string& line) {
    logins += line.find("> LoginRequest") != line.npos;
  };
  // An error of another name comes first as a counter-check: it leaves the player in the hub.
  messages::ServerErrorResponse error;
  error.set_error("InternalException");
  visitor.server.server().Push(1, error);
  visitor.Wait();
  CHECK(visitor.Place() == "MainHubState");

  error.set_error("SessionSupersededException");
  for (int times = 0; times < 2; ++times) visitor.server.server().Push(1, error);
  visitor.Wait();
  CHECK(visitor.Place() == "GenericPopupState");
  visitor.server.Stop();
  // Coming back from a pause and the server's return are both occasions to log in again, and
  // neither may be used.
  visitor.app.Pause(true);
  visitor.app.Pause(false);
  visitor.server.Start();
  visitor.Wait(20);
  CHECK(logins == 0);

  CHECK_FALSE(visitor.app.quits);
  visitor.Press("Panel/Buttons/Accept");
  CHECK(visitor.app.quits);
}

TEST_CASE("whenever the server goes away during the start, the player comes into his garden") {
  for (int moment = 0; moment < 8; ++moment) {
    CAPTURE(moment);
    GameStart start;
    start.loop.app().preferences().SetInt("wasRodoShown", 1);
    start.Play(moment * GameStart::frame);
    start.server.Stop();
    // The outage lasts 0, 5 or 10 seconds; moment 4, for example, gives 4 % 3 * 5 = 5.
    start.Play(moment % 3 * 5);
    start.server.Start();
    for (int seconds = 0; seconds < 30 && !TheScreens().currentState(); ++seconds) {
      start.Play(1);
    }
    REQUIRE(TheScreens().currentState());
    // Both outcomes are allowed: the start got through by itself, or a popup asks first and the
    // press leads on to the hub.
    if (auto* question = dynamic_cast<GenericPopupState*>(TheScreens().currentState())) {
      question->connector()->acceptButton->Press();  // he is asked to start anew
      start.Play(10);
    }
    CHECK(TheScreens().currentState()->GetType().name == "MainHubState");
  }
}
