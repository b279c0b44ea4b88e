#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "framework/Manager.h"
#include "liveops/LeagueLeaderboardSlotData.h"
#include "mechanics/Reward.h"
#include "protocol/MessageTypes.h"

class GameEvent;
class LeagueConfig;
class LevelResultEvent;
struct PurseStateParam;
class SpecialItemsTournamentScoreConfig;
class TournamentScoreConfig;

// How a competition has ended for the player.
struct FinishedLeagueContent {
  std::vector<RewardWrapper> rewards;
  Present present;  // until he has them
  std::string id;
  int rank = 0;
};

// The one competition that the player takes part in. It is a league, with levels of its own, or a
// tournament, for which the usual levels count. The server begins and ends it, adds up the points
// and plays the rivals; docs/leagues.md tells how they go on.
class LeaguesManager : public Manager {
  COMPONENT(LeaguesManager, Manager)

 public:
  void Init() override;

  // ---- Where the player is. He is assigned as soon as the garden has told him of it.
  bool IsPlayerInLeague() const;
  bool IsPlayerAssignedInLeague() const;
  bool IsPlayerInTournament() const;
  bool IsPlayerAssignedToTournament() const;
  bool IsPlayerInAnyLeague() const;  // assigned to either
  bool IsCurrentLeagueValid() const;
  bool IsLosingPointsInTournament() const;  // if he leaves the level

  int GetLevelProgress() const;  // the number of the level that is next, as the player sees it
  std::string GetTimeLeftText() const;                   // "2 days", "05:03:09", "Finished"
  Ref<Picture> GetBadgeSprite() const;                   // what he collects
  LeagueConfig* GetLeagueConfig(const std::string& id);  // null, and logged, for an unknown one

  // ---- When the garden opens
  void TryToShowQueuedLeagueRewardsPopup();
  void TryToGetMastersLeague();           // for who has won all other levels
  void ShowRewardPopupAtTheEndOfQueue();  // there is no level left: it ends early
  void SetLastLeagueData();               // the last competition is still known after a restart

  // ---- Its end
  void FinishLeague();        // its time is over: the server shall say how it has ended
  void OnRewardsCollected();  // by the player, who sees what the server has booked

  // ---- The table
  static constexpr int top = 20;  // so many places are shown as a list
  void RefreshLeaderboard();      // the player has another name
  void OnDataPrepared(const messages::GetRankResponse& answer);
  LeagueLeaderboardSlotData* GetPlayerData();  // his row, if any

  void ForgetAddedTrophies() { trophiesAdded = 0; }  // a panel has shown them
  void TryShowTournamentDiversityProgressDuringMinigame(
      const TournamentScoreConfig& goal);  // it has counted

  // The place that the garden's button has shown last.
  static constexpr int unknownRank = 2147483647;
  int playerRank() const;
  void SetPlayerRank(int rank);

  // Whether the player has been asked under which name and picture the others shall see him.
  bool WasNameSet() const;
  void SetNameWasSet();

  Ref<LeagueConfig> currentLeagueConfig, previousLeagueConfig;
  double currentLeagueEndTime = 0;               // by App::Clock
  double previousLeagueFinishTime = 0;           // seconds since 1970
  bool finishedLeague = false;                   // the one for which he plays is over
  bool isPlayerEnteringLeagueFirstTime = false;  // nobody has told him yet
  bool isPlayerTryingToFinishLeague = false;     // the server has been asked
  std::vector<LeagueLeaderboardSlotData> currentLeagueLeaderboardData;  // the best first
  int playerTrophies = 0;                                               // points
  int trophiesAdded = 0;       // since they were shown last
  int mastersLeagueLevel = 0;  // so many of the league's own levels are won

 private:
  void Validate() const override;
  void Update() override;
  void UpdateStanding() const;

  // What the server says of its own accord.
  void OnLeagueAvaliable(const messages::LeagueAvailable& news);
  void TryToShowLeagueRewardsPopup(const messages::LeagueFinished& result);

  // A competition begins.
  void OnItemAvaliable();  // what it hides beneath the cards has its picture
  void CreateLeague();
  void GenerateLeagueRewards(const std::string& content, LeagueConfig& config);
  void GenerateLeagueGoals(const std::string& goals, LeagueConfig& config);

  // A level
  std::shared_ptr<PurseStateParam> WhatIsAtStake() const;
  void SendTournamentPoints(LevelResultEvent& result);
  void UpdateTournamentPoints(const messages::LeagueAddPointsResponse& answer);
  void OnLeagueLevelSaved();

  // It ends.
  void SetLeagueConfigAtFinishing(LeagueConfig& config);
  bool ShowRewards(const FinishedLeagueContent& result);
  void OpenLeagueRewardsWindow(const FinishedLeagueContent& result);

  // The table: src/liveops/LeagueRanking.cpp
  void ReconstructRewards();
  std::vector<LeagueLeaderboardSlotData> GetRankingFromJson(
      const messages::GetRankResponse& answer, const LeagueConfig& config) const;
  void FillLeaderboardWithBots(
      std::vector<LeagueLeaderboardSlotData>& rows, const LeagueConfig& config) const;
  void SetCurrentLeaderboarData(std::vector<LeagueLeaderboardSlotData> rows);

  static constexpr const char* previousRewardsKey = "previousLegueRewards";

  std::vector<Ref<LeagueConfig>> allLeagues;
  std::map<std::string, Ref<LeagueConfig>> leaguesDict;  // by id
  Ref<SpecialItemsTournamentScoreConfig> specialItemsGoal;
  Ref<GameEvent> leagueAvaliableEvent, leagueFinishedEvent;
  std::string possibleDifficulties;        // of a league's own levels, one of them by chance: "2_3"
  std::vector<std::string> botCharacters;  // who fills a table that is too short

  std::shared_ptr<const messages::LeagueAvailable> notification;  // the latest
  std::optional<FinishedLeagueContent> leagueFinishNotification;  // waits for the garden
  bool hasFinishedLeagueBeforeTime = false;                       // there was no level left
  bool wasLastLevelWon = false;
};

inline LeaguesManager& TheLeagues() { return *Manager::Get<LeaguesManager>(); }
