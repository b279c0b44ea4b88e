/*
 * Logs a second client in under the visitor's own account id, through the same loop and server,
 * and checks that the first game is left with a popup whose button quits it.
 */
#include "engine/Preferences.h"
#include "game/Visitor.h"
#include "net/ServerAccess.h"
#include "net/transport/ZiviveVidazu.h"
#include "protocol/Messages.h"

TEST_CASE("when another device takes the account over, the game says so and ends") {
  Visitor visitor;
  const ServerAccess& access = App::State<ServerAccess>();
  ZiviveVidazu tablet(*access.loop, *access.server);
  tablet.Start();
  messages::LoginRequest login;
  login.set_id(visitor.app.preferences().GetString("player auth id"));
  tablet.SendRequest(CodeOf(login), 1, login.SerializeAsString());
  visitor.Wait(2);

  CHECK(visitor.Place() == "GenericPopupState");
  visitor.Open("SettingsState");
  CHECK(visitor.Place() == "GenericPopupState");  // nothing else works any more
  visitor.Press("Panel/Buttons/Accept");
  CHECK(visitor.app.quits);
}
