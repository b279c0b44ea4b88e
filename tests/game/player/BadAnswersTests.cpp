// What becomes of a player whose server can't answer: it fails, or it is older than his game and
// has never heard of such a request.

#include "engine/Button.h"
#include "game/Visitor.h"
#include "protocol/Messages.h"
#include "screens/GenericPopupState.h"
#include "services/ClaimFacebookRewardState.h"
#include "solo/StoryReader.h"

namespace {

// Stands for a server that breaks down while it handles the request.
std::unique_ptr<Message> Fail(Turn&, const Message&) {
  throw std::runtime_error("The server has a bad day");
}
// Stands for an older server: an answer does come, but of another type than the game has asked
// for.
std::unique_ptr<Message> DontKnow(Turn&, const Message&) {
  return std::make_unique<messages::Ping>();
}
// The type is right here but nothing is in it, so a check of the type alone wouldn't notice.
std::unique_ptr<Message> SendEmptyModel(Turn&, const Message&) {
  return std::make_unique<messages::ModelResponse>();
}

constexpr bool books = true;
// The server's table holds pointers to answers, so these have to outlive each server that a test
// lends them to.
const Answer failure = {0, books, Fail}, ignorance = {0, !books, DontKnow},
             uselessModel = {0, !books, SendEmptyModel};

// Presses what leads on until the player is in his garden.
void GoHome(Visitor& player) {
  // On each screen the first of the three buttons that exists and is active gets pressed. It gives
  // up after five screens without a word, so the caller has to check where the player ended.
  for (int screens = 0; screens < 5 && player.Place() != "MainHubState"; ++screens) {
    for (const char* way : {"Panel/Buttons/Accept", "Panel/Close", "Close"}) {
      const Ref button = player.Layout().At(way);
      if (!button || !button->IsActive()) continue;
      player.Press(way);
      break;
    }
  }
}

int CoinsThatTheServerKnows(Visitor& player) {
  int coins = 0;
  // The balance is read in a turn of the server itself, so it is what the server has booked and
  // not what the game believes.
  player.server.server().LetHappen(
      1, [&coins](Turn& turn) { coins = turn.player.player().currency(); });
  return coins;
}

// The level is lost by calling GameOver directly. The waits let the level open before it and the
// screen with "Again" appear after it.
void LoseLevel(Visitor& player) {
  player.Press("Below/PlayButton").Press("Panel/Start Game").Wait(9);
  TheLevel().GameOver();
  player.Wait(8);
}

void FindWheel(Visitor& player) {
  WinLevels(5);
  player.Open("ShopState").Press("Close");
  TheScreens().SetState("MainHubState");  // the garden opens anew, and the wheel over it
  player.Wait(4);
}

// With the wheel closed, the only way back to it is its icon in the garden, which has to ask for
// the wheel's model again.
void LeaveWheel(Visitor& player) {
  FindWheel(player);
  player.Press("Close");
}

void HearOfFriends(Visitor& player) {
  // The state opens with its own sample, so no real friends or rewards are needed.
  player.Open("ClaimFacebookRewardState",
      TheScreens().GetStateInstance<ClaimFacebookRewardState>()->Sample());
}

}  // namespace

TEST_CASE("who asks a slow server gets what he wants, and who asks one in trouble may ask again") {
  // How to get to a button, the button, and the request that pressing it sends. That request is
  // the one whose answer gets spoiled.
  const struct {
    void (*goThere)(Visitor& player);
    const char* button;
    int request;
  } wishes[] = {
      {[](Visitor& player) { player.Press("Below/PlayButton"); }, "Panel/Start Game",
          CodeOf<messages::EnterLevelRequest>()},
      {LoseLevel, "Panel/Again", CodeOf<messages::EnterLevelRequest>()},
      {[](Visitor&) {}, "Left/WateringButton/Disc", CodeOf<messages::WateringUseRequest>()},
      {FindWheel, "Side/Spin", CodeOf<messages::WheelRewardRequest>()},
      {LeaveWheel, "Left/WheelIcon", CodeOf<messages::WheelModelRequest>()},
      {HearOfFriends, "Panel/Buttons/Accept", CodeOf<messages::FbGetRewardRequest>()},
  };
  // Each wish is played three times with a new player: once with a server that is away for a
  // minute, then with each kind of trouble. The first run finds out where the button leads, and
  // the others are measured against that place.
  for (const auto& [goThere, button, request] : wishes) {
    CAPTURE(std::string(button));
    std::string place;
    {
      Visitor player;
      goThere(player);
      player.server.Stop();
      player.Press(button).Wait(60);
      player.server.Start();
      place = player.Wait(60).Place();
      // Whatever was paid or won on the way, game and server must agree on the balance.
      CHECK(Manager::Get<CurrencyManager>()->coinsAmount == CoinsThatTheServerKnows(player));
    }
    for (const Answer* trouble : {&failure, &ignorance}) {
      Visitor player;
      goThere(player);
      // The exchange keeps the proper answer, which is put back below before the player tries
      // again.
      const Answer* well = std::exchange(player.server.server().answers[request], trouble);
      player.Press(button).Wait(20);
      CHECK(player.app.logger->TakeErrors().size() == 1);
      GoHome(player);
      REQUIRE(player.Place() == "MainHubState");

      player.server.server().answers[request] = well;
      // He takes the whole way once more, from the garden, and must now end where the slow server
      // has led him.
      goThere(player);
      player.Press(button).Wait(30);
      CHECK(player.Place() == place);
      CHECK(Manager::Get<CurrencyManager>()->coinsAmount == CoinsThatTheServerKnows(player));
    }
  }
}

TEST_CASE("who comes back to his game can go on, whatever the server says") {
  Visitor player;
  // Coming back from a pause sends a Ping, and its failure must neither leave the throbber on the
  // screen nor be logged more than once.
  player.server.server().answers[CodeOf<messages::Ping>()] = &failure;
  player.app.Pause(true);
  player.app.Pause(false);
  player.Wait(2);
  CHECK(!FindObject("Throbber"));
  CHECK(player.app.logger->TakeErrors().size() == 1);
}

// They stayed behind the loading screen for ever.
TEST_CASE("who can't begin is told so, and comes into his garden when the server is well") {
  // Each of these requests belongs to the start, so failing any one of them must end at the popup.
  // The useless model is among them because it arrives as a proper answer and still can't be
  // played with.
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
    GameStart start;
    GameServer& server = start.server.server();
    // The answer is swapped before the first frame is played, so the start is sure to meet it.
    const Answer* well = std::exchange(server.answers[request], &answer);
    start.Play(5);
    REQUIRE(TheScreens().IsCurrentStateA<GenericPopupState>());
    // The server must be well before the button is tapped, because the tap begins the start anew.
    server.answers[request] = well;
    const auto* popup = TheScreens().GetStateInstance<GenericPopupState>();
    StoryReader().Tap(popup->connector()->acceptButton->Owner());
    start.Play(10);
    CHECK(TheScreens().currentState()->GetType().name == "MainHubState");
  }
}
