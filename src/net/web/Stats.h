#pragma once

#include <string>
#include <utility>

#include "engine/Action.h"

class WebForm;

// Tells the web server's statistics when the game is started on this device, and when for the first
// time. All calls call back when the server has answered, or can't be reached.
class StartReporter {
 public:
  static constexpr const char* REGISTRATION_TS = "registrationTs";  // the preference with that time

  virtual ~StartReporter() = default;

  void OnInit(const Action& then = {}) const;  // the first start once, then each one
  void TrackRegistration(const Action& then = {}) const;
  void TrackLogin(const Action& then = {}) const;

  std::string homeURL;  // with a slash at its end

 protected:
  explicit StartReporter(std::string homeURL) : homeURL(std::move(homeURL)) {}

 private:
  virtual WebForm RegistrationForm() const = 0;
  virtual WebForm LoginForm() const = 0;
};

// As this game's server wants it.
class Stats : public StartReporter {
 public:
  Stats(std::string gamename, std::string homeURL)
      : StartReporter(std::move(homeURL)), gamename(std::move(gamename)) {}

  void TrackStatsQueue(const std::string& queueJson, const Action& then = {}) const;
  static WebForm CreateCommonForm();  // the basic form, and what the game runs on

  std::string gamename;

 private:
  WebForm RegistrationForm() const override;
  WebForm LoginForm() const override;
};

namespace KrwCommon {

// As the server wants it of programs that have no basic form.
class Stats : public StartReporter {
 public:
  Stats(std::string app, std::string homeURL, std::string playerId)
      : StartReporter(std::move(homeURL)), app(std::move(app)), playerId(std::move(playerId)) {}

  std::string app, playerId;

 private:
  WebForm RegistrationForm() const override;
  WebForm LoginForm() const override;
};

}  // namespace KrwCommon
