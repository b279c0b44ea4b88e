#pragma once

#include <string>
#include <vector>

#include "liveops/EventCounter.h"
#include "mechanics/Reward.h"

class CardTakenGameEvent;
class CardUntakenGameEvent;
class RewardReceivedEvent;
class RewardUnreceivedEvent;
class StarsObtainedEvent;

// In the order of the message of that name. Texts go by these names: "mission.goal.MatchBlack".
enum class MissionsType {
  Streak,
  Levels,
  LevelsInRow,
  Stars,
  Keys,
  SendInvite,
  TournamentTop,
  GetCards,
  GetWc,
  MatchBlack,
  MatchRed,
  None,
  Item
};
NAMES(MissionsType, Streak, Levels, LevelsInRow, Stars, Keys, SendInvite, TournamentTop, GetCards,
    GetWc, MatchBlack, MatchRed, None, Item)

// What one mission asks for, and how far the player is.
struct MissionStats {
  int sequenceNr = -1;  // its place in its series, from 0
  int goal = 0;
  int points = 0;
  std::vector<RewardWrapper> rewards;

  bool IsDone() const { return points >= goal; }
  std::string PointsText() const;  // "12 / 30"
};

// One kind of mission: every mission of its type is counted by it, one after the other.
class MissionConfig : public EventCounter {
  COMPONENT(MissionConfig, EventCounter)

 public:
  void StartMission() { RegisterListeners(); }
  void FinishMission() { UnregisterListeners(); }

  int points() const override { return stats.points; }
  void SetPoints(int points) override;  // the server hears of it; nothing happens below 0

  std::string GoalText() const;

  MissionsType missionType = MissionsType::None;
  Ref<Picture> icon;
  MissionStats stats;

 protected:
  void Validate() const override;
};

// ---- The kinds that look at what happened

class MatchColorMission : public MissionConfig {
  COMPONENT(MatchColorMission, MissionConfig)

 public:
  void OnCardTaken(CardTakenGameEvent& sender);
  void OnUndo(CardUntakenGameEvent& sender);

 private:
  bool Counts(const BoardCard& card) const;
};

class GetWildCardMission : public MissionConfig {
  COMPONENT(GetWildCardMission, MissionConfig)

 public:
  void OnRewardReceived(RewardReceivedEvent& sender);
  void OnRewardUnreceived(RewardUnreceivedEvent& sender);
};

class ObtainStarsMission : public MissionConfig {
  COMPONENT(ObtainStarsMission, MissionConfig)

 public:
  void OnStarsObtained(StarsObtainedEvent& sender);
};

// Levels whose stars the player doesn't all have yet; as new ones ("Keys") only those that he has
// never won.
class CompleteLevelsMission : public MissionConfig {
  COMPONENT(CompleteLevelsMission, MissionConfig)

 public:
  void OnLevelFinished();
};

// What hides beneath cards counts when the level is won.
class CollectItemMission : public MissionConfig {
  COMPONENT(CollectItemMission, MissionConfig)

 public:
  void OnLevelStart() { currentGameCounter = 0; }
  void OnItemCollected() { ++currentGameCounter; }
  void OnLevelFinished();
  void OnLevelFailed() { currentGameCounter = 0; }
  void SetIcon();  // that of what hides there now

 private:
  int currentGameCounter = 0;
};
