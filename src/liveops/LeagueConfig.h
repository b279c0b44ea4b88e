#pragma once

#include <string>
#include <vector>

#include "engine/Content.h"
#include "mechanics/Reward.h"

class AllTournamentScoreConfigs;
class TournamentScoreConfig;

// What the game knows of a competition before the server lets one run: its kind and its looks. What
// is won and what counts comes with the server's announcement, each time anew.
class LeagueConfig : public Asset {
  COMPONENT(LeagueConfig, Asset)

 public:
  using RewardWrapperList = std::vector<RewardWrapper>;

  // ---- What counts
  // All goals begin to count, and none is chosen.
  void InitializeScoreConfigs();
  void AddToScoreConfigs(const std::string& goalId, int multiplier);  // an unknown one counts never
  int GetScore(bool win) const;  // points that the level brings, as it stands
  void ResetScore();
  void StopCounting();  // it is over
  bool Counts(const TournamentScoreConfig& goal) const;
  bool IsCollectingStars() const;
  int GetLevelsInRow() const;                         // won in a row; 0 where that doesn't count
  std::string GetTournementGoalDescritption() const;  // "Stars / Wins"

  // ---- What is won
  void AddToRewardsList(RewardWrapperList rewards) { rewardslist.push_back(std::move(rewards)); }
  const RewardWrapperList* GetRewards(int rank) const;  // null beyond the last place that wins
  const std::string& GetLeagueRewardScreen(bool won) const;

  std::string Id;                       // as the server names it; its texts begin with it, too
  std::string buttonId;                 // of the garden's button for it
  bool needsSpecialQueue = false;       // a league: it has levels of its own. Else a tournament
  bool finishesWithContent = false;     // also when the player has no level left
  bool hasAdditionalPanel = false;      // the garden counts its points beside the stars
  bool updatePanelImmeaditely = false;  // that counter doesn't wait for what flies to it
  std::string leaderboardLayoutName, introLayoutName;
  Ref<Picture> trophySprite;  // what is collected

  std::vector<RewardWrapperList> rewardslist;            // of each place, from the first on
  std::vector<Ref<TournamentScoreConfig>> scoreConfigs;  // what counts now

 private:
  void Validate() const override;

  std::string rewardLayoutName, endLayoutName;  // of the end, with and without a prize
  Ref<AllTournamentScoreConfigs> allTournamentScoreConfigs;
};
