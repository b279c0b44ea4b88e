/*
 * Fetches a game's model as JSON in three ways that differ in how the address is found and how an
 * empty answer is treated. Each Download() starts a request and returns; the answer is parsed
 * later and given to onModelDownloaded. A failed request or unreadable text only leaves a warning
 * in the log, so a caller that must go on regardless can't rely on the callback. The lambdas
 * capture copies and not the downloader, which may therefore be gone when the answer comes.
 */
#include "net/web/ModelDownloader.h"

#include <glib.h>

#include "engine/App.h"
#include "engine/Log.h"
#include "framework/PlayerId.h"
#include "library/StringExtensions.h"
#include "model/DeviceLanguage.h"
#include "net/ServerURL.h"
#include "net/downloads/SimpleRequestMaker.h"

namespace {

// Turns a parse error into an empty optional, so that callers need no try block. Of a key that
// occurs twice the last value counts.
std::optional<rules::Json> Parsed(const std::string& text) {
  try {
    return rules::ParseJson(text, rules::DoubleKeys::LastWins);
  } catch (const std::runtime_error&) {
    return std::nullopt;
  }
}

void HandOver(
    const std::string& text, const AbstractModelDownloader::OnModelDownloaded& onModelDownloaded) {
  // Shared by the one-step and two-steps downloaders; ModelDownloader parses for itself because it
  // lets an empty text through.
  const std::optional<rules::Json> model = Parsed(text);
  if (!model) return LogWarning("Couldn't deserialize model! It's " + text);
  Log("Successfully downloaded and deserialized model!");
  onModelDownloaded(*model);
}

void WarnOfError(const std::string& error) { LogWarning("Server sent error: " + error); }

}  // namespace

AbstractModelDownloader::AbstractModelDownloader(std::string gamename, std::string homeURL)
    : gamename(std::move(gamename)),
      homeURL(std::move(homeURL)),
      productionURL(ServerURL::Get().GetProductionServerURL()) {}

// ---- ModelDownloader

void ModelDownloader::Download(
    OnModelDownloaded onModelDownloaded, const std::string& /*url*/) const {
  const std::string address = homeURL + "game/content?modelId=" + gamename;
  const std::string source = address + " with modelId: " + gamename;
  Log("Trying to download model from " + source);

  const auto onAnswer = [onModelDownloaded, source](const WebRequest& request) {
    const std::string& text = request.bytes();
    rules::Json model;
    // An empty answer isn't a failure here: the callback gets a default-constructed Json. The
    // other two downloaders stop with a warning instead.
    if (text.empty()) {
      Log("Cannot deserialize JSON text: " + text);
    } else if (const std::optional<rules::Json> parsed = Parsed(text)) {
      model = *parsed;
      Log("Deserialized JSON text: " + text);
    } else {
      return LogWarning("Cannot deserialize JSON text: " + text);
    }
    Log("Successfully downloaded model from " + source);
    onModelDownloaded(model);
  };
  SimpleRequestMaker::MakeRequest(address, "", {}, onAnswer,
      [](const std::string& error) { LogWarning("No connection to server! WWW Error: " + error); });
}

// ---- OneStepModelDownloader

std::optional<rules::LanguageId>& OneStepModelDownloader::languageToDownload() {
  struct Wanted {
    std::optional<rules::LanguageId> language;
  };
  // Returned by reference into the App's state, so a language set here holds for later downloads
  // by other objects too.
  return App::State<Wanted>().language;
}

std::string OneStepModelDownloader::GetSettingsURL() const {
  return homeURL + "game/getSettings/platform/android/gamename/" + gamename + "/playerId/" +
         PlayerId::GetId();
}

std::string OneStepModelDownloader::GetTranslationsURL(const std::string& language) const {
  return homeURL + "game/getTranslations/platform/android/language/" + language + "/gamename/" +
         gamename;
}

void OneStepModelDownloader::Download(
    OnModelDownloaded onModelDownloaded, const std::string& /*url*/) const {
  // Without a wish the device's language is used. It matters for translations only: the settings
  // address has the player's id instead.
  const rules::LanguageId language = languageToDownload().value_or(DeviceLanguage());
  const std::string address =
      mode == Mode::SETTINGS
          ? GetSettingsURL()
          : GetTranslationsURL(StringExtensions::ToTitleCase(std::string(rules::NameOf(language))));
  Log("Trying to download model from " + address + " for game: " + gamename + " ...");

  const auto onAnswer = [onModelDownloaded](const WebRequest& request) {
    if (request.bytes().empty()) return LogWarning("Server sent invalid (empty) model!");
    HandOver(request.bytes(), onModelDownloaded);
  };
  SimpleRequestMaker::MakeRequest(address, "", {}, onAnswer, WarnOfError);
}

// ---- TwoStepsModelDownloader

TwoStepsModelDownloader::TwoStepsModelDownloader(
    std::string gamename, std::string homeURL, Mode mode)
    : AbstractModelDownloader(std::move(gamename), std::move(homeURL)), mode(mode) {
  // GLib returns null when no desktop folder is known; copyFolder then keeps its initial value.
  if (const char* desktop = g_get_user_special_dir(G_USER_DIRECTORY_DESKTOP)) copyFolder = desktop;
}

std::string TwoStepsModelDownloader::GetAskServerForModelURL() const {
  // Settings are asked of the server given to the constructor, translations of the production
  // server, whatever homeURL is.
  return mode == Mode::SETTINGS ? homeURL + "game/getSettingsURL"
                                : productionURL + "game/getTranslationsURL";
}

// The one Download() here that uses its `url`: the address must have been obtained beforehand,
// from the server that GetAskServerForModelURL() names.
void TwoStepsModelDownloader::Download(
    OnModelDownloaded onModelDownloaded, const std::string& url) const {
  Log("Trying to download model for game: " + gamename + " ... " + url);

  const auto onAnswer = [onModelDownloaded, url, folder = copyFolder](const WebRequest& request) {
    const std::string& text = request.bytes();
    if (text.empty()) {
      return LogWarning("Server sent invalid (empty) model! Bytes: 0 sets URL: " + url);
    }
    // The copy is written before parsing, so a text that can't be read is kept too. Without such a
    // folder the step is skipped and the model is still handed over.
    if (std::filesystem::is_directory(folder))
      Folder(folder).WriteWhole("modelOld.txt", text + "\n");
    HandOver(text, onModelDownloaded);
  };
  SimpleRequestMaker::MakeRequest(url, "", {}, onAnswer, WarnOfError, true);
}
