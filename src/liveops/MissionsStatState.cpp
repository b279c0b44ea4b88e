/*
 * Shows the present mission with its goal, points and rewards, or, when the parameter holds no
 * mission, a button that asks for the next batch. Fill passes the parameter to the connector's
 * Init, which picks the button, fills in the mission and marks the row of numbers. Play and
 * RequestNextBatch both close the screen inside the callback they give to Leave, and go on from
 * there.
 */
#include "liveops/MissionsStatState.h"

#include "engine/Animator.h"
#include "engine/App.h"
#include "engine/Button.h"
#include "engine/Image.h"
#include "engine/Slider.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "game/MinigameManager.h"
#include "liveops/LeaguesManager.h"
#include "liveops/MissionConfig.h"
#include "liveops/MissionsManager.h"
#include "model/TranslationsManager.h"
#include "net/NetworkManager.h"
#include "player/CurrencyManager.h"
#include "player/RewardRow.h"
#include "screens/GenericPopupState.h"
#include "screens/StateMachineManager.h"

DESCRIBE(MissionSlot, missionNumber, missionActiveNumber, animator)
DESCRIBE(MissionsStatStateConnector, arrowAnimator, description, missionCounter, levelCounter,
    missionStatsHolder, okButton, unlockButton, missionIcon, rewardSlots, missionSlots, progress)
OPTIONAL(MissionsStatStateConnector, progress)
DESCRIBE(MissionsStatState, Play, RequestNextBatch)

// ---- The layout

void MissionSlot::Validate() const { animator->NeedsTriggers({"Done", "Active", "Lock"}); }

// The state goes to the animator as a trigger, so it has to be one of the three that Validate asks
// for. Both texts get the number, whatever the state.
void MissionSlot::Show(int number, const char* state) {
  animator->Trigger(state);
  missionNumber->SetText(std::to_string(number));
  missionActiveNumber->SetText(std::to_string(number));
}

void MissionsStatStateConnector::Init(const MissionsStatStateParam& shown) {
  TranslationsManager::LocalizeTextHolder(
      levelCounter, "hub.level", "", {std::to_string(TheLeagues().GetLevelProgress())});
  missionStatsHolder->SetActive(bool(shown.mission));
  okButton->Owner().SetActive(bool(shown.mission));
  unlockButton->Owner().SetActive(!shown.mission);
  if (shown.mission) ShowMission(*shown.mission);

  const int slots = static_cast<int>(missionSlots.size());
  // The sequence number counts from 0, the slots show it from 1. With 2 and five slots, 1 and 2
  // are done, 3 is active, 4 and 5 are locked. Without a mission it lies past the last slot, so
  // the whole row is done.
  const int current = shown.mission ? shown.mission->stats.sequenceNr : slots;
  for (int i = 0; i < slots; ++i) {
    missionSlots[i]->Show(i + 1, i < current ? "Done" : i == current ? "Active" : "Lock");
  }
}

void MissionsStatStateConnector::ShowMission(const MissionConfig& mission) {
  const MissionStats& stats = mission.stats;
  description->SetText(mission.GoalText());
  missionCounter->SetText(stats.PointsText());
  missionIcon->SetPicture(mission.icon);
  rewardSlots->Show(stats.rewards);
  // The bar is optional, so a layout may come without it. All that needs it stays below this line.
  if (!progress) return;
  // The casts keep the fraction: 22 of 40 points give 0.55, where a division of whole numbers
  // would give 0.
  const float reached = static_cast<float>(stats.points) / static_cast<float>(stats.goal);
  // Emptied at once, so that no older value is seen before the bar begins to fill.
  progress->SetValue(0);
  ChangeValue(progress->Owner(), 0, reached, progress->Do(&Slider::SetValue), {.seconds = 0.5f});
}

// ---- The screen

void MissionsStatState::Fill(MissionsStatStateConnector& ui) {
  ui.Init(*startParam);
  ui.arrowAnimator->Trigger("Show");
}

void MissionsStatState::UnfreezeState() {
  SolitaireState::UnfreezeState();
  connector()->Get<Animator>().Trigger("ShowPart");
}

// The garden knows how to begin a level.
void MissionsStatState::Play() {
  // Both must hold for the popup: who has finished the levels but is in a league still goes on to
  // play. The return skips Leave, so this screen isn't closed here.
  if (TheLevel().CheckIfPlayerFinishedLevels() && !TheLeagues().IsPlayerInLeague()) {
    return GenericPopupStateParameter::Builder("no.more.levels", "no.levels.info")
        .SetAcceptButton("ok")
        .SetCharacter(CharacterPosition::Left, 0)
        .Push();
  }
  Leave(Do([this] {
    TheScreens().Close(*this);
    // A cast to a reference throws if the hub is no UILayoutState, where a pointer would be null.
    // The action is found by its name, so the compiler doesn't notice when it is renamed there.
    dynamic_cast<UILayoutState&>(*TheScreens().GetStateInstance("MainHubState"))
        .Perform("SetStartGameState");
  }));
}

void MissionsStatState::RequestNextBatch() {
  // The context is reset at once, while the request is sent only when the screen has closed.
  Manager::Get<MissionsManager>()->ResetContext();
  Leave(Do([this] {
    TheScreens().Close(*this);
    Manager::Get<NetworkManager>()->SendNextBatchRequest();
  }));
}

StartParameterPtr MissionsStatState::Sample() {
  auto shown = std::make_shared<MissionsStatStateParam>();
  MissionConfig& mission = App::State<Content>().Get<MissionConfig>("missions/MatchRed");
  CurrencyManager& currency = *Manager::Get<CurrencyManager>();
  // Written into the very object that the content hands out, not into a copy. With these numbers
  // the third slot is active.
  mission.stats = {.sequenceNr = 2,
      .goal = 40,
      .points = 22,
      .rewards = {{2, currency.GetDailyDealReward("ENTRIES")},
          {1, currency.GetDailyDealReward("SCISSORS")}}};
  shown->mission = mission;
  return shown;
}
