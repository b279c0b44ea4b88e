#pragma once

#include <string>
#include <vector>

#include "engine/Action.h"

// Services of others that know the player by an account with them. They are managers, found by
// these interfaces. None exists yet: TestAccount stands in for both.

// Knows him on all his devices.
class IPlayGames {
 public:
  virtual ~IPlayGames() = default;
  virtual bool IsAuthenticated() const = 0;
  virtual void Authenticate(bool silent, Callback<bool> onResult) = 0;  // silent: he isn't asked
  virtual void SignOut() = 0;

  // ---- Once he has signed in
  virtual std::string UserId() const = 0;
  virtual std::string ServerAuthCode() const = 0;  // the game's server believes who has it
};

// Neither cancelled nor an error: it went well.
struct FacebookResult {
  bool isCancelled = false;
  std::string error;
};

struct AppRequestResult : FacebookResult {
  std::string request;          // its id; without one nothing was sent
  std::vector<std::string> to;  // the ids of the friends
};

// The link of an advertisement, and where in the game it leads.
struct AppLink {
  std::string url, targetUrl;
};

// Knows his friends.
class IFacebook {
 public:
  virtual ~IFacebook() = default;
  virtual bool IsLoggedIn() const = 0;
  virtual void LogIn(Callback<const FacebookResult&> onResult) = 0;
  virtual void LogOut() = 0;
  // What has led him to install the game; empty when it was no advertisement.
  virtual void FetchDeferredAppLink(Callback<const AppLink&> onLink) = 0;

  // ---- Once he has logged in
  virtual std::string FacebookId() const = 0;
  virtual void GetName(Callback<const std::string&> onName) = 0;
  // Who has invited him, by their ids; maybe several times.
  virtual void GetAppRequests(Callback<const std::vector<std::string>&> onSenders) = 0;
  // Lets him choose friends who don't play yet.
  virtual void AppRequest(const std::string& title, const std::string& message,
      Callback<const AppRequestResult&> onResult) = 0;
};
