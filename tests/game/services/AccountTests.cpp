/*
 * Checks how signing in ties a garden to an identity, and how inviting friends brings coins.
 * Devices plays one player on two devices against the same server: clearing the preferences and
 * restarting makes the game a newcomer, while the server still knows the old garden. The cases
 * with Visitor press the buttons of real screens and compare the current screen and the coins
 * after each step.
 */
#include "engine/Log.h"
#include "engine/Preferences.h"
#include "engine/Text.h"
#include "game/Visitor.h"
#include "net/NetworkManager.h"
#include "player/ShopStartParam.h"
#include "server/Console.h"
#include "services/GooglePlayGamesServicePlatform.h"
#include "services/SocialPlatformManager.h"
#include "story/SagaManager.h"

namespace {

void Command(SoloServer& server, const std::string& command) {
  // RunCommand wants a clock offset to change; the commands used here don't need it afterwards.
  double clockAhead = 0;
  RunCommand(server.server(), clockAhead, command);
}

// Two devices of one player, in turn: their preferences are exchanged, and the game starts anew.
struct Devices : GardenLoop {
  Devices() : GardenLoop({{"model/other.json", R"({ "enable.socialplatform": 1 })"}}) {
    // The player has to be logged in before the command can name him as number 1.
    Play(1);
    Command(server, "identity 1 rose");
  }

  Preferences& Stored() { return loop.app().preferences(); }
  std::string AuthId() { return Stored().GetString("player auth id"); }
  void SignIn() {
    Manager::Get<GooglePlayGamesServicePlatform>()->Authenticate();
    Play(1);
  }
  void TakeNewDevice() {
    Stored().DeleteAll();
    // Without this the notice would come up after the restart instead of the garden.
    Stored().SetInt("wasRodoShown", 1);
    Restart();
    Play(1);
  }
  void Choose(const char* operation) {
    Screen().Perform(operation);
    Play(2);
  }
};

}  // namespace

TEST_CASE("who signs in on a new device chooses a garden, and nothing of the other one stays") {
  Devices player;
  OwnCoins(12345);
  player.SignIn();
  player.SignIn();  // it is known by now
  CHECK(player.Place() == "MainHubState");

  player.TakeNewDevice();
  const std::string newAuthId = player.AuthId();
  // Progress made on the new device before the choice. Restoring the old garden must remove it, or
  // the two gardens would be mixed.
  player.Stored().SetInt("Story Progress", 7);
  player.Stored().SetInt("Tutorial.DoneTutorialundo", 1);
  // These are the coins of a new player, so the old garden's 12345 can't have come over before the
  // choice.
  CHECK(Manager::Get<CurrencyManager>()->coinsAmount == 3000);
  player.SignIn();
  REQUIRE(player.Place() == "ChooseAccountState");

  player.Choose("RestoreProgress");
  // The device takes over the account of player 1, so the auth id it was given as a newcomer is
  // replaced.
  CHECK(player.AuthId() != newAuthId);
  CHECK(player.Stored().GetInt("player id") == 1);
  CHECK(Manager::Get<CurrencyManager>()->coinsAmount == 12345);
  CHECK_FALSE(player.Stored().HasKey("Story Progress"));
  CHECK_FALSE(player.Stored().HasKey("Tutorial.DoneTutorialundo"));
}

TEST_CASE("who keeps the garden of this device finds that one from now on") {
  Devices player;
  player.SignIn();
  player.TakeNewDevice();
  player.SignIn();
  player.Choose("LeaveProgress");
  CHECK(player.Place() == "MainHubState");
  CHECK(player.Stored().GetInt("player id") == 2);
  // The identity now belongs to player 2, the one on this device, so signing in again offers no
  // choice.
  player.SignIn();
  CHECK(player.Place() == "MainHubState");
}

TEST_CASE("a game whose account the server has lost begins anew") {
  Devices player;
  player.Stored().SetInt("Story Progress", 7);
  // The server doesn't know this id, so the game gets a new account, number 2, and the stored
  // progress of the lost one goes with it.
  player.Stored().SetString("player auth id", "of another server");
  player.Restart();
  player.Play(1);
  CHECK(player.Stored().GetInt("player id") == 2);
  CHECK_FALSE(player.Stored().HasKey("Story Progress"));
}

TEST_CASE("players' programs sign nobody in") {
  Devices player;
  const PlayersBuild build;
  player.SignIn();
  CHECK_FALSE(Manager::Get<GooglePlayGamesServicePlatform>()->Authenticated());
}

TEST_CASE("friends bring coins, and are thanked") {
  Visitor player({{"model/other.json", R"({ "enable.viral.feature.button": 1,
    "facebookInviteFriendReward": 500, "facebookConnectReward": 1000 })"}});
  Command(player.server, "identity 1 rose");
  SocialPlatformManager& friends = *Manager::Get<SocialPlatformManager>();
  const CurrencyManager& balance = *Manager::Get<CurrencyManager>();

  player.Open("InviteFacebookFriendsState").Press("Panel/Invite");
  CHECK(friends.IsConnectedToFacebook());
  // The 3000 coins of a new player and 1000 for connecting; the 500 for inviting come later.
  CHECK(balance.coinsAmount == 4000);
  player.Press("Panel/Invite");
  CHECK(player.Place() == "GenericPopupState");  // the message waits to be pasted
  player.Press("Panel/Buttons/Accept").Wait();
  REQUIRE(player.Place() == "FacebookInviteSuccessfulState");
  player.Press("Panel/Buttons/Accept");
  CHECK(player.Place() == "MainHubState");

  friends.moneyToReward = 0;
  // The coins are first put into the friend record on the server, and the message after that tells
  // the game of them. Accepting then adds them: 4000 + 500 = 4500.
  player.server.server().LetHappen(
      1, [](Turn& turn) { turn.Shared<records::Friend>("friend rose").set_coins(500); });
  player.server.server().Push(1, *ReadMessage("FbRewardNotification", R"({"reward": 500})"));
  player.Wait().Press("Below/FacebookRewardButton");
  REQUIRE(player.Place() == "ClaimFacebookRewardState");
  player.Press("Panel/Buttons/Accept").Wait();
  CHECK(balance.coinsAmount == 4500);
  CHECK(friends.moneyToReward == 0);

  friends.LogoutFromFacebook();
  player.Wait();
  CHECK_FALSE(friends.IsConnectedToFacebook());
}

TEST_CASE("who goes back to an old level may still invite friends") {
  Visitor player({{"model/other.json", R"({ "enable.viral.feature.button": 1,
    "facebook.level.invitations.enabled": 5 })"}});
  WinLevels(5);
  // Going back to level 1 must not take the button away once five levels have been won.
  Manager::Get<SagaManager>()->SetSagaWithDevSettings(1);
  player.Wait().Press("Below/FacebookConnectButton");
  CHECK(player.Place() == "InviteFacebookFriendsState");
}

TEST_CASE("who needs coins and won't look into the shop may invite friends") {
  Visitor player({{"model/other.json", R"({ "enable.viral.feature.button": 1 })"}});
  OwnCoins(0);
  // Giving the present number negated uses up the free entries, so with no coins either the game
  // can't be started and the popup comes.
  Manager::Get<PlayerDataManager>()->SaveFreeEntries(-TheLevel().freeEntries);
  player.Wait().Press("Below/PlayButton").Press("Panel/Start Game").Wait();
  REQUIRE(player.Place() == "GenericPopupState");
  player.Press("Panel/Close").Wait();
  REQUIRE(player.Place() == "InviteFacebookFriendsState");
  player.Press("Panel/Close");
  CHECK(player.Place() == "MainHubState");
  player.Press("Below/PlayButton");  // the garden has its controls again
  CHECK(player.Place() == "StartGameState");
}

TEST_CASE("who leaves the shop with empty hands may invite friends before going on") {
  Visitor player({{"model/other.json", R"({ "enable.viral.feature.button": 1 })"}});
  bool goesOn = false;
  auto shop = std::make_shared<ShopStartParam>(UIStateCanvas::OverlayCanvas);
  // With this set, the invitation comes between the closing of the shop and onClose, so goesOn
  // turns true when the invitation is closed and not before.
  shop->offersFriends = true;
  shop->onClose = TheScreens().Do([&](bool) { goesOn = true; });
  player.Open("ShopState", shop);
  // The cast to a reference throws if the current screen is not a UILayoutState, so the case can't
  // go on with a wrong screen.
  dynamic_cast<UILayoutState&>(*TheScreens().currentState()).Perform("OnCLoseButtonClicked");
  player.Wait();
  REQUIRE(player.Place() == "InviteFacebookFriendsState");
  CHECK_FALSE(goesOn);
  player.Press("Panel/Close");
  CHECK(player.Place() == "MainHubState");
  CHECK(goesOn);
}
