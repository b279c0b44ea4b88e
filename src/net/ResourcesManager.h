#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/Content.h"
#include "framework/Manager.h"

class Bundle;
class GameEvent;

// Decides what the player needs of the content that doesn't come with the game, and when: bundles
// at the start and on demand, and levels a few ahead. Without the content host the game goes on
// with what it has. docs/downloads.md has the whole story.
class ResourcesManager : public Manager {
  COMPONENT(ResourcesManager, Manager)

 public:
  // Gets the file's text. None, or an empty one: there is no such level.
  using LevelListener = Callback<std::optional<std::string>>;
  using BundleListener = Callback<std::shared_ptr<const Bundle>>;  // null: it can't be had

  // A garden that the content host has.
  struct GarderDownloaderConfig {
    RECORD(GarderDownloaderConfig)

    std::string bundleName;  // as episodes ask for it
    int version = 1;
    std::string bundleUrl;  // its folder on the host, without the version
  };

  void Init() override;

  // ---- At the start of the game, when the player's data are there
  void PrepareLevels();  // reads ahead
  void OnLogin();        // fetches fonts, backgrounds and gardens, then starts the game

  // ---- Levels
  void GetSpecificLevel(const std::string& levelName, LevelListener onLevelDownloaded);
  std::optional<std::string> GetLevelLocally(const std::string& levelName) const;

  // ---- Gardens
  void DownloadRequierdGardens(Action callback = {});           // those of requiredBundles
  void DownloadGarden(const std::string& id, Action callback);  // also when it can't be had
  void DontDownloadgardens() { disableGardenDownload = true; }  // when they are due the next time

  // ---- On demand
  void DownloadOfferpackAssetBundle(const std::string& bundleName, BundleListener callback);
  void DownloadBonusOfferAssetBundle(const std::string& bundleName, BundleListener callback);
  void DownloadSurveyAssetBundle(const std::string& bundleName, Action callback);

  void OnGameRestarted();  // nobody waits for what is still under way
  void OnDownloadFinish() { isCurrentlyDownloading = false; }
  bool IsCurrentlyDownloading() const { return isCurrentlyDownloading; }
  bool isReady() const { return _isReady; }  // the game can start, or has
  void ShowDownloadProgress(float ofThisBundle);  // 0 to 1

  // ---- Brought by those who know
  std::function<int()> levelProgress = [] { return 0; };  // how many levels the player has won
  std::vector<std::string> requiredBundles;               // the gardens of his episode
  bool isInFirstEpisode = false;  // then the game starts at once, and downloads follow

  std::vector<GarderDownloaderConfig> configs;  // the gardens that the content host has

  bool useLocalBundles = false;       // from content's folder Bundles/, and never from the host
  float currentDownloadProgress = 0;  // 0 to 1, of the download at the start

 private:
  void PrepareGardensAtStart(Action callback);
  void DownloadFonts(Action then);
  void DownloadBackgrounds(Action callback);
  std::vector<GarderDownloaderConfig> FilerRequiredConfigs() const;
  void RequestBundleDownload(
      size_t index, std::vector<GarderDownloaderConfig> gardens, Action callback);
  void StartGame();

  bool useLocalLevels = false;      // those that the game came with, as long as it has them
  int maxLevelOnLocalResource = 5;  // up to this level of the player, they come first
  int levelsReserve = 0;            // so many are fetched ahead
  int backgroundVersion = 1;
  Ref<GameEvent> resourcesReadyEvent;  // the game can start

  int bundlesCount = 0;        // of the download at the start
  int currentBundleIndex = 0;  // how many gardens were asked for
  bool _isReady = false;
  bool isCurrentlyDownloading = false;
  bool disableGardenDownload = false;
  int lastLoadedLevel = 0;  // the last one that was fetched ahead
};
