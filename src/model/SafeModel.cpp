/*
 * Fetches a model or a language's texts, from the server if it takes the request and otherwise
 * from the packaged files. Both ways meet in OnModel or OnTranslations, which parse the documents,
 * append them to the table that others may already hold, and run the callback.
 */
#include "model/SafeModel.h"

#include <stdexcept>

#include "engine/App.h"
#include "engine/Log.h"
#include "framework/Manager.h"
#include "model/ModelSource.h"
#include "model/TranslationsManager.h"
#include "rules/JSONToSettings.h"
#include "rules/Json.h"

namespace {

rules::ModelDocuments PackagedModel() {
  rules::ModelDocuments documents;
  for (size_t i = 0; i < documents.size(); ++i) {
    const std::string file = std::string("model/") + rules::modelDocumentNames[i] + ".json";
    // A missing file counts as an empty JSON object.
    documents[i] = App::Current().files.Read(file).value_or("{}");
  }
  return documents;
}

rules::LanguageId Language() { return Manager::Get<TranslationsManager>()->currentLanguage; }

// Tries the language's own file, then the English one, and ends with an empty object.
std::string PackagedTexts(rules::LanguageId language) {
  const Files& files = App::Current().files;
  const std::string file = "texts/" + std::string(rules::TextFileOf(language)) + ".json";
  if (const auto texts = files.Read(file)) return *texts;
  return files.Read("texts/en.json").value_or("{}");
}

}  // namespace

void SafeModel::StartDownloadFromServer(Action callback) {
  // Stored before the server is asked, since AskServer takes the owner from it and the answer runs
  // it.
  callbackOnDownloaded = std::move(callback);
  if (AskServer()) return;
  switch (mode) {
    case Mode::TWO_STEPS_SETTINGS: return OnModel(PackagedModel());
    case Mode::TWO_STEPS_TRANSLATIONS: return OnTranslations(PackagedTexts(Language()));
  }
}

bool SafeModel::AskServer() {
  ModelSource* server = Manager::Get<ModelSource>();
  if (!server) return false;
  const Object& owner = *callbackOnDownloaded.Owner();
  // The lambdas hold this pointer, so the object lives until the answer comes, even if its creator
  // has let go of it. It must therefore be owned by a shared_ptr; otherwise shared_from_this
  // throws.
  const auto self = shared_from_this();
  if (mode == Mode::TWO_STEPS_SETTINGS) {
    return server->GetModel({owner, [self](const auto& documents) { self->OnModel(documents); }});
  }
  return server->GetTranslations(std::string(NameOf(Language())),
      {owner, [self](const std::string& texts) { self->OnTranslations(texts); }});
}

void SafeModel::OnModel(const rules::ModelDocuments& documents) {
  try {
    // ReadModel finishes before anything is appended, so when it throws the table stays as it was.
    settings->AppendSettingsFrom(rules::ReadModel(documents));
  } catch (const std::runtime_error& error) {
    LogError(error.what());
    if (ModelSource* server = Manager::Get<ModelSource>()) server->OnStartFailed();
    return;
  }
  OnModelDownloaded();
}

void SafeModel::OnTranslations(const std::string& document) {
  try {
    const rules::Json texts = rules::ParseJson(document, rules::DoubleKeys::LastWins);
    settings->AppendSettingsFrom(rules::JSONToSettings::ParseTwoStepsSettings(texts));
  } catch (const std::invalid_argument& noObject) {
    // invalid_argument is a logic_error, not a runtime_error, so it needs a handler of its own.
    LogWarning(noObject.what());
  } catch (const std::runtime_error& noJson) {
    LogWarning(std::string("Tried to parse invalid, null JSON result! ") + noJson.what());
  }
  OnModelDownloaded();
}

void SafeModel::OnModelDownloaded() {
  // Taken out before it runs, so this object no longer holds it, and a callback that is stored
  // during the run isn't wiped afterwards.
  const Action callback = std::exchange(callbackOnDownloaded, {});
  callback();
}
