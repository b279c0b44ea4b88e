#pragma once

#include "framework/Manager.h"
#include "services/SignInServices.h"

// Somebody whom the server's console has made up: "identity 1 rose".
struct TestIdentity {
  RECORD(TestIdentity)

  std::string id, code;
  std::vector<std::string> invitedBy;
};

// Stands in for the services that players sign in to. Nobody can, except in developers' programs:
// there whoever is written down in the file signs in, and has three friends.
class TestAccount : public Manager, public IPlayGames, public IFacebook {
  COMPONENT(TestAccount, Manager)

 public:
  void Init() override { Load(); }

  bool IsAuthenticated() const override;
  void Authenticate(bool silent, Callback<bool> onResult) override;
  void SignOut() override;
  std::string UserId() const override { return identity.id; }
  std::string ServerAuthCode() const override { return identity.code; }

  bool IsLoggedIn() const override;
  void LogIn(Callback<const FacebookResult&> onResult) override;
  void LogOut() override;
  void FetchDeferredAppLink(Callback<const AppLink&> onLink) override { onLink({}); }
  std::string FacebookId() const override { return identity.id; }
  void GetName(Callback<const std::string&> onName) override;
  void GetAppRequests(Callback<const std::vector<std::string>&> onSenders) override;
  void AppRequest(const std::string& title, const std::string& message,
      Callback<const AppRequestResult&> onResult) override;

 private:
  void Load();
  bool Remembers(const char* service) const;

  TestIdentity identity;  // empty: nobody can sign in
};
