/*
 * Posts web forms to the statistics server when the game starts. One stored preference decides in
 * OnInit what goes out: without it a registration is sent and the login follows from its callback,
 * with it the login goes alone. The base class holds the paths and their order, and its subclasses
 * fill in the two forms through virtual methods. Stats also sends queued events, in the same form
 * as its logins.
 */
#include "net/web/Stats.h"

#include <sys/utsname.h>

#include "engine/App.h"
#include "engine/Log.h"
#include "engine/Preferences.h"
#include "engine/Renderer.h"
#include "engine/Screen.h"
#include "library/Misc.h"
#include "net/downloads/SimpleRequestMaker.h"

namespace {

constexpr const char* loginPath = "stats/login";

void PostRegistration(
    const std::string& homeURL, const WebForm& form, const std::function<void()>& then) {
  const std::string url = homeURL + "stats/registration";
  SimpleRequestMaker::MakePost(url, form, [url, then] {
    Log("REGISTRATION: " + url);
    then();
  });
}

}  // namespace

void StartReporter::OnInit(const Action& then) const {
  Preferences& stored = App::Current().preferences();
  if (stored.HasKey(REGISTRATION_TS)) return TrackLogin(then);

  // Stored before the request goes out, so a registration that fails isn't sent again by the next
  // OnInit. KrwCommon::Stats also reads this value in LoginForm(), which is called below, so it
  // has to be there by then.
  stored.SetInt(REGISTRATION_TS, Misc::GetTimeStamp());
  // This reporter may have gone when the first answer comes.
  PostRegistration(
      homeURL, RegistrationForm(), [url = homeURL + loginPath, form = LoginForm(), then] {
        SimpleRequestMaker::MakePost(url, form, then);
      });
}

void StartReporter::TrackRegistration(const Action& then) const {
  PostRegistration(homeURL, RegistrationForm(), then);
}

void StartReporter::TrackLogin(const Action& then) const {
  SimpleRequestMaker::MakePost(homeURL + loginPath, LoginForm(), then);
}

// ---- Stats

WebForm Stats::CreateCommonForm() {
  // Zeroed, so that device_model is an empty string if uname fails.
  utsname system{};
  uname(&system);
  const Renderer* renderer = App::State<Screen>().renderer;

  WebForm form = FormFactory::CreateBasicForm();
  form.AddField("device_model", system.machine);
  form.AddField("graphic_model", renderer ? renderer->GpuName() : "");
  return form;
}

WebForm Stats::RegistrationForm() const { return CreateCommonForm(); }
WebForm Stats::LoginForm() const { return CreateCommonForm(); }

void Stats::TrackStatsQueue(const std::string& queueJson, const Action& then) const {
  WebForm form = CreateCommonForm();
  form.AddField("stats", queueJson);
  SimpleRequestMaker::MakePost(homeURL + "stats/trackMultipleStats", form, then);
}

// ---- KrwCommon::Stats

WebForm KrwCommon::Stats::RegistrationForm() const {
  WebForm form;
  form.AddField("app", app);
  return form;
}

WebForm KrwCommon::Stats::LoginForm() const {
  WebForm form = RegistrationForm();
  form.AddField(
      REGISTRATION_TS, std::to_string(App::Current().preferences().GetInt(REGISTRATION_TS)));
  form.AddField("playerId", playerId);
  return form;
}
