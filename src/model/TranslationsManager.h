#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Panels.h"
#include "framework/Manager.h"
#include "rules/Languages.h"

class GameEvent;
class SafeModel;
class Text;

// The text of a key in the player's language: Translate("continue"). The fallback is shown when the
// language lacks the key, and as long as the texts are on their way.
std::string Translate(std::string_view key, std::string_view fallback = "");

// "Level {0}" with {"5"} is "Level 5".
std::string FillIn(const std::string& text, const std::vector<std::string>& values);

// Keeps the texts of one language, the device's own to begin with. content/texts/ holds a file for
// each. Fonts follow the language by themselves, see engine/Fonts.h.
class TranslationsManager : public Manager, public PanelEvents {
  COMPONENT(TranslationsManager, Manager)

 public:
  // The bundle with the fonts of the Asian languages, and its folder on the content host.
  static constexpr const char* ASSET_NAME = "fonts";
  static constexpr const char* FONT_PATH = "Fonts/Asian1";

  TranslationsManager();
  ~TranslationsManager() override;
  void Init() override;

  std::string GetText(std::string_view key, std::string_view fallback) const;

  // The same with {0}, {1}, … filled in, and empty without a text.
  std::string GetAndFillTheText(std::string_view key, const std::vector<std::string>& values) const;

  std::string GetConnectionErrorText() const;

  // How code shows a text: it follows when the language changes. Nothing without a textHolder.
  // Values take the places of {0}, {1}, …
  static void LocalizeTextHolder(const Ref<Text>& textHolder, const std::string& key,
      const std::string& fallback = "", const std::vector<std::string>& values = {});

  // The currencies that the shop may show, as the model said when somebody first asked.
  const std::vector<std::string>& currenciesCodesToShow();

  void UpdateCurrentLanguage(rules::LanguageId language);
  void SetLanguage(rules::LanguageId language) { UpdateCurrentLanguage(language); }
  bool asianLanguageInUse() const;

  // For developers: the name of the new language shows for a moment.
  void DownloadNextLanguage() { Step(1); }
  void DownloadPreviousLanguage() { Step(-1); }

  void StopRoutinesAndDownload();  // after each login
  bool translationsDownloaded() const { return translationsBeingDownloaded <= 0; }

  rules::LanguageId currentLanguage = rules::LanguageId::English;
  Ref<GameEvent> languageUpdatedEvent;  // new texts are here

 private:
  void StartDownloadModel();
  void OnModelDownloaded();
  void Step(int direction);
  bool HasPanels() const override;
  void OnPanels() override;

  std::shared_ptr<SafeModel> safeModel;
  int translationsBeingDownloaded = 0;
  double hideNewLanguageDisplayTime = 0;  // real time of the App
  std::optional<std::vector<std::string>> _currenciesCodesToShow;
};
