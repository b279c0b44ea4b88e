#pragma once

#include <memory>
#include <vector>

#include "engine/Routine.h"
#include "framework/Manager.h"
#include "protocol/MessageTypes.h"

class GameEvent;
class MissionConfig;
struct MissionStats;
struct PurseStateParam;
struct VisualMissionConfig;

// The player has one timed task at a time, like taking 30 black cards. The game counts and tells
// the server each step; the server books the reward and names the next mission. Missions come in
// series, some of which tell a story in pictures.
class MissionsManager : public Manager {
  COMPONENT(MissionsManager, Manager)

 public:
  void Init() override;

  void OnMissionAvailable(const messages::MissionAvailable& push);
  void OnMissionProgress(int delta);  // of the current mission's points
  void StartCurrentMission();         // counting
  void ResetContext();                // before the next series

  // Waits for the story's pictures, and for the garden.
  void TryOpenMissionStat(bool openedAutomatically);

  bool showMissionPanel() const;  // in the garden
  double SecondsLeft() const;

  Ref<MissionConfig> currentMission;   // null when the series is over, or when there is none
  Ref<MissionConfig> previousMission;  // for which this one came
  std::shared_ptr<const VisualMissionConfig> visualConfig;  // of a series with a story
  bool storyProgressed = false;  // since the story was shown, a mission has reached its goal

 private:
  void Update() override;
  void Validate() const override;
  Ref<MissionConfig> ValidateMissionNotification(const messages::MissionAvailable& push);
  std::shared_ptr<PurseStateParam> WhatIsAtStake() const;
  void OnMissionFinished(const MissionStats& stats);
  void FinishCurrentMission();
  void OnTimeOver();
  Routine OpenMissionStatCO(bool openedAutomatically);
  void PushMissionStat(bool openedAutomatically);

  std::vector<Ref<MissionConfig>> allMissions;
  Ref<GameEvent> missionAvaliableEvent;  // there is another mission, or none any more
  double endsAt = 0;                     // by App::Clock
  bool missionStatsClicked = false;      // its screen is about to open
};
