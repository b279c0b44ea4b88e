#pragma once

#include <string>
#include <vector>

#include "engine/Content.h"
#include "engine/Picture.h"
#include "mechanics/Reward.h"

// A task of the notebook: it costs stars, and plays a dialogue. Its price stands in the model,
// under its id.
class TaskConfig : public Asset {
  COMPONENT(TaskConfig, Asset)

 public:
  void Validate() const override;
  int Price() const;          // stars
  std::string Title() const;  // in the player's language
  std::string Description() const;

  // How the story begins. The opening never stands in the notebook; what follows it does for who
  // isn't taught.
  static bool IsOpening(const std::string& id) { return id == "play"; }
  static bool IsIntroTask(const std::string& id) { return IsOpening(id) || id == "play B"; }

  std::string id;
  std::string title, description;  // for languages without the texts "ID.title", "ID.description"
  std::string dialogueName;
  bool autoStart = false;  // it is never offered, but follows by itself
  Ref<Picture> taskSprite;
  bool isLocked = false;  // by a tutorial
};

// A chapter of the story.
class EpisodeConfig : public Asset {
  COMPONENT(EpisodeConfig, Asset)

 public:
  void Validate() const override;

  bool CheckIfHasTask(const std::string& taskId) const;
  bool IsLastTask(const std::string& taskId) const;
  Ref<TaskConfig> FindTask(const std::string& id) const;  // also of the episode before; or null
  Ref<TaskConfig> GetAutoStartTask(const std::string& lastTask) const;  // the next one, or null

  Ref<EpisodeConfig> previousEpisode;
  std::string episodeId;               // as the server knows it
  std::string episodeKey;              // its title is the text "KEY.name"
  std::vector<Ref<TaskConfig>> tasks;  // in their order; the last one ends the episode
  std::string afterEpisodeEndDialog;
  Ref<TaskConfig> TaskToAddWhenOutOfContent;
  std::vector<std::string> reguiredBundlesNames;  // the gardens in which it plays

  // For the whole episode, as the server says.
  bool hasReward = false;              // any, also if this game knows none of them
  std::vector<RewardWrapper> rewards;  // those that it knows, the main one first
};
