/*
 * Counts what a player does in levels and turns it into competition points.
 * AllTournamentScoreConfigs switches the listeners of its goals on and off together, and resets
 * them when another competition begins. In between, events move a goal's points through SetPoints,
 * which also lets the leagues show the change, and GetTotalScore gives the worth of a finished
 * level. Some goals ignore their points and work the score out from the saga, the grading or a
 * stored row of wins.
 */
#include "liveops/TournamentScoreConfig.h"

#include <algorithm>
#include <stdexcept>

#include "engine/App.h"
#include "engine/Distinct.h"
#include "engine/Preferences.h"
#include "game/BoardCard.h"
#include "game/LevelEvents.h"
#include "levels/GradingManager.h"
#include "liveops/LeaguesManager.h"
#include "mechanics/Reward.h"
#include "story/SagaManager.h"

DESCRIBE(TournamentScoreConfig, goalId, sendOnWin, sendOnLose)
DESCRIBE(AllTournamentScoreConfigs, allTournamentsScoreConfig)
DESCRIBE(LevelsTournamentScoreConfig)
DESCRIBE(KeysTournamentScoreConfig)
DESCRIBE(StarsTournamentScoreConfig)
DESCRIBE(LevelsInRowTournamentScoreConfig, OnLevelWon, OnLevelLost)
DESCRIBE(StreakTournamentScoreConfig, IncrementStreakScore, DecrementStreakScore)
DESCRIBE(ColorCardsTournamentScoreConfig, color, OnCardTaken, OnUndo)
DESCRIBE(GetCardsTournamentScoreConfig, OnRewardReceived, OnRewardUnreceived)
DESCRIBE(GetWildCardsTournamentScoreConfig, OnRewardReceived, OnRewardUnreceived)
DESCRIBE(SpecialItemsTournamentScoreConfig)

static constexpr const char* levelsInRowKey = "levels.in.row.number";

static bool IsInCompetition() {
  const LeaguesManager& leagues = TheLeagues();
  return leagues.IsPlayerInLeague() || leagues.IsPlayerInTournament();
}

// ---- All goals

int TournamentScoreConfig::GetTotalScore(bool win) const {
  // With 3 points and a Multiplier of 5, a goal that has only sendOnWin gives 15 after a win and 0
  // after a loss.
  return (win ? sendOnWin : sendOnLose) ? points() * Multiplier : 0;
}

void TournamentScoreConfig::SetPoints(int points) {
  // Compared before the value is stored, and announced after it, so that the leagues already read
  // the new points. An undo from 3 to 2 is announced too; a value below 0 is stored silently.
  const bool isNews = points >= 0 && points != _points;
  _points = points;
  LeaguesManager* leagues = Manager::Get<LeaguesManager>();
  if (isNews && leagues) leagues->TryShowTournamentDiversityProgressDuringMinigame(*this);
}

void TournamentScoreConfig::IncrementScore() {
  if (IsInCompetition()) EventCounter::IncrementScore();
}
void TournamentScoreConfig::DecrementScore() {
  if (IsInCompetition()) EventCounter::DecrementScore();
}

void TournamentScoreConfig::Validate() const {
  EventCounter::Validate();
  if (goalId.empty()) throw std::runtime_error("Tournament score config name not assigned");
}

void AllTournamentScoreConfigs::Begin(const std::string& competition) {
  RegisterListeners();
  // The old name is swapped out and compared in one step: "A" after "A" keeps the points, "B"
  // after "A" sets them to 0.
  if (std::exchange(running, competition) != competition) ResetAllScores();
}

void AllTournamentScoreConfigs::End() {
  UnregisterListeners();
  // Forgetting the name makes the next named competition start from 0, even if it is the same one.
  // The points themselves stay until then.
  running.clear();
}

Ref<TournamentScoreConfig> AllTournamentScoreConfigs::Find(const std::string& goalId) const {
  // Names are compared exactly, with upper and lower case, and read at the time of the call, so a
  // goal renamed by SetData is found under its new name.
  const auto found = std::ranges::find(allTournamentsScoreConfig, goalId,
      [](const Ref<TournamentScoreConfig>& goal) { return goal->goalId; });
  return found == allTournamentsScoreConfig.end() ? nullptr : *found;
}

void AllTournamentScoreConfigs::RegisterListeners() {
  for (const auto& goal : allTournamentsScoreConfig) goal->RegisterListeners();
}
void AllTournamentScoreConfigs::UnregisterListeners() {
  for (const auto& goal : allTournamentsScoreConfig) goal->UnregisterListeners();
}
void AllTournamentScoreConfigs::ResetAllScores() {
  for (const auto& goal : allTournamentsScoreConfig) goal->ResetScore();
}

void AllTournamentScoreConfigs::Validate() const {
  if (allTournamentsScoreConfig.empty()) {
    throw std::runtime_error("The are no score configs in all tournament score configs");
  }
  // Must come before NeedDistinct, which reads goalId through each entry. The loops over the goals
  // rely on it too, as they don't look for null.
  if (std::ranges::find(allTournamentsScoreConfig, nullptr) != allTournamentsScoreConfig.end()) {
    throw std::runtime_error("One on tournament score configs is null");
  }
  NeedDistinct(allTournamentsScoreConfig, &TournamentScoreConfig::goalId);
}

// ---- How a level was won

int LevelsTournamentScoreConfig::GetTotalScore(bool win) const {
  // A flat worth for each win; points() plays no part.
  return win && sendOnWin ? Multiplier : 0;
}

int KeysTournamentScoreConfig::GetTotalScore(bool win) const {
  // Neither points() nor the two send flags matter here, only a win at the top of the saga.
  return win && Manager::Get<SagaManager>()->IsOnTopOfSaga() ? Multiplier : 0;
}

int StarsTournamentScoreConfig::GetTotalScore(bool win) const {
  if (!win) return 0;
  const SagaManager& saga = *Manager::Get<SagaManager>();
  const bool isOnMap = saga.IsSagaAvailable() && !TheLeagues().IsPlayerInLeague();
  // On the map only the gain counts, while in a league or without a saga all stars of the level
  // do. With a difference of 1, a grade of 3 and a Multiplier of 10, that is 10 on the map and 30
  // in a league.
  const int stars =
      isOnMap ? saga.currentStarsDifference : Manager::Get<GradingManager>()->GetHowManyStars();
  return stars * Multiplier;
}

int LevelsInRowTournamentScoreConfig::levelsInStreak() {
  return App::Current().preferences().GetInt(levelsInRowKey);
}

static void SetLevelsInStreak(int levels) {
  // The row lives in the preferences and not in points(), so ResetScore at a new competition isn't
  // what ends it. Saving right away keeps it if the game is closed soon after.
  App::Current().preferences().SetInt(levelsInRowKey, levels);
  App::Current().preferences().SaveInBackground();
}

int LevelsInRowTournamentScoreConfig::GetTotalScore(bool win) const {
  // Reads the row as it stands. If OnLevelWon has run first, three wins with a Multiplier of 5
  // give 5, 10 and 15; asked before it, they would give 0, 5 and 10.
  return win && !Manager::Get<SagaManager>()->HasAllStars() ? levelsInStreak() * Multiplier : 0;
}

void LevelsInRowTournamentScoreConfig::OnLevelWon() {
  const bool counts =
      TheLeagues().IsPlayerInLeague() || !Manager::Get<SagaManager>()->HasAllStars();
  if (IsInCompetition() && counts) SetLevelsInStreak(levelsInStreak() + 1);
}
// Unlike a win, a loss counts outside a competition too, and ends the row there.
void LevelsInRowTournamentScoreConfig::OnLevelLost() { SetLevelsInStreak(0); }

// ---- What was done in it

void StreakTournamentScoreConfig::IncrementStreakScore() {
  // Both directions ask the same question, so that a step back takes away just what a step forward
  // has added.
  if (!Manager::Get<SagaManager>()->HasAllStars()) SetPoints(points() + 1);
}
void StreakTournamentScoreConfig::DecrementStreakScore() {
  if (!Manager::Get<SagaManager>()->HasAllStars()) SetPoints(points() - 1);
}

bool ColorCardsTournamentScoreConfig::Counts(const BoardCard& card) const {
  // The comparison is true for Black and false for Red, which lets one call serve both colors.
  return HasColor(card, color == TournementMatchType::Black);
}
void ColorCardsTournamentScoreConfig::OnCardTaken(CardTakenGameEvent& sender) {
  if (Counts(*sender.taken)) SetPoints(points() + 1);
}
void ColorCardsTournamentScoreConfig::OnUndo(CardUntakenGameEvent& sender) {
  // Uses the same test as OnCardTaken, so undoing a card that didn't count changes nothing.
  if (Counts(*sender.untaken)) SetPoints(points() - 1);
}

void GetCardsTournamentScoreConfig::OnRewardReceived(CardTakenGameEvent& sender) {
  // An event may come without a card; that counts as little as an extra card.
  if (sender.taken && !sender.taken->isFromExtraCard) SetPoints(points() + 1);
}
void GetCardsTournamentScoreConfig::OnRewardUnreceived(CardUntakenGameEvent& sender) {
  if (sender.untaken && !sender.untaken->isFromExtraCard) SetPoints(points() - 1);
}

void GetWildCardsTournamentScoreConfig::OnRewardReceived(RewardReceivedEvent& sender) {
  if (IsWildCard(sender)) SetPoints(points() + 1);
}
void GetWildCardsTournamentScoreConfig::OnRewardUnreceived(RewardUnreceivedEvent& sender) {
  if (IsWildCard(sender)) SetPoints(points() - 1);
}
