/*
 * Shows the current mission on two panels. The one in the garden appears and disappears with
 * showMissionPanel and, while shown, swaps between goal with points and time left on a timer. The
 * one in a level is found through InLevel by MissionsManager, pops up with new points and hides
 * after secondsToShow. Both fill their bars with FillBar, which remembers the points last shown
 * outside the panels.
 */
#include "liveops/MissionsPanel.h"

#include "economy/OfferpackManager.h"
#include "engine/Animator.h"
#include "engine/App.h"
#include "engine/Button.h"
#include "engine/Image.h"
#include "engine/Slider.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "game/MinigameState.h"
#include "liveops/MissionConfig.h"
#include "liveops/MissionsManager.h"
#include "model/TranslationsManager.h"
#include "screens/ButtonExtension.h"
#include "screens/StateMachineManager.h"

DESCRIBE(MissionsPanel, topText, bottomText, openStatButton, progress, icon, animator, swapping,
    timeInterval, OnMissionsChanged)
DESCRIBE(MissionsMinigamePanel, topText, bottomText, progress, icon, animator, secondsToShow)

static MissionsManager& Missions() { return *Manager::Get<MissionsManager>(); }

// Panels come and go with their screens: the next one fills its bar from where this one was.
template <class Panel>
static void FillBar(Slider& bar, const MissionStats& stats) {
  // A local type of a template is a different one for each Panel, so the garden and the level
  // remember their points separately.
  struct LastShownProgress {
    float points = 0;
  };
  constexpr float secondsToFill = 2;
  const auto show = [&bar, goal = static_cast<float>(stats.goal)](float points) {
    // Remembered at each step and not at the end, so a fill that is cut short goes on from what
    // was visible. With 12 points of 30 the bar stands at 0.4.
    App::State<LastShownProgress>().points = points;
    bar.SetValue(points / goal);
  };
  const float shown = App::State<LastShownProgress>().points;
  const auto target = static_cast<float>(stats.points);
  // An earlier fill may still be running and would move the same bar.
  DropTweens(bar.Owner());
  // From 10 to 12 points the bar moves on from 10. If 28 were shown and the new total is 3, as
  // with a new mission, it starts at 0.
  ChangeValue(
      bar.Owner(), shown > target ? 0 : shown, target, bar.Do(show), {.seconds = secondsToFill});
}

// ---- In the garden

void MissionsPanel::Validate() const { animator->NeedsTriggers({"Show", "Hide", "Quest"}); }

void MissionsPanel::OnStart() {
  if (!Manager::Contains<MissionsManager>()) {  // it is only looked at
    animator->Trigger("Show");
    return SetEnabled(false);
  }
  ButtonExtension::AddClickListener(
      openStatButton, Do([] { Missions().TryOpenMissionStat(false); }), true);
  // Called directly, as the event may have been raised before this panel existed.
  OnMissionsChanged();
}

void MissionsPanel::OnMissionsChanged() {
  const bool isNeeded = Missions().showMissionPanel();
  // Triggered only on a change, so a new mission on a visible panel doesn't replay its entrance.
  if (isShown != isNeeded) animator->Trigger(isNeeded ? "Show" : "Hide");
  isShown = isNeeded;
  if (!isShown) return;

  const Ref<MissionConfig> mission = Missions().currentMission;
  // A story alone can keep the panel up; without a mission the bar then stays empty.
  progress->SetValue(0);
  if (mission) FillBar<MissionsPanel>(*progress, mission->stats);
  Show(swapping && mission ? Mode::SHOWING_PROGRESS : Mode::SHOWING_TIME);
}

void MissionsPanel::Update() {
  if (!isShown) return;
  currentTimer -= App::Current().frameTime;
  if (currentTimer <= 0 && swapping) Swap();
  // A mission to find what hides beneath cards has its picture once the game knows what that is.
  if (const Ref<MissionConfig> mission = Missions().currentMission) icon->SetPicture(mission->icon);
  ShowBottomText();
}

void MissionsPanel::Swap() {
  animator->Trigger("Quest");
  const bool showsTime = currentMode == Mode::SHOWING_TIME;
  Show(showsTime && Missions().currentMission ? Mode::SHOWING_PROGRESS : Mode::SHOWING_TIME);
}

// SHOWING_PROGRESS needs a current mission, as its goal is read without a test; both callers check
// that before they choose it.
void MissionsPanel::Show(Mode mode) {
  currentMode = mode;
  currentTimer = timeInterval;
  const bool showsProgress = mode == Mode::SHOWING_PROGRESS;
  topText->SetText(
      showsProgress ? Missions().currentMission->GoalText() : Translate("mission.end"));
  ShowBottomText();
}

void MissionsPanel::ShowBottomText() {
  const Ref<MissionConfig> mission = Missions().currentMission;
  // Tested anew on each call, so the time is shown if the mission is gone while the mode still
  // says progress.
  const bool showsProgress = currentMode == Mode::SHOWING_PROGRESS && mission;
  bottomText->SetText(
      showsProgress ? mission->stats.PointsText() : TimeLeftText(Missions().SecondsLeft()));
}

// ---- In a level

MissionsMinigamePanel* MissionsMinigamePanel::InLevel() {
  if (!TheScreens().IsCurrentStateA<MinigameState>()) return nullptr;
  const Ref<SceneObject> layout =
      TheScreens().GetStateInstance<MinigameState>()->instantiatedTemplate;
  return layout ? layout->FindBelow<MissionsMinigamePanel>().Get() : nullptr;
}

void MissionsMinigamePanel::Validate() const { animator->NeedsTriggers({"Show", "Hide"}); }

void MissionsMinigamePanel::Show(
    Ref<Picture> picture, const std::string& top, const std::string& bottom) {
  // While the panel is up, another call only changes its content and restarts the time. With 3
  // seconds to show, a second call after 2 keeps it up for 5 in all.
  if (secondsLeft <= 0) animator->Trigger("Show");
  secondsLeft = secondsToShow;
  icon->SetPicture(picture);
  topText->SetText(top);
  bottomText->SetText(bottom);
}

void MissionsMinigamePanel::ShowMission(const MissionConfig& mission) {
  Show(mission.icon, mission.GoalText(), mission.stats.PointsText());
  // ShowTournamentGoal switches the bar off on this same panel, so it has to be switched on again
  // here.
  progress->Owner().SetActive(true);
  FillBar<MissionsMinigamePanel>(*progress, mission.stats);
}

void MissionsMinigamePanel::ShowTournamentGoal(
    Ref<Picture> trophy, const std::string& goal, int score) {
  Show(trophy, goal, std::to_string(score));
  progress->Owner().SetActive(false);
}

void MissionsMinigamePanel::Update() {
  // Leaving here once the time is up limits "Hide" to the one frame in which it runs out.
  if (secondsLeft <= 0) return;
  secondsLeft -= App::Current().frameTime;
  if (secondsLeft <= 0) animator->Trigger("Hide");
}
