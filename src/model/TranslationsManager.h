#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "framework/Manager.h"
#include "rules/Languages.h"

class GameEvent;
class SafeModel;

// The text of a key in the player's language: Translate("continue"). The fallback is shown when the
// language lacks the key, and as long as the texts are on their way.
std::string Translate(std::string_view key, std::string_view fallback = "");

// Keeps the texts of one language, the device's own to begin with. content/texts/ holds a file for
// each.
class TranslationsManager : public Manager {
  COMPONENT(TranslationsManager, Manager)

 public:
  TranslationsManager();
  ~TranslationsManager() override;
  void Init() override;

  std::string GetText(std::string_view key, std::string_view fallback) const;

  // The same with {0}, {1}, … filled in, and empty without a text.
  std::string GetAndFillTheText(std::string_view key, const std::vector<std::string>& values) const;

  void UpdateCurrentLanguage(rules::LanguageId language);
  void StopRoutinesAndDownload();  // after each login
  bool translationsDownloaded() const { return translationsBeingDownloaded <= 0; }

  rules::LanguageId currentLanguage = rules::LanguageId::English;
  Ref<GameEvent> languageUpdatedEvent;  // new texts are here

 private:
  void StartDownloadModel();
  void OnModelDownloaded();

  std::shared_ptr<SafeModel> safeModel;
  int translationsBeingDownloaded = 0;
};
