#pragma once

#include <memory>
#include <string>
#include <vector>

#include "framework/Manager.h"

class ModelModule;
class SafeModel;

// The game's tuning, as the server sent it: prices, rewards, difficulty, switches. Each subject has
// a module that reads its values:
//
//   const int price = ModelManager::GetModule<LevelsModule>()->GetEntryCostAmountAtTier(progress);
//
// content/model/ holds the values that the game comes with, docs/model.md says how they work.
class ModelManager : public Manager {
  COMPONENT(ModelManager, Manager)

 public:
  ModelManager();
  ~ModelManager() override;
  void Init() override;

  template <class T>
  static T* GetModule() {
    return Get<ModelManager>()->template FindModule<T>();
  }

  // After each login. Until the answer is here, every value is its default.
  void StopRoutinesAndDownload();

  bool modelDownloaded() const { return _modelDownloaded; }  // at least once

  // A line a value, with words that it must or must not contain, see Settings::ToString.
  std::string ToString(
      const std::vector<std::string>& forbidden, const std::vector<std::string>& allowed) const;

 private:
  template <class T>
  T* FindModule() const {
    for (const auto& module : modules) {
      if (T* found = dynamic_cast<T*>(module.get())) return found;
    }
    return nullptr;
  }
  void ModelDownloaded();

  std::vector<std::unique_ptr<ModelModule>> modules;
  std::shared_ptr<SafeModel> safeModel;
  bool _modelDownloaded = false;
};
