/*
 * Counts what the player does towards the points of a mission. Each kind has handlers for game
 * events, listened to between StartMission and FinishMission, that turn an event into a step up, a
 * step down or several points at once. SetPoints stores the new total and hands the difference to
 * MissionsManager, which stops the counting at the goal.
 */
#include "liveops/MissionConfig.h"

#include <fmt/format.h>

#include <stdexcept>

#include "framework/Manager.h"
#include "game/BoardCard.h"
#include "game/LevelEvents.h"
#include "liveops/MissionsManager.h"
#include "mechanics/SpecialItemsManager.h"
#include "model/TranslationsManager.h"
#include "story/SagaManager.h"

DESCRIBE(MissionConfig, missionType, icon)
DESCRIBE(MatchColorMission, OnCardTaken, OnUndo)
DESCRIBE(GetWildCardMission, OnRewardReceived, OnRewardUnreceived)
DESCRIBE(ObtainStarsMission, OnStarsObtained)
DESCRIBE(CollectItemMission, OnLevelStart, OnItemCollected, OnLevelFinished, OnLevelFailed, SetIcon)
DESCRIBE(CompleteLevelsMission, OnLevelFinished)

std::string MissionStats::PointsText() const { return fmt::format("{} / {}", points, goal); }

void MissionConfig::SetPoints(int points) {
  if (points < 0) return;
  const int delta = points - stats.points;
  // Stored before the manager is told, because OnMissionProgress reads stats to see whether the
  // goal is reached and to draw the panel. Going from 5 points to 4 reports -1.
  stats.points = points;
  Manager::Get<MissionsManager>()->OnMissionProgress(delta);
}

std::string MissionConfig::GoalText() const {
  return Translate("mission.goal." + NameOf(missionType));
}

void MissionConfig::Validate() const {
  EventCounter::Validate();
  if (!icon) throw std::runtime_error("it has no icon");
  if (actions.empty()) throw std::runtime_error("nothing counts for it");
}

// ---- Kinds

bool MatchColorMission::Counts(const BoardCard& card) const {
  // One class serves both colours: a type other than MatchBlack passes false.
  return HasColor(card, missionType == MissionsType::MatchBlack);
}
void MatchColorMission::OnCardTaken(CardTakenGameEvent& sender) {
  if (Counts(*sender.taken)) IncrementScore();
}
void MatchColorMission::OnUndo(CardUntakenGameEvent& sender) {
  if (Counts(*sender.untaken)) DecrementScore();
}

void GetWildCardMission::OnRewardReceived(RewardReceivedEvent& sender) {
  if (IsWildCard(sender)) IncrementScore();
}
void GetWildCardMission::OnRewardUnreceived(RewardUnreceivedEvent& sender) {
  if (IsWildCard(sender)) DecrementScore();
}

void ObtainStarsMission::OnStarsObtained(StarsObtainedEvent& sender) {
  if (sender.amount > 0) SetPoints(points() + sender.amount);
}

void CompleteLevelsMission::OnLevelFinished() {
  const SagaManager& saga = *Manager::Get<SagaManager>();
  const bool counts =
      missionType == MissionsType::Keys ? saga.IsOnTopOfSaga() : !saga.HasAllStars();
  if (counts) IncrementScore();
}

void CollectItemMission::SetIcon() {
  // Without a sprite the icon stays as it was, so this never sets it to null.
  const Ref<Picture> item = Manager::Get<SpecialItemsManager>()->GetSpecialItemSprite();
  if (item) icon = item;
}

void CollectItemMission::OnLevelFinished() {
  // Emptied as it is read, so a second finish adds nothing. Three items found at 4 points make 7
  // in one step, with a single delta of 3.
  const int collected = std::exchange(currentGameCounter, 0);
  if (collected > 0) SetPoints(points() + collected);
}
