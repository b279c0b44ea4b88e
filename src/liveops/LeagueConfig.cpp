/*
 * Keeps what counts in a competition and what its places win. InitializeScoreConfigs comes first:
 * it starts the set of goals under this Id and empties the choice. AddToScoreConfigs then picks
 * goals from the set, and the score, the description and the questions about goals go by that
 * choice. Multipliers and points live in the goals themselves, not here.
 */
#include "liveops/LeagueConfig.h"

#include <algorithm>
#include <numeric>
#include <stdexcept>

#include "library/StringExtensions.h"
#include "liveops/TournamentScoreConfig.h"
#include "model/TranslationsManager.h"

DESCRIBE(LeagueConfig, Id, buttonId, needsSpecialQueue, finishesWithContent, hasAdditionalPanel,
    updatePanelImmeaditely, leaderboardLayoutName, introLayoutName, rewardLayoutName, endLayoutName,
    trophySprite, allTournamentScoreConfigs)

void LeagueConfig::Validate() const {
  const std::pair<bool, const char*> needs[] = {
      {bool(allTournamentScoreConfigs), "Tournament config all tournaments score config is null"},
      {!Id.empty(), "Tournament config id is empty"},
      {!leaderboardLayoutName.empty(), "Tournament config leaderboard layout name is empty"},
      {!introLayoutName.empty(), "Tournament config intro layout name is empty"},
      {!rewardLayoutName.empty(), "Tournament config reward layout name is empty"},
      {!endLayoutName.empty(), "Tournament config end layout name is empty"},
      {bool(trophySprite), "Tournament config all tournaments trophy Sprite is null"}};
  for (const auto& [isThere, message] : needs) {
    // The first need that isn't met throws, so a config with several gaps reports them one at a
    // time, in the order above.
    if (!isThere) throw std::runtime_error(message);
  }
}

// ---- What counts

void LeagueConfig::InitializeScoreConfigs() {
  allTournamentScoreConfigs->Begin(Id);
  scoreConfigs.clear();
}
// The chosen goals stay in `scoreConfigs` until the next InitializeScoreConfigs empties it.
void LeagueConfig::StopCounting() { allTournamentScoreConfigs->End(); }

void LeagueConfig::AddToScoreConfigs(const std::string& goalId, int multiplier) {
  const Ref<TournamentScoreConfig> goal = allTournamentScoreConfigs->Find(goalId);
  if (!goal) return;
  goal->Multiplier = multiplier;
  // Nothing here looks for duplicates, so add a goal once: GetScore would sum a second entry
  // again.
  scoreConfigs.push_back(goal);
}

int LeagueConfig::GetScore(bool win) const {
  // Goals that bring 4 and 3 points make 7, and without any goal the sum is 0.
  return std::accumulate(scoreConfigs.begin(), scoreConfigs.end(), 0,
      [win](int sum, const auto& goal) { return sum + goal->GetTotalScore(win); });
}

void LeagueConfig::ResetScore() {
  for (const Ref<TournamentScoreConfig>& goal : scoreConfigs) goal->ResetScore();
}

bool LeagueConfig::Counts(const TournamentScoreConfig& goal) const {
  // The very same object is meant. Another goal with an equal id doesn't count.
  return std::ranges::any_of(
      scoreConfigs, [&goal](const auto& some) { return some.Get() == &goal; });
}

bool LeagueConfig::IsCollectingStars() const {
  return std::ranges::any_of(
      scoreConfigs, [](const auto& goal) { return goal->goalId == "STARS"; });
}

int LeagueConfig::GetLevelsInRow() const {
  using LevelsInRow = LevelsInRowTournamentScoreConfig;
  const bool counts = std::ranges::any_of(
      scoreConfigs, [](const auto& goal) { return goal->GetType().Is(LevelsInRow::type); });
  // The streak belongs to the type and not to a single goal, so it is enough to know that one of
  // this kind was chosen.
  return counts ? LevelsInRow::levelsInStreak() : 0;
}

std::string LeagueConfig::GetTournementGoalDescritption() const {
  std::string description;
  for (const Ref<TournamentScoreConfig>& goal : scoreConfigs) {
    // A goal "STARS" looks for the text "tournament.goal.stars".
    const std::string key = "tournament.goal." + StringExtensions::ToLower(goal->goalId);
    description += (description.empty() ? "" : " / ") + Translate(key, key);
  }
  return description;
}

// ---- What is won

const LeagueConfig::RewardWrapperList* LeagueConfig::GetRewards(int rank) const {
  // Ranks below 1 are treated as the first place, which also keeps a negative number from turning
  // into a huge unsigned one. With three entries, rank 3 gives the last of them and rank 4 gives
  // null. The pointer leads into `rewardslist` and may no longer hold once that list grows.
  const size_t place = std::max(rank, 1);
  return place <= rewardslist.size() ? &rewardslist[place - 1] : nullptr;
}

const std::string& LeagueConfig::GetLeagueRewardScreen(bool won) const {
  // Validate demands both names, so a config that has passed it has a screen for either outcome.
  return won ? rewardLayoutName : endLayoutName;
}
