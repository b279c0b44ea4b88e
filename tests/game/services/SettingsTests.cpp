/*
 * Opens the settings as a player would and checks the switches, the way to other windows and the
 * links. Switches are read from the screen and compared with the preferences and the audio
 * manager, and links are read from the log. Letters to the support are compared in their
 * percent-encoded form.
 */
#include "engine/Preferences.h"
#include "game/Visitor.h"
#include "sound/AudioManager.h"

TEST_CASE("the switches for sound and music show what is stored, and store what is chosen") {
  Visitor visitor;
  const auto isOn = [&](const std::string& button) {
    return visitor.At("Panel/" + button + "/On").IsActive();
  };
  visitor.Open("SettingsState").Press("Panel/Music");
  CHECK(isOn("Sound"));
  CHECK_FALSE(isOn("Music"));
  CHECK(visitor.app.preferences().GetInt(AudioManager::IS_MUSIC_ON_PREFS) == 0);

  // Opening the window anew proves that the switch is set from what was stored, not left over from
  // the press.
  visitor.Press("Panel/Close").Open("SettingsState");
  CHECK_FALSE(isOn("Music"));
  visitor.Press("Panel/Music");
  CHECK(isOn("Music"));
  CHECK(Manager::Get<AudioManager>()->isMusicOn);
}

TEST_CASE("settings lead to one place at a time") {
  Visitor visitor;
  // Close follows Help without a wait between them, and must not take the player away from where
  // Help leads.
  visitor.Open("SettingsState").Tap("Panel/Actions/Help").Press("Panel/Close");
  CHECK(visitor.Place() == "HelpState");
}

TEST_CASE("links lead where the texts of the language say, and only to pages") {
  Visitor visitor({{"texts/en.json", R"({ "cookie.policy.link": "file:///etc/passwd",
    "terms.of.service.link": "https://garden.example/terms?a=$(b)&c=1" })"}});
  // Programs without a window open no pages: the log tells which they would have opened.
  std::string logged;
  const auto listening =
      visitor.app.logger->Listen([&](const LogEntry& entry) { logged = entry.message; });
  const auto press = [&](const char* button) {
    // The last message is returned, whatever it was; a button that logs nothing would give back
    // the message of the press before it.
    visitor.Press(button);
    return logged;
  };
  visitor.Open("SettingsState");
  CHECK(press("Panel/Legal/TermsOfService") ==
        "opening link: https://garden.example/terms?a=$(b)&c=1");
  CHECK(press("Panel/Legal/CookiePolicy") == "\"file:///etc/passwd\" is no web page");
  CHECK(press("Panel/Actions/Fanpage") == "\"\" is no web page");  // the language lacks it

  const std::string letter = press("Panel/Actions/Support");
  CHECK(letter.starts_with("opening link: mailto:support@paper-garden.example?subject="));
  // Decoded, this reads "PlayerID: 1", a line break (%0D%0A) and "Game Version: 1.106v".
  const std::string whoPlays = "PlayerID%3A%201%0D%0AGame%20Version%3A%201.106v";
  CHECK(letter.find(whoPlays + "%0D%0ADevice%3A%20") != letter.npos);
  CHECK(letter.ends_with("Payer%3A%20no"));

  visitor.Open("RateUsState");
  CHECK(press("Panel/Small").ends_with(whoPlays));
}
