#pragma once

#include "framework/Manager.h"

class TournamentScoreConfig;

// The league or tournament that the player takes part in. There is none yet.
class LeaguesManager : public Manager {
  COMPONENT(LeaguesManager, Manager)

 public:
  void Init() override {}

  bool IsPlayerInLeague() const { return false; }          // it has levels of its own
  bool IsPlayerAssignedInLeague() const { return false; }  // the same, and he has played there
  bool IsPlayerInTournament() const { return false; }
  bool IsPlayerInAnyLeague() const { return false; }
  bool IsLosingPointsInTournament() const { return false; }  // if he leaves the level

  // While a level is played, when a goal has counted.
  void TryShowTournamentDiversityProgressDuringMinigame(TournamentScoreConfig&) {}

  int GetLevelProgress() const;  // the number of the level that is next, as the player sees it

  // ---- When the garden opens
  void TryToShowQueuedLeagueRewardsPopup() {}
  void TryToGetMastersLeague() {}
  void ShowRewardPopupAtTheEndOfQueue(int levelProgress) {}

  void ForgetAddedTrophies() { trophiesAdded = 0; }  // a panel has shown them

  // Whether the player has been asked under which name and picture the others shall see him.
  bool WasNameSet() const;
  void SetNameWasSet();

  int trophiesAdded = 0;  // since they were shown last
};
