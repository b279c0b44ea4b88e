/*
 * Opens the privacy policy in a web page on a click. On start it asks the server for the policy's
 * address and keeps the answer in the preferences, where the click looks it up. The two don't wait
 * for each other: a click before the answer uses the address of an earlier run, or the default.
 */
#include "services/PrivacyPolicyButton.h"

#include "engine/App.h"
#include "engine/Button.h"
#include "engine/Log.h"
#include "engine/Preferences.h"
#include "engine/WebPage.h"
#include "framework/RuntimePlayerSettings.h"
#include "framework/VersionDependend.h"
#include "net/ConnectionInfoManager.h"
#include "net/downloads/SimpleRequestMaker.h"
#include "screens/ButtonExtension.h"

DESCRIBE(PrivacyPolicyButton, defaultUrl)

static constexpr const char* urlKey = "privacy.policy.url";

static void KeepUrl(const WebRequest& answer) {
  const std::string url = answer.bytes();
  // An empty answer must not wipe out an address kept earlier.
  if (url.empty()) return;
  Log("Downloaded policy URL: " + url);
  App::Current().preferences().SetString(urlKey, url);
}

void PrivacyPolicyButton::OnCreate() {
  ButtonExtension::AddClickListener(
      Get<Button>(), Do(&PrivacyPolicyButton::OpenPrivacyPolicy), true);
}

void PrivacyPolicyButton::OnStart() {
  const ConnectionInfoManager* connection = Manager::Get<ConnectionInfoManager>();
  if (!connection) return;
  SimpleRequestMaker::MakeRequest(connection->homeURL(),
      "policy/getUrl?packageid=" + VersionDependend::applicationBundleIdentifier(), {}, KeepUrl,
      [](const std::string& error) { LogWarning("Download policy URL error: " + error); });
}

void PrivacyPolicyButton::OpenPrivacyPolicy() {
  const std::string url = App::Current().preferences().GetString(urlKey);
  // The question mark is added here, so neither address may bring a query of its own.
  OpenWebPage((url.empty() ? defaultUrl : url) +
              "?gamename=" + EscapedForAddress(Manager::Get<ConnectionInfoManager>()->gameName) +
              "&gametitle=" + EscapedForAddress(RuntimePlayerSettings::get()->productName) +
              "&platform=" + FormFactory::GetPlatform());
}
