#pragma once

#include <optional>
#include <string>

#include "framework/Manager.h"

// Finds the content that a player needs and that may come from elsewhere: the levels.
class ResourcesManager : public Manager {
  COMPONENT(ResourcesManager, Manager)

 public:
  // Gets the file's text, or nothing when there is no such level.
  using LevelListener = Callback<std::optional<std::string>>;

  void Init() override {}

  // ---- At the start of the game, when the player's data are there
  void PrepareLevels() {}  // reads ahead
  void OnLogin() {}

  void GetSpecificLevel(const std::string& levelName, LevelListener onLevelDownloaded);
  std::optional<std::string> GetLevelLocally(const std::string& levelName) const;
};
