#pragma once

#include <string>

#include "player/GameplayManager.h"

class GameEvent;
class StoryEnded;

// Leads a new player through the first story, the first level and the second story into the garden.
// Each step is remembered on this device, so whoever leaves in between goes on there.
class StoryGameplayManager : public GameplayManager {
  COMPONENT(StoryGameplayManager, GameplayManager)

 public:
  void OnLevelEnded() override;
  bool IsFirstWinTaught() const override;
  void PlaySecondTutorialStory() override;
  void OnStoryEnded(StoryEnded& story);  // called by its event

 private:
  void OpenFirstScreen() override;
  void GoOnWithStory();
  void OfferDebugTask() const;
  void TakeOverProgress() const;
  void CheckTutorial();
  void LoadFirstLevel();
  Routine ShowFirstWinCO();
  bool CheckIfAllAutoStatesAreDone() const;
  static void PlayStory(const std::string& task);

  Ref<GameEvent> winFirstTimeEvent;
  std::string debugTask;  // for developers: offered at each start, also when it was done
};
