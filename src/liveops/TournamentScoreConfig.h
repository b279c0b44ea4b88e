#pragma once

#include "liveops/EventCounter.h"

class CardTakenGameEvent;
class CardUntakenGameEvent;
class RewardReceivedEvent;
class RewardUnreceivedEvent;

// What counts in a competition: stars, wins, black cards. A goal counts during a level; when that
// ends, its points are worth as much as the server has said for this competition. They go back to 0
// when the server has booked them, so what doesn't score at a lost level is there in the next one.
class TournamentScoreConfig : public EventCounter {
  COMPONENT(TournamentScoreConfig, EventCounter)

 public:
  virtual int GetTotalScore(bool win) const;

  int points() const override { return _points; }
  void SetPoints(int points) override;  // the level shows it, if it belongs to the competition

  // Only while there is a competition.
  void IncrementScore() override;
  void DecrementScore() override;

  std::string
      goalId;  // as the server names it; its text is "tournament.goal." and this in lower case
  bool sendOnWin = false, sendOnLose = false;  // after which levels it scores
  int Multiplier = 1;                          // points for each

 protected:
  void Validate() const override;

 private:
  int _points = 0;
};

// Every goal there is.
class AllTournamentScoreConfigs : public Asset {
  COMPONENT(AllTournamentScoreConfigs, Asset)

 public:
  // All goals count from 0, and go on counting when the same competition is announced once more.
  void Begin(const std::string& competition);
  void End();

  Ref<TournamentScoreConfig> Find(const std::string& goalId) const;  // null when there is none

  void RegisterListeners();
  void UnregisterListeners();
  void ResetAllScores();

  std::vector<Ref<TournamentScoreConfig>> allTournamentsScoreConfig;

 private:
  void Validate() const override;

  std::string running;  // the competition
};

// ---- The kinds of goals

class LevelsTournamentScoreConfig : public TournamentScoreConfig {
  COMPONENT(LevelsTournamentScoreConfig, TournamentScoreConfig)

 public:
  int GetTotalScore(bool win) const override;
};

class KeysTournamentScoreConfig : public TournamentScoreConfig {  // levels that were won first now
  COMPONENT(KeysTournamentScoreConfig, TournamentScoreConfig)

 public:
  int GetTotalScore(bool win) const override;
};

class StarsTournamentScoreConfig : public TournamentScoreConfig {  // that the level didn't have yet
  COMPONENT(StarsTournamentScoreConfig, TournamentScoreConfig)

 public:
  int GetTotalScore(bool win) const override;
};

// Each win in a row is worth one more than the one before. The row outlives the game and its
// competitions.
class LevelsInRowTournamentScoreConfig : public TournamentScoreConfig {
  COMPONENT(LevelsInRowTournamentScoreConfig, TournamentScoreConfig)

 public:
  static int levelsInStreak();

  int GetTotalScore(bool win) const override;
  void OnLevelWon();
  void OnLevelLost();
};

class StreakTournamentScoreConfig : public TournamentScoreConfig {
  COMPONENT(StreakTournamentScoreConfig, TournamentScoreConfig)

 public:
  void IncrementStreakScore();
  void DecrementStreakScore();
};

enum class TournementMatchType { Red, Black };
NAMES(TournementMatchType, Red, Black)

class ColorCardsTournamentScoreConfig : public TournamentScoreConfig {
  COMPONENT(ColorCardsTournamentScoreConfig, TournamentScoreConfig)

 public:
  void OnCardTaken(CardTakenGameEvent& sender);
  void OnUndo(CardUntakenGameEvent& sender);

 private:
  bool Counts(const BoardCard& card) const;

  TournementMatchType color = TournementMatchType::Red;
};

class GetCardsTournamentScoreConfig : public TournamentScoreConfig {  // that weren't bought
  COMPONENT(GetCardsTournamentScoreConfig, TournamentScoreConfig)

 public:
  void OnRewardReceived(CardTakenGameEvent& sender);
  void OnRewardUnreceived(CardUntakenGameEvent& sender);
};

class GetWildCardsTournamentScoreConfig : public TournamentScoreConfig {
  COMPONENT(GetWildCardsTournamentScoreConfig, TournamentScoreConfig)

 public:
  void OnRewardReceived(RewardReceivedEvent& sender);
  void OnRewardUnreceived(RewardUnreceivedEvent& sender);
};

class SpecialItemsTournamentScoreConfig : public TournamentScoreConfig {
  COMPONENT(SpecialItemsTournamentScoreConfig, TournamentScoreConfig)

 public:
  void SetData(const std::string& id) { goalId = id; }  // the item that hides in levels now
};
