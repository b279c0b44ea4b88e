/*
 * Plays both Play Games and Facebook for debug builds, with one identity read from a file. Signing
 * in reads that file and stores its id in the preferences under the service's own key; signing out
 * deletes the key. A service counts as signed in while its stored id equals the loaded one, so
 * each can be in or out by itself.
 */
#include "services/TestAccount.h"

#include "engine/App.h"
#include "engine/Content.h"
#include "engine/Log.h"
#include "engine/Preferences.h"
#include "framework/BuildKind.h"
#include "net/ServerAccess.h"

DESCRIBE_RECORD(TestIdentity, id, code, invitedBy)
DESCRIBE(TestAccount)

namespace {

// Who is signed in there stays so until he signs out.
constexpr const char* playGames = "test account.play games";
constexpr const char* facebook = "test account.facebook";

}  // namespace

void TestAccount::Load() {
  // Emptied first, so a release build or a missing file leaves nobody to sign in as.
  identity = {};
  if (!isDebugBuild) return;
  constexpr const char* file = "identity.json";
  const auto& ownKey = App::State<ServerAccess>().testStoreKey;
  // With a key at "a/server/key" the folder is "a/server"; without one it is "server" in the
  // game's data.
  const Folder server(
      ownKey.empty() ? App::Current().files.data.path / "server" : ownKey.parent_path());
  const auto text = server.Read(file);
  if (!text) return;
  try {
    FromJson(*text, file, identity);
  } catch (const std::exception& error) {
    LogWarning(error.what());
  }
}

bool TestAccount::Remembers(const char* service) const {
  // Without the first test, a login with no identity would store an empty id, find it equal and
  // pass as signed in.
  return !identity.id.empty() && App::Current().preferences().GetString(service) == identity.id;
}

// ---- Play Games

bool TestAccount::IsAuthenticated() const { return Remembers(playGames); }

void TestAccount::Authenticate(bool silent, Callback<bool> onResult) {
  // A silent call changes nothing and only reports what is remembered. The other kind reads the
  // file afresh, so an edited identity counts from then on.
  if (!silent) {
    Load();
    App::Current().preferences().SetString(playGames, identity.id);
  }
  onResult(IsAuthenticated());
}

void TestAccount::SignOut() { App::Current().preferences().DeleteKey(playGames); }

// ---- Facebook

bool TestAccount::IsLoggedIn() const { return Remembers(facebook); }

void TestAccount::LogIn(Callback<const FacebookResult&> onResult) {
  Load();
  App::Current().preferences().SetString(facebook, identity.id);
  onResult({.error = IsLoggedIn() ? "" : "not available"});
}

void TestAccount::LogOut() { App::Current().preferences().DeleteKey(facebook); }

void TestAccount::GetName(Callback<const std::string&> onName) { onName(identity.id + " (test)"); }

void TestAccount::GetAppRequests(Callback<const std::vector<std::string>&> onSenders) {
  onSenders(identity.invitedBy);
}

void TestAccount::AppRequest(
    const std::string&, const std::string&, Callback<const AppRequestResult&> onResult) {
  AppRequestResult result;
  result.request = "test";
  // Three friends and a request id make this a success, so InviteFriends raises its event three
  // times.
  result.to = {"daisy", "basil", "robin"};
  onResult(result);
}
