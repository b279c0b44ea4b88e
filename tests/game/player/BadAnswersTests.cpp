// What becomes of a player whose server can't answer: it fails, or it is older than his game and
// has never heard of such a request.

#include "engine/Button.h"
#include "engine/Scenes.h"
#include "game/Visitor.h"
#include "protocol/Messages.h"
#include "screens/GenericPopupState.h"
#include "solo/StoryReader.h"

namespace {

std::unique_ptr<Message> Fail(Turn&, const Message&) {
  throw std::runtime_error("The server has a bad day");
}
std::unique_ptr<Message> DontKnow(Turn&, const Message&) {
  return std::make_unique<messages::Ping>();
}
std::unique_ptr<Message> SendEmptyModel(Turn&, const Message&) {
  return std::make_unique<messages::ModelResponse>();
}

constexpr bool books = true;
const Answer failure = {0, books, Fail}, ignorance = {0, !books, DontKnow},
             uselessModel = {0, !books, SendEmptyModel};

}  // namespace

TEST_CASE("who comes back to his game can go on, whatever the server says") {
  Visitor player;
  player.server.server().answers[CodeOf<messages::Ping>()] = &failure;
  player.app.Pause(true);
  player.app.Pause(false);
  player.Wait(2);
  CHECK(!FindObject("Throbber"));
  CHECK(player.app.logger->TakeErrors().size() == 1);
}

// They stayed behind the loading screen for ever.
TEST_CASE("who can't begin is told so, and comes into his garden when the server is well") {
  const struct {
    int request;
    const Answer& answer;
  } troubles[] = {{CodeOf<messages::ModelRequest>(), uselessModel},
      {CodeOf<messages::ModelRequest>(), failure},
      {CodeOf<messages::TranslationRequest>(), failure},
      {CodeOf<messages::CheckVersionRequest>(), ignorance},
      {CodeOf<messages::InitRequest>(), failure}};
  for (const auto& [request, answer] : troubles) {
    CAPTURE(request);
    const TestContent content({});
    SoloServer server(content.server);
    const Answer* well = std::exchange(server.server().answers[request], &answer);
    AppLoop loop([&](Legacy legacy) {
      auto app =
          std::make_unique<App>(Files(server.PlayerFolder(), content.ForGame()), std::move(legacy));
      server.Serve();
      App::State<Scenes>().Load("Initial");
      return app;
    });
    const auto play = [&loop](double seconds) {
      for (; seconds > 0; seconds -= 0.05) loop.Advance(0.05);
    };
    play(5);
    REQUIRE(TheScreens().IsCurrentStateA<GenericPopupState>());
    server.server().answers[request] = well;
    const auto* popup = TheScreens().GetStateInstance<GenericPopupState>();
    StoryReader().Tap(popup->connector()->acceptButton->Owner());
    play(10);
    CHECK(TheScreens().currentState()->GetType().name == "MainHubState");
  }
}
