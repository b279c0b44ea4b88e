/*
 * Brings in asset bundles for fonts, backgrounds, gardens, offers and surveys, and the level
 * files. After Init has settled whether local files are used, OnLogin starts a chain in which each
 * step begins when the one before has called back: fonts, backgrounds, required gardens, then
 * StartGame, which raises resourcesReadyEvent. In the first episode StartGame comes ahead of the
 * backgrounds, and the rest loads while the player plays. Levels go their own way, fetched ahead
 * by PrepareLevels or singly by GetSpecificLevel.
 */
#include "net/ResourcesManager.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/App.h"
#include "engine/Log.h"
#include "framework/GameEvent.h"
#include "model/AssetBundleModule.h"
#include "model/LevelsModule.h"
#include "model/ModelManager.h"
#include "model/TranslationsManager.h"
#include "net/ConnectionInfoManager.h"
#include "net/ProductionSettings.h"
#include "net/downloads/AssetBundleManager.h"
#include "net/downloads/CDNDownloader.h"

DESCRIBE_RECORD(ResourcesManager::GarderDownloaderConfig, bundleName, version, bundleUrl)
DESCRIBE(ResourcesManager, useLocalBundles, useLocalLevels, maxLevelOnLocalResource, levelsReserve,
    configs, backgroundVersion, resourcesReadyEvent, PrepareLevels, OnLogin)

namespace {

using AssetBundle = AssetBundleManager::AssetBundle;

const AssetBundleModule& Versions() { return *ModelManager::GetModule<AssetBundleModule>(); }

}  // namespace

void ResourcesManager::Init() {
  if (!Get<ConnectionInfoManager>()->IsGameCustom()) {
    useLocalBundles = ProductionSettings::Get().localAssetBundles;
  }
  // Comes last because it overrules both the build's switch and a custom game's own choice:
  // without a main URL there is nowhere to load bundles from.
  if (AssetBundleManager::mainUrl().empty()) useLocalBundles = useLocalLevels = true;
  CDNDownloader::InitLoadResourcesPaths();
}

// ---- The start

void ResourcesManager::OnLogin() {
  DownloadFonts(Do([this] { PrepareGardensAtStart(Do(&ResourcesManager::StartGame)); }));
}

void ResourcesManager::StartGame() {
  // Set before the event, so a listener that asks finds the resources ready.
  _isReady = true;
  resourcesReadyEvent->Raise();
}

void ResourcesManager::DownloadFonts(Action then) {
  if (!Get<TranslationsManager>()->asianLanguageInUse()) return then();
  AssetBundleManager::instance().GetAssetBundle(TranslationsManager::ASSET_NAME,
      TranslationsManager::FONT_PATH, Versions().GetFontsVersion(),
      Do([then](AssetBundle) { then(); }));
}

void ResourcesManager::PrepareGardensAtStart(Action callback) {
  // The 1 is the backgrounds bundle: three required gardens make 4.
  bundlesCount = static_cast<int>(FilerRequiredConfigs().size()) + 1;
  if (isInFirstEpisode) StartGame();
  // In the first episode StartGame has already run, so an empty callback goes along and the event
  // isn't raised twice.
  DownloadBackgrounds(isInFirstEpisode ? Action() : callback);
}

void ResourcesManager::DownloadBackgrounds(Action callback) {
  AssetBundleManager::instance().GetAssetBundle("backgrounds",
      fmt::format("Backgrounds{}", backgroundVersion), backgroundVersion,
      Do([this, callback](AssetBundle) {
        Log("[RESOURCES] Bundle backgrounds -> is ready");
        DownloadRequierdGardens(callback);
      }));
}

void ResourcesManager::ShowDownloadProgress(float ofThisBundle) {
  if (isInFirstEpisode) {
    currentDownloadProgress = 1;
  } else if (bundlesCount > 0) {
    // With 4 bundles and currentBundleIndex at 1, a half loaded bundle gives (0.5 + 1) / 4 =
    // 0.375. The condition above keeps a count of 0 from dividing.
    currentDownloadProgress = (ofThisBundle + currentBundleIndex) / bundlesCount;
  }
}

void ResourcesManager::OnGameRestarted() {
  Log("[RESOURCES] Discarded");
  currentDownloadProgress = 1;
}

// ---- Gardens

std::vector<ResourcesManager::GarderDownloaderConfig> ResourcesManager::FilerRequiredConfigs()
    const {
  std::vector<GarderDownloaderConfig> required;
  // The result follows the order of configs, and a name in requiredBundles without a config is
  // left out.
  std::ranges::copy_if(configs, std::back_inserter(required), [this](const auto& garden) {
    return std::ranges::find(requiredBundles, garden.bundleName) != requiredBundles.end();
  });
  return required;
}

void ResourcesManager::DownloadRequierdGardens(Action callback) {
  // Skips the gardens once: the exchange lowers the flag, so the next call downloads again.
  if (std::exchange(disableGardenDownload, false)) return callback();
  isCurrentlyDownloading = true;
  RequestBundleDownload(0, FilerRequiredConfigs(), callback);
}

void ResourcesManager::DownloadGarden(const std::string& id, Action callback) {
  const auto garden = std::ranges::find(configs, id, &GarderDownloaderConfig::bundleName);
  // An unknown id ends like a finished download, so the caller isn't left waiting.
  if (garden == configs.end()) return callback();
  RequestBundleDownload(0, {*garden}, callback);
}

// Loads one garden after another: each finished bundle calls this again with the next index. For
// two gardens the index runs 0, 1, 2, and 2 equals the size and calls back. An empty list calls
// back at once.
void ResourcesManager::RequestBundleDownload(
    size_t index, std::vector<GarderDownloaderConfig> gardens, Action callback) {
  if (index == gardens.size()) {
    isCurrentlyDownloading = false;
    return callback();
  }
  ++currentBundleIndex;
  const GarderDownloaderConfig garden = gardens[index];
  AssetBundleManager::instance().GetAssetBundle(garden.bundleName,
      garden.bundleUrl + std::to_string(garden.version), garden.version, Do([=, this](AssetBundle) {
        Log(fmt::format("[RESOURCES] Bundle {} -> is ready. {} out of {}", garden.bundleName,
            currentBundleIndex, gardens.size()));
        RequestBundleDownload(index + 1, gardens, callback);
      }));
}

// ---- On demand

void ResourcesManager::DownloadOfferpackAssetBundle(
    const std::string& bundleName, BundleListener callback) {
  const uint32_t version = Versions().GetOfferpackAssetBundleVersion();
  // The version is part of the path as well, so a new one in the model leads to another path: 7
  // gives Offerpacks7.
  AssetBundleManager::instance().GetAssetBundle(bundleName, fmt::format("Offerpacks{}", version),
      version, Do([this, callback](AssetBundle bundle) {
        Log("[RESOURCES] Oferrpack: " + Owner().name + " bundle -> is ready");
        callback(bundle);
      }));
}

void ResourcesManager::DownloadBonusOfferAssetBundle(
    const std::string& bundleName, BundleListener callback) {
  const uint32_t version = Versions().GetBonusOfferAssetBundleVersion();
  AssetBundleManager::instance().GetAssetBundle(bundleName, fmt::format("BonusOffer{}", version),
      version, Do([this, callback](AssetBundle bundle) {
        Log("Bonus offer: " + Owner().name + " bundle -> is ready");
        callback(bundle);
      }));
}

void ResourcesManager::DownloadSurveyAssetBundle(const std::string& bundleName, Action callback) {
  const uint32_t version = Versions().GetSurveyAssetBundleVersion();
  AssetBundleManager::instance().GetAssetBundle(bundleName,
      fmt::format("Surveys/Survey{}", version), version, Do([this, callback](AssetBundle) {
        Log("[RESOURCES] Survey: " + Owner().name + " bundle -> is ready");
        callback();
      }));
}

// ---- Levels

void ResourcesManager::PrepareLevels() {
  const int next = levelProgress() + 1;
  if (useLocalLevels || maxLevelOnLocalResource >= next) return;
  // With progress 9 and a reserve of 5, levels 10 to 14 are fetched and lastLoadedLevel becomes
  // 14. Calls with next at 11, 12 or 13 stop here, and at 14 the range 14 to 18 follows.
  if (next < lastLoadedLevel) {
    return Log("[RESOURCES] Levels on CDN: Skiped dowloading level this time");
  }
  const LevelsModule& order = *ModelManager::GetModule<LevelsModule>();
  for (int index = next; index < next + levelsReserve; ++index) {
    const std::string name = order.GetLevelNameAt(index);
    if (name.empty()) break;  // behind the last one
    GetSpecificLevel(name, {});
    lastLoadedLevel = index;
  }
  Log(fmt::format("[RESOURCES] Levels on CDN: Prepared levels in range: {}-{}", next,
      next + levelsReserve - 1));
}

void ResourcesManager::GetSpecificLevel(
    const std::string& levelName, LevelListener onLevelDownloaded) {
  // The game's own files come first where they reach far enough. A miss isn't final but goes on to
  // the CDN.
  if (useLocalLevels || maxLevelOnLocalResource >= levelProgress() + 1) {
    if (auto level = GetLevelLocally(levelName)) return onLevelDownloaded(std::move(level));
  }
  const std::string folder = fmt::format("Levels/Levels{}", Versions().GetLevelsBundleVersion());
  CDNDownloader::DownloadLevel(
      levelName, folder, folder, [this, levelName, onLevelDownloaded](const std::string& text) {
        // An empty text counts as a failed download. The local file is then the last resort,
        // unless useLocalLevels has already had it tried above.
        if (!text.empty() || useLocalLevels) return onLevelDownloaded(text);
        Log(
            fmt::format("[RESOURCES] Levels on CDN: Tried to dowload level {} but failed, trying "
                        "to get it locally",
                levelName));
        // This can hand on an empty optional, so listeners have to expect a level that is found
        // nowhere.
        onLevelDownloaded(GetLevelLocally(levelName));
      });
}

std::optional<std::string> ResourcesManager::GetLevelLocally(const std::string& levelName) const {
  std::optional<std::string> text = App::Current().files.Read("levels/" + levelName + ".json");
  Log(text ? "[RESOURCES] Levels on CDN: Level " + levelName + " found loccaly!"
           : "[RESOURCES] Levels on CDN: Failed to find level loccaly!");
  return text;
}
