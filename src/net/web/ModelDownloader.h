#pragma once

#include <filesystem>
#include <functional>
#include <optional>
#include <string>

#include "rules/Json.h"
#include "rules/Languages.h"

// Fetches a model, or a language's texts, from the web server. Whoever asks is called back once
// they are here and can be read.
class AbstractModelDownloader {
 public:
  using OnModelDownloaded = std::function<void(const rules::Json& json)>;

  AbstractModelDownloader(std::string gamename, std::string homeURL);
  virtual ~AbstractModelDownloader() = default;

  virtual void Download(OnModelDownloaded onModelDownloaded, const std::string& url = {}) const = 0;

  std::string gamename;
  std::string homeURL, productionURL;  // with a slash at their ends
};

// By the game's name alone. An empty answer counts: it hands over null.
class ModelDownloader : public AbstractModelDownloader {
 public:
  using AbstractModelDownloader::AbstractModelDownloader;

  void Download(OnModelDownloaded onModelDownloaded, const std::string& url = {}) const override;
};

// From an address that says what is wanted.
class OneStepModelDownloader : public AbstractModelDownloader {
 public:
  enum class Mode { SETTINGS, TRANSLATIONS };

  OneStepModelDownloader(std::string gamename, std::string homeURL, Mode mode)
      : AbstractModelDownloader(std::move(gamename), std::move(homeURL)), mode(mode) {}

  void Download(OnModelDownloaded onModelDownloaded, const std::string& url = {}) const override;
  std::string GetSettingsURL() const;
  std::string GetTranslationsURL(const std::string& language) const;

  static std::optional<rules::LanguageId>& languageToDownload();  // none: the device's own

 private:
  Mode mode;
};

// From the address that the server has named when it was asked at GetAskServerForModelURL.
class TwoStepsModelDownloader : public AbstractModelDownloader {
 public:
  enum class Mode { SETTINGS, TRANSLATIONS };

  TwoStepsModelDownloader(std::string gamename, std::string homeURL, Mode mode);

  void Download(OnModelDownloaded onModelDownloaded, const std::string& url) const override;
  std::string GetAskServerForModelURL() const;

  // Developers find what came last there, as modelOld.txt. At first the desktop; empty: nowhere.
  std::filesystem::path copyFolder;

 private:
  Mode mode;
};
