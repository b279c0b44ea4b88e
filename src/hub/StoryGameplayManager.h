#pragma once

#include <string>

#include "player/GameplayManager.h"

class StoryEnded;

// Leads a new player through the first story, the first level and the second story into the garden.
// Each step is remembered on this device, so whoever leaves in between goes on there.
class StoryGameplayManager : public GameplayManager {
  COMPONENT(StoryGameplayManager, GameplayManager)

 public:
  void OnLevelEnded() override;
  void OnStoryEnded(StoryEnded& story);  // called by its event

 private:
  void OpenFirstScreen() override;
  void CheckTutorial();
  void LoadFirstLevel();
  void PlaySecondTutorialStory();
  bool CheckIfAllAutoStatesAreDone() const;
  static void PlayStory(const std::string& task);
};
