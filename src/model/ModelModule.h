#pragma once

#include <memory>

#include "engine/Action.h"
#include "rules/Settings.h"

// A part of the game's tuning: reads its own keys from the one table that all modules share, each
// with an answer for when the key is missing. Until the model has arrived that is every answer.
class ModelModule {
 public:
  virtual ~ModelModule() = default;

  void AssignSettings(std::shared_ptr<const rules::Settings> to) { settings = std::move(to); }
  virtual void OnModelDownloaded() { OnModelModuleDownloaded(); }

  Action OnModelModuleDownloaded;  // for whoever prepares something from this module's values

 protected:
  bool IsOne(std::string_view key) const { return settings->GetInt(key) == 1; }
  bool IsNotZero(std::string_view key) const { return settings->GetInt(key) != 0; }

  std::shared_ptr<const rules::Settings> settings = std::make_shared<rules::Settings>();
};
