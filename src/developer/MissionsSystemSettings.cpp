/*
 * Sets the points of the current mission from three buttons: to a typed number, to zero or to the
 * goal. Init connects them, and each handler asks MissionsManager for the mission anew and does
 * nothing without one.
 */
#include "developer/MissionsSystemSettings.h"

#include <cstdlib>

#include "engine/Button.h"
#include "engine/InputField.h"
#include "engine/Log.h"
#include "liveops/MissionConfig.h"
#include "liveops/MissionsManager.h"
#include "screens/ButtonExtension.h"

DESCRIBE(MissionsSystemSettings, applyProgress, resetProgress, finishCurrent, inputProgress)

void MissionsSystemSettings::Init() {
  // Without a mission the buttons get no listeners here, so Init has to run again once there is
  // one.
  if (!Manager::Get<MissionsManager>()->currentMission) {
    return Log("There is no current mission available\n");
  }
  ButtonExtension::AddClickListener(
      applyProgress, Do(&MissionsSystemSettings::ApplyProgress), true);
  ButtonExtension::AddClickListener(
      resetProgress, Do(&MissionsSystemSettings::ResetProgress), true);
  ButtonExtension::AddClickListener(
      finishCurrent, Do(&MissionsSystemSettings::FinishCurrent), true);
}

void MissionsSystemSettings::ApplyProgress() {
  const std::string& points = inputProgress->GetText();
  const Ref<MissionConfig> mission = Manager::Get<MissionsManager>()->currentMission;
  // atoi reads "12x" as 12 and "abc" as 0; an empty field changes nothing.
  if (mission && !points.empty()) mission->SetPoints(std::atoi(points.c_str()));
}

void MissionsSystemSettings::ResetProgress() {
  const Ref<MissionConfig> mission = Manager::Get<MissionsManager>()->currentMission;
  if (mission) mission->SetPoints(0);
}

void MissionsSystemSettings::FinishCurrent() {
  const Ref<MissionConfig> mission = Manager::Get<MissionsManager>()->currentMission;
  if (mission) mission->SetPoints(mission->stats.goal);
}
