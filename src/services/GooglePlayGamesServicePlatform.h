#pragma once

#include <memory>

#include "framework/Manager.h"
#include "protocol/MessageTypes.h"

// Links the player's garden to his Play Games account, so that he finds it again on any device:
//
//   Authenticate     he signs in there; the game's server is asked which garden that account has
//   GetConnection    none: it gets this one. Another one: he chooses
//   ConnectAccounts  from now on the account leads to this garden
class GooglePlayGamesServicePlatform : public Manager {
  COMPONENT(GooglePlayGamesServicePlatform, Manager)

 public:
  GooglePlayGamesServicePlatform();
  ~GooglePlayGamesServicePlatform() override;
  void Init() override;

  bool Authenticated() const;
  void AuthenticateSilently();  // who was signed in the last time still is; the server isn't asked
  void Authenticate();
  void ConnectAccounts();
  void Signout();

 private:
  void OnAuthenticated(bool success);
  void GetConnection(const messages::GetConnectionUsingGpgsReply& reply);

  std::unique_ptr<messages::GetConnectionUsingGpgsReply> GPGSReply;  // the last one
};
