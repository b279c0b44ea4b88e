/*
 * Runs the missions that the server pushes, one at a time. OnMissionAvailable replaces the current
 * mission, then either lets it count or first queues the reward screen for the former one. While
 * it counts, its handlers lead to OnMissionProgress, which ends the counting at the goal and sends
 * the delta to the server. Update drops an unfinished mission when its time is up. Screens wait in
 * the queue of "MainHubState", and missionAvaliableEvent is raised after a push, a reset or the
 * end of the time.
 */
#include "liveops/MissionsManager.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>

#include "engine/App.h"
#include "engine/Distinct.h"
#include "engine/Log.h"
#include "framework/GameEvent.h"
#include "liveops/MissionConfig.h"
#include "liveops/MissionsPanel.h"
#include "liveops/MissionsRewardState.h"
#include "liveops/MissionsStatState.h"
#include "liveops/VisualMissionConfig.h"
#include "liveops/VisualMissionStatsState.h"
#include "net/NetworkManager.h"
#include "player/CurrencyManager.h"
#include "player/ModelToRewardsConverter.h"
#include "player/PurseStateParam.h"
#include "presentation/ScreenEffectsManager.h"
#include "protocol/Messages.h"
#include "screens/StateMachineManager.h"

DESCRIBE(MissionsManager, allMissions, missionAvaliableEvent)

void MissionsManager::Validate() const {
  if (!missionAvaliableEvent) throw std::runtime_error("Mission avaliable event is null");
  if (std::ranges::find(allMissions, nullptr) != allMissions.end()) {
    throw std::runtime_error("AllMission list contains null");
  }
  // ValidateMissionNotification takes the first config of a type, so a second one of the same type
  // would never be reached.
  NeedDistinct(allMissions, &MissionConfig::missionType);
}

void MissionsManager::Init() {
  NetworkManager::Hear<messages::MissionAvailable>(Do(&MissionsManager::OnMissionAvailable));
  // A function rather than a value, as the stake changes with the points and is worked out when
  // asked for.
  App::State<LevelStakes>().ofMission = [this] { return WhatIsAtStake(); };
}

// Who gives up a level begins his row of wins anew.
std::shared_ptr<PurseStateParam> MissionsManager::WhatIsAtStake() const {
  const bool isRow = currentMission && currentMission->missionType == MissionsType::LevelsInRow;
  // Null means that there is nothing to lose: no such row, none begun, or one that has reached its
  // goal. After 3 wins of 5 the stake carries 3 and 5.
  if (!isRow || currentMission->points() == 0 || currentMission->stats.IsDone()) return nullptr;
  auto stake = std::make_shared<PurseStateParam>(UIStateCanvas::OverlayCanvas, true);
  stake->type = PurseStateType::Mission;
  stake->purseItemsNumber = currentMission->points();
  stake->missionGoal = currentMission->stats.goal;
  stake->sprite = currentMission->icon;
  return stake;
}

// ---- The server says what to do next

void MissionsManager::OnMissionAvailable(const messages::MissionAvailable& push) {
  // A message with no field set has size 0 and changes nothing.
  if (push.ByteSizeLong() == 0) return;
  previousMission = currentMission;
  // A copy, because the new mission may use the same config object, whose stats
  // ValidateMissionNotification overwrites.
  const MissionStats former = previousMission ? previousMission->stats : MissionStats();
  if (previousMission) previousMission->FinishMission();

  // The message tells how long the mission lasts, not when it ends.
  endsAt = App::Current().Clock() + push.time();
  currentMission = ValidateMissionNotification(push);
  const bool isOtherStory = push.has_visualconfig() && !(visualConfig && visualConfig->IsOf(push));
  // A push without a visual config, or with the one already loaded, leaves visualConfig as it is.
  if (isOtherStory) visualConfig = VisualMissionConfig::Load(push);

  // Told of the same one again, it isn't paid: the server has heard too late that it was done.
  const bool isAgain = currentMission == previousMission && push.seqnr() == former.sequenceNr;
  // If number 2 stood at 30 / 30, number 3 leads to its reward, and so does a push that leaves no
  // current mission. Number 2 once more goes to the other branch and counts on from the pushed
  // points.
  if (previousMission && former.IsDone() && !isAgain) {
    OnMissionFinished(former);  // the new one counts when the player has collected
  } else {
    StartCurrentMission();
    // There is also no former mission after a reset, or after an unfinished one has run out of
    // time.
    if (!previousMission) TryOpenMissionStat(true);
  }
  missionAvaliableEvent->Raise();
}

// Gives the config from allMissions that fits the message, with its stats replaced, or null. The
// checks all come before the stats are written, so a rejected message leaves the config untouched.
Ref<MissionConfig> MissionsManager::ValidateMissionNotification(
    const messages::MissionAvailable& push) {
  const auto type = static_cast<MissionsType>(push.type());
  if (type == MissionsType::None) return nullptr;
  const auto mission = std::ranges::find(
      allMissions, type, [](const Ref<MissionConfig>& each) { return each->missionType; });
  if (mission == allMissions.end()) {
    LogWarning(fmt::format("Received mission of unknown type {}.", static_cast<int>(type)));
    return nullptr;
  }
  // A goal of 0 would be reached at once, and a time of 0 would be over at once.
  if (push.goal() <= 0 || push.points() < 0 || push.time() <= 0 || push.seqnr() < 0) {
    LogWarning(fmt::format("Received mission {} with goal {}, points {} and time {}", push.seqnr(),
        push.goal(), push.points(), push.time()));
    return nullptr;
  }
  auto rewards =
      ModelToRewardsConverter::GetWrappersFromData(push.rewardamounts(), push.rewardtypes());
  if (!rewards) {
    LogWarning(fmt::format(
        "Received mission with invalid rewards: {}, {}", push.rewardtypes(), push.rewardamounts()));
    return nullptr;
  }
  (*mission)->stats = {push.seqnr(), push.goal(), push.points(), std::move(*rewards)};
  return *mission;
}

// ---- Counting

void MissionsManager::StartCurrentMission() {
  // A mission that arrives already complete gets no listeners.
  if (currentMission && !currentMission->stats.IsDone()) currentMission->StartMission();
}

void MissionsManager::FinishCurrentMission() {
  currentMission->FinishMission();
  storyProgressed = true;
}

void MissionsManager::OnMissionProgress(int delta) {
  if (!currentMission) return;
  // SetPoints has already stored the new total. Once the listeners are gone, undoing a card no
  // longer takes a point away from a reached goal.
  if (currentMission->stats.IsDone()) FinishCurrentMission();
  if (MissionsMinigamePanel* panel = MissionsMinigamePanel::InLevel()) {
    panel->ShowMission(*currentMission);
  }
  // Sent whether or not a panel is there to show it; the delta is negative after an undo.
  Get<NetworkManager>()->SendMissionProgress(delta);
}

void MissionsManager::ResetContext() {
  if (currentMission) currentMission->FinishMission();
  currentMission = previousMission = nullptr;
  visualConfig = nullptr;
  // Raised last, since whoever answers it reads the fields cleared above.
  missionAvaliableEvent->Raise();
}

// ---- Time

double MissionsManager::SecondsLeft() const {
  // Cut off at 0, which lets the callers compare with 0 exactly.
  return std::max(endsAt - App::Current().Clock(), 0.0);
}

bool MissionsManager::showMissionPanel() const {
  return SecondsLeft() > 0 && (visualConfig || currentMission);
}

void MissionsManager::Update() {
  // An endsAt of 0 means that no time is running. OnTimeOver sets it, so it runs once for each
  // deadline.
  if (endsAt > 0 && SecondsLeft() == 0) OnTimeOver();
}

void MissionsManager::OnTimeOver() {
  endsAt = 0;
  const bool isDone = currentMission && currentMission->stats.IsDone();  // its reward is on its way
  // A mission that is done stays current, so that the next push finds it as the former one and
  // shows its reward. An unfinished one is forgotten, and the next push then has no predecessor.
  if (currentMission && !isDone) {
    currentMission->FinishMission();
    currentMission = nullptr;
  }
  missionAvaliableEvent->Raise();
}

// ---- Screens

void MissionsManager::TryOpenMissionStat(bool openedAutomatically) {
  // Set before the wait begins, so further clicks during it don't open the screen twice.
  if (!std::exchange(missionStatsClicked, true)) OpenMissionStatCO(openedAutomatically);
}

Routine MissionsManager::OpenMissionStatCO(bool openedAutomatically) {
  co_await Until([this] {
    // It opens over a picture of the garden, which has to be seen before.
    return !Get<ScreenEffectsManager>()->IsScreenCovered() &&
           (!visualConfig || visualConfig->BundlesDownloaded());
  });
  if (SecondsLeft() == 0) {  // it has ended meanwhile
    // Without this, no later click could open the screen, as PushMissionStat won't run to clear
    // the flag.
    missionStatsClicked = false;
    co_return;
  }
  TheScreens().EnqueueState(
      "MainHubState", Do([this, openedAutomatically] { PushMissionStat(openedAutomatically); }));
}

void MissionsManager::PushMissionStat(bool openedAutomatically) {
  missionStatsClicked = false;
  auto shown = std::make_shared<MissionsStatStateParam>(UIStateCanvas::Canvas, openedAutomatically);
  // Read now and not at the click, because another mission may have come while this waited in the
  // queue.
  shown->mission = currentMission;
  shown->previous = previousMission;
  shown->story = visualConfig;
  if (visualConfig) {
    TheScreens().PushState<VisualMissionStatsState>(shown);
  } else {
    TheScreens().PushState<MissionsStatState>(shown);
  }
  // Here a mission begins to count that OnMissionAvailable held back in favour of the former one's
  // reward.
  StartCurrentMission();
}

void MissionsManager::OnMissionFinished(const MissionStats& stats) {
  auto won = std::make_shared<MissionsRewardStateParam>(UIStateCanvas::Canvas, true);
  won->finishedMission = stats;
  won->present = Get<CurrencyManager>()->KeepBack(stats.rewards);
  won->story = visualConfig;
  // The lambda shares ownership of the parameter, which keeps it alive until the queue gets to it.
  TheScreens().EnqueueState("MainHubState", Do([won] {
    if (won->story) {
      TheScreens().PushState<VisualMissionsRewardState>(won);
    } else {
      TheScreens().PushState<MissionsRewardState>(won);
    }
  }));
}
