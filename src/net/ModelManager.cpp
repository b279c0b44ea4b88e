/*
 * Owns the modules that read the model's settings, and renews the model behind them. Once the
 * managers are initialised, a new SafeModel is made, its settings are given to the modules and its
 * download starts. When that is done, the modules are told in their order and the target frame
 * rate is taken over. Each further call of StopRoutinesAndDownload repeats this with a fresh
 * model.
 */
#include "net/ModelManager.h"

#include <algorithm>

#include "engine/App.h"
#include "engine/Log.h"
#include "net/AssetBundleModule.h"
#include "net/BoosterModule.h"
#include "net/CurrencyModule.h"
#include "net/DifficultyModule.h"
#include "net/DynamicMinigameSystemModule.h"
#include "net/FacebookModule.h"
#include "net/FeaturesModule.h"
#include "net/GradingModule.h"
#include "net/HelpModule.h"
#include "net/LeagueModule.h"
#include "net/LevelsModule.h"
#include "net/OfferpacksModule.h"
#include "net/PowerUpAnimationModule.h"
#include "net/RateUsModule.h"
#include "net/SafeModel.h"
#include "net/SettingModule.h"
#include "net/SplashScreenModule.h"
#include "net/StreakModule.h"
#include "net/SupportEmailModule.h"
#include "net/TasksModule.h"
#include "net/TutorialModule.h"
#include "net/WheelModule.h"

DESCRIBE(ModelManager)

namespace {

template <class... Modules>
std::vector<std::unique_ptr<ModelModule>> MakeModules() {
  // Filled by push_back because unique pointers cannot be copied out of an initialiser list. The
  // fold runs from left to right, so the order of the type list is kept.
  std::vector<std::unique_ptr<ModelModule>> modules;
  (modules.push_back(std::make_unique<Modules>()), ...);
  return modules;
}

}  // namespace

// In the order in which they are told of a new model.
ModelManager::ModelManager()
    : modules(MakeModules<LevelsModule, StreakModule, CurrencyModule, BoosterModule,
          DifficultyModule, TutorialModule, FeaturesModule, TasksModule, SettingModule, HelpModule,
          SupportEmailModule, RateUsModule, OfferpacksModule, WheelModule, FacebookModule,
          GradingModule, AssetBundleModule, LeagueModule, DynamicMinigameSystemModule,
          SplashScreenModule, PowerUpAnimationModule>()) {}

ModelManager::~ModelManager() = default;

// Whoever is told of the model must have been initialised, so it comes behind all managers.
void ModelManager::Init() {
  ManagersContainer::get()->managersInitialized.push_back(
      Do(&ModelManager::StopRoutinesAndDownload));
}

void ModelManager::StopRoutinesAndDownload() {
  safeModel = std::make_shared<SafeModel>(SafeModel::Mode::TWO_STEPS_SETTINGS);
  // This comes before the download starts, so that the modules already have the new model's
  // settings when they are told of its arrival.
  for (const auto& module : modules) module->AssignSettings(safeModel->settings);
  safeModel->StartDownloadFromServer(Do(&ModelManager::ModelDownloaded));
}

void ModelManager::ModelDownloaded() {
  _modelDownloaded = true;
  Log("Model was downloaded");
  for (const auto& module : modules) module->OnModelDownloaded();
  // Read after the modules have been told. A setting of 0 or below gives 1.
  App::Current().targetFrameRate = std::max(1, FindModule<SettingModule>()->GetTargetFPS());
}

std::string ModelManager::ToString(
    const std::vector<std::string>& forbidden, const std::vector<std::string>& allowed) const {
  // Empty until the first download has been started.
  return safeModel ? safeModel->settings->ToString(forbidden, allowed) : "";
}
