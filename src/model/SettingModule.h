#pragma once

#include "model/ModelModule.h"

// Links and switches of the app itself. The links to the policies that screens open stand in the
// texts of each language, under the same keys.
class SettingModule : public ModelModule {
 public:
  std::string GetLinkToStore() const { return settings->GetString("google.play.app.link"); }
  std::string GetAppStoreLink() const { return settings->GetString("app.store.app.link"); }
  std::string GetPrivacyPolicyLink() const { return settings->GetString("privacy.policy.link"); }
  std::string GetTermsOfServiceLink() const { return settings->GetString("terms.of.service.link"); }
  std::string GetPersonalDataAdministratorLink() const {
    return settings->GetString("personal.data.administrator.link");
  }
  std::string GetCookiePolicyLink() const { return settings->GetString("cookie.policy.link"); }
  // "EUR,USD"
  std::string GetCurrencyCodes() const { return settings->GetString("currency.codes"); }

  int GetTargetFPS() const { return settings->GetInt("targetFPS", 60); }
  int GetTweenInitSpaces() const { return settings->GetInt("leantween.spaces"); }

  // 1: a lost connection restarts the game instead of going on silently.
  int GetUseRestartReconnection() const { return settings->GetInt("use.restart.reconnection", 1); }
  bool UseThrobberBeforeRestart() const { return IsOne("use.throbber.before.restart"); }
  bool UseLevelRestartWorkaround() const { return IsOne("use.level.restart.workaround"); }

  bool ShouldShowCovidPopup() const { return IsOne("show.covid.popup.new"); }
  bool IsViralFeatureButtonEnabled() const { return IsOne("enable.viral.feature.button"); }
  bool IsSocialPlatformEnabled() const { return IsOne("enable.socialplatform"); }
};
