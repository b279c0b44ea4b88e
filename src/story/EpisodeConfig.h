#pragma once

#include <string>
#include <vector>

#include "engine/Content.h"
#include "engine/Picture.h"

// A task of the notebook: it costs stars, and plays a dialogue. Its price stands in the model,
// under its id.
class TaskConfig : public Asset {
  COMPONENT(TaskConfig, Asset)

 public:
  void Validate() const override;

  std::string id;
  std::string title, description;  // for languages without the texts "ID.title", "ID.description"
  std::string dialogueName;
  bool autoStart = false;  // it is never offered, but follows by itself
  Ref<Picture> taskSprite;
};

// A chapter of the story.
class EpisodeConfig : public Asset {
  COMPONENT(EpisodeConfig, Asset)

 public:
  void Validate() const override;

  Ref<EpisodeConfig> previousEpisode;
  std::string episodeId;               // as the server knows it
  std::string episodeKey;              // its title is the text "KEY.name"
  std::vector<Ref<TaskConfig>> tasks;  // in their order; the last one ends the episode
  std::string afterEpisodeEndDialog;
  Ref<TaskConfig> TaskToAddWhenOutOfContent;
  std::vector<std::string> reguiredBundlesNames;  // the gardens in which it plays
};
