#pragma once

#include <memory>
#include <string>

#include "engine/Action.h"
#include "rules/ModelDocuments.h"

// One download of the game's tuning, or of a language's texts, into a table of its own. Whoever
// holds the table sees the values as soon as they have arrived.
class SafeModel : public std::enable_shared_from_this<SafeModel> {
 public:
  enum class Mode { TWO_STEPS_SETTINGS, TWO_STEPS_TRANSLATIONS };

  explicit SafeModel(Mode mode) : mode(mode) {}

  // Before the game has logged in, and where there is no server, the answer is what the game came
  // with.
  void StartDownloadFromServer(Action callback);

  // A model that can't be read changes nothing and calls nobody: one bad document rejects all.
  // Texts that can't be read leave their table empty, and the callback runs.
  void OnModel(const rules::ModelDocuments& documents);
  void OnTranslations(const std::string& document);

  const std::shared_ptr<rules::Settings> settings = std::make_shared<rules::Settings>();

 private:
  bool AskServer();
  void OnModelDownloaded();

  const Mode mode;
  Action callbackOnDownloaded;
};
