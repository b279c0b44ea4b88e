/*
 * Gets what one step of the start needs for the settings, the model or the texts, as mode says.
 * StartDownloadFromServer keeps the callback and asks the server; if the request isn't taken, the
 * documents packaged with the game go the same way as an answer would, through OnModel or
 * OnTranslations. Both append to settings and end in OnModelDownloaded, which calls the callback.
 * A model that can't be read is logged and ends there without the callback, while unreadable texts
 * cost only a warning.
 */
#include "net/SafeModel.h"

#include <stdexcept>

#include "engine/App.h"
#include "engine/Log.h"
#include "framework/Manager.h"
#include "model/TranslationsManager.h"
#include "net/NetworkManager.h"
#include "protocol/Messages.h"
#include "rules/JSONToSettings.h"
#include "rules/Json.h"

namespace {

rules::ModelDocuments PackagedModel() {
  rules::ModelDocuments documents;
  for (size_t i = 0; i < documents.size(); ++i) {
    const std::string file = std::string("model/") + rules::modelDocumentNames[i] + ".json";
    // A missing file counts as an empty object, so the reader still gets JSON for that document.
    documents[i] = App::Current().files.Read(file).value_or("{}");
  }
  return documents;
}

rules::LanguageId Language() { return Manager::Get<TranslationsManager>()->currentLanguage; }

std::string PackagedTexts(rules::LanguageId language) {
  const Files& files = App::Current().files;
  const std::string file = "texts/" + std::string(rules::TextFileOf(language)) + ".json";
  // A language without its own file gets the English texts, and without those an empty object.
  if (const auto texts = files.Read(file)) return *texts;
  return files.Read("texts/en.json").value_or("{}");
}

}  // namespace

void SafeModel::StartDownloadFromServer(Action callback) {
  // Has to be stored before asking: both requests take their owner from callbackOnDownloaded.
  callbackOnDownloaded = std::move(callback);
  switch (mode) {
    case Mode::TWO_STEPS_SETTINGS:
      if (!AskForModel()) OnModel(PackagedModel());
      break;
    case Mode::TWO_STEPS_TRANSLATIONS:
      if (!AskForTranslations()) OnTranslations(PackagedTexts(Language()));
      break;
  }
}

bool SafeModel::AskForModel() {
  NetworkManager* network = Manager::Get<NetworkManager>();
  // The reply shares ownership of this object, which therefore lives until the reply is gone. It
  // must already belong to a shared_ptr, or shared_from_this throws.
  const auto take = [self = shared_from_this()](const messages::ModelResponse& answer) {
    rules::ModelDocuments documents;
    for (size_t i = 0; i < documents.size(); ++i) {  // fields and documents have the same names
      const auto* field = answer.GetDescriptor()->FindFieldByName(rules::modelDocumentNames[i]);
      documents[i] = answer.GetReflection()->GetString(answer, field);
    }
    self->OnModel(documents);
  };
  return network && network->GetModel({*callbackOnDownloaded.Owner(), take});
}

bool SafeModel::AskForTranslations() {
  NetworkManager* network = Manager::Get<NetworkManager>();
  const auto take = [self = shared_from_this()](const messages::TranslationResponse& answer) {
    self->OnTranslations(answer.translation());
  };
  return network && network->GetTranslations(
                        std::string(NameOf(Language())), {*callbackOnDownloaded.Owner(), take});
}

void SafeModel::OnModel(const rules::ModelDocuments& documents) {
  try {
    settings->AppendSettingsFrom(rules::ReadModel(documents));
  } catch (const std::runtime_error& error) {
    return LogError(error.what());
  }
  OnModelDownloaded();
}

void SafeModel::OnTranslations(const std::string& document) {
  try {
    const rules::Json texts = rules::ParseJson(document, rules::DoubleKeys::LastWins);
    settings->AppendSettingsFrom(rules::JSONToSettings::ParseTwoStepsSettings(texts));
  } catch (const std::invalid_argument& noObject) {
    LogWarning(noObject.what());
  } catch (const std::runtime_error& noJson) {
    LogWarning(std::string("Tried to parse invalid, null JSON result! ") + noJson.what());
  }
  OnModelDownloaded();
}

void SafeModel::OnModelDownloaded() {
  // The member is emptied before the call, so the callback may start the next step and store a new
  // callback, which then isn't lost.
  const Action callback = std::exchange(callbackOnDownloaded, {});
  callback();
}
