#include "model/TranslationsManager.h"

#include <SDL2/SDL_locale.h>
#include <SDL2/SDL_stdinc.h>
#include <fmt/args.h>
#include <fmt/format.h>

#include "engine/App.h"
#include "engine/Fonts.h"
#include "framework/GameEvent.h"
#include "net/SafeModel.h"

DESCRIBE(TranslationsManager, languageUpdatedEvent)

namespace {

rules::LanguageId DeviceLanguage() {
  const std::unique_ptr<SDL_Locale, void (*)(void*)> preferred(SDL_GetPreferredLocales(), SDL_free);
  if (!preferred || !preferred->language) return rules::LanguageId::Unknown;
  std::string locale = preferred->language;
  if (preferred->country) locale = locale + "-" + preferred->country;
  return rules::LanguageOfLocale(locale);
}

}  // namespace

std::string Translate(std::string_view key, std::string_view fallback) {
  const TranslationsManager* manager = Manager::Get<TranslationsManager>();
  return manager ? manager->GetText(key, fallback) : std::string(fallback);
}

TranslationsManager::TranslationsManager() = default;
TranslationsManager::~TranslationsManager() = default;

void TranslationsManager::Init() { UpdateCurrentLanguage(DeviceLanguage()); }

void TranslationsManager::UpdateCurrentLanguage(rules::LanguageId language) {
  currentLanguage = language;
  App::State<Fonts>().SetLanguage(std::string(rules::TextFileOf(language)));
  StartDownloadModel();
}

void TranslationsManager::StopRoutinesAndDownload() { StartDownloadModel(); }

void TranslationsManager::StartDownloadModel() {
  ++translationsBeingDownloaded;
  safeModel = std::make_shared<SafeModel>(SafeModel::Mode::TWO_STEPS_TRANSLATIONS);
  safeModel->StartDownloadFromServer(Do(&TranslationsManager::OnModelDownloaded));
}

void TranslationsManager::OnModelDownloaded() {
  if (languageUpdatedEvent) languageUpdatedEvent->Raise();
  --translationsBeingDownloaded;
}

std::string TranslationsManager::GetText(std::string_view key, std::string_view fallback) const {
  return safeModel ? safeModel->settings->GetString(key, fallback) : std::string(fallback);
}

std::string TranslationsManager::GetAndFillTheText(
    std::string_view key, const std::vector<std::string>& values) const {
  const std::string text = GetText(key, "");
  fmt::dynamic_format_arg_store<fmt::format_context> arguments;
  for (const std::string& value : values) arguments.push_back(value);
  try {
    return fmt::vformat(text, arguments);
  } catch (const fmt::format_error&) {
    return text;  // a translator's slip: better a text with a hole than none
  }
}
