/*
 * Builds one module for each subject and gives them a new shared table at the start of each
 * download. The modules hold that table before it is filled, so the values show up in them once
 * the download has written them, with no second assignment. Then the modules are told, in the
 * order of the constructor's list, and the frame rate is set from the new values.
 */
#include "model/ModelManager.h"

#include <algorithm>

#include "engine/App.h"
#include "engine/Log.h"
#include "model/AssetBundleModule.h"
#include "model/BoosterModule.h"
#include "model/CurrencyModule.h"
#include "model/DifficultyModule.h"
#include "model/DynamicMinigameSystemModule.h"
#include "model/FacebookModule.h"
#include "model/FeaturesModule.h"
#include "model/GradingModule.h"
#include "model/HelpModule.h"
#include "model/IAPModel.h"
#include "model/LeagueModule.h"
#include "model/LevelsModule.h"
#include "model/ModelSource.h"
#include "model/OfferpacksModule.h"
#include "model/PowerUpAnimationModule.h"
#include "model/RateUsModule.h"
#include "model/SafeModel.h"
#include "model/SettingModule.h"
#include "model/SplashScreenModule.h"
#include "model/StreakModule.h"
#include "model/SupportEmailModule.h"
#include "model/TasksModule.h"
#include "model/TutorialModule.h"
#include "model/WheelModule.h"

DESCRIBE(ModelManager)

namespace {

template <class... Modules>
std::vector<std::unique_ptr<ModelModule>> MakeModules() {
  // A braced list would have to copy its unique_ptrs, which can't be copied. The fold pushes from
  // left to right instead, so the modules keep the order of the template arguments.
  std::vector<std::unique_ptr<ModelModule>> modules;
  (modules.push_back(std::make_unique<Modules>()), ...);
  return modules;
}

}  // namespace

// In the order in which they are told of a new model.
ModelManager::ModelManager()
    : modules(MakeModules<LevelsModule, StreakModule, CurrencyModule, BoosterModule,
          DifficultyModule, TutorialModule, FeaturesModule, TasksModule, IAPModel, SettingModule,
          HelpModule, SupportEmailModule, RateUsModule, OfferpacksModule, WheelModule,
          FacebookModule, GradingModule, AssetBundleModule, LeagueModule,
          DynamicMinigameSystemModule, SplashScreenModule, PowerUpAnimationModule>()) {}

// Defined here, where ModelModule is complete: the header only declares it, and the unique_ptrs
// must delete it.
ModelManager::~ModelManager() = default;

// The login asks for the model. Where there is no server to log in to, it is read when all managers
// have been initialised, since it tells some of them.
void ModelManager::Init() {
  if (Get<ModelSource>()) return;
  ManagersContainer::get()->managersInitialized.push_back(
      Do(&ModelManager::StopRoutinesAndDownload));
}

void ModelManager::StopRoutinesAndDownload() {
  // A fresh table each time, so a key that the new model lacks doesn't keep its value from the
  // former one.
  safeModel = std::make_shared<SafeModel>(SafeModel::Mode::TWO_STEPS_SETTINGS);
  // Must come before the download starts: without a server the answer is read, and the modules are
  // told, before StartDownloadFromServer returns.
  for (const auto& module : modules) module->AssignSettings(safeModel->settings);
  safeModel->StartDownloadFromServer(Do(&ModelManager::ModelDownloaded));
}

void ModelManager::ModelDownloaded() {
  _modelDownloaded = true;
  Log("Model was downloaded");
  for (const auto& module : modules) module->OnModelDownloaded();
  // A target of 0 or less becomes 1. Without the key it is 60.
  App::Current().targetFrameRate = std::max(1, FindModule<SettingModule>()->GetTargetFPS());
}

std::string ModelManager::ToString(
    const std::vector<std::string>& forbidden, const std::vector<std::string>& allowed) const {
  // There is no table to print before the first download was started.
  return safeModel ? safeModel->settings->ToString(forbidden, allowed) : "";
}
