#include "net/ResourcesManager.h"

#include "engine/App.h"
#include "engine/Log.h"

DESCRIBE(ResourcesManager, PrepareLevels, OnLogin)

void ResourcesManager::GetSpecificLevel(
    const std::string& levelName, LevelListener onLevelDownloaded) {
  onLevelDownloaded(GetLevelLocally(levelName));
}

std::optional<std::string> ResourcesManager::GetLevelLocally(const std::string& levelName) const {
  std::optional<std::string> text = App::Current().files.Read("levels/" + levelName + ".json");
  Log(text ? "[RESOURCES] Levels on CDN: Level " + levelName + " found loccaly!"
           : "[RESOURCES] Levels on CDN: Failed to find level loccaly!");
  return text;
}
