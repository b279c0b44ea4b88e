/*
 * Fills the garden screen's counters, play button and task notices, and publishes positions and
 * controls for others through shared variables. Init has to come first, since it chooses the play
 * button that SetCoinsPositions measures later, when the layout's panels stand still. New tasks
 * are shown one at a time by a routine that empties the notebook's list as it goes.
 */
#include "hub/MainHubStateConnector.h"

#include "engine/Animator.h"
#include "engine/Button.h"
#include "engine/Text.h"
#include "engine/Widget.h"
#include "framework/BuildKind.h"
#include "framework/PositionVariables.h"
#include "liveops/LeaguesManager.h"
#include "model/TranslationsManager.h"
#include "net/ConnectionInfoManager.h"
#include "player/CreditsPanel.h"
#include "player/CurrencyManager.h"
#include "player/StarsPanel.h"
#include "story/EpisodeConfig.h"
#include "story/GardenManager.h"
#include "story/NotebookManager.h"
#include "story/notebook/NewTaskPanel.h"
#include "story/notebook/QuestPanel.h"

DESCRIBE(MainHubStateConnector, usualPlayButton, leaguePlayButton, starsPanel, levelNumText,
    levelLeagueNumText, buildName, animatorVariable, playButtonTranformVariable, playButtonPosition,
    waterinCoinsTargetPosition, questPanel, newTaskPanel, newTaskWaitTime, SetCoinsPositions,
    SetLevelProgressText)
OPTIONAL(MainHubStateConnector, questPanel)

void MainHubStateConnector::Init() {
  animatorVariable->value = Get<Animator>();
  SetLevelProgressText();

  CurrencyManager& currency = *Manager::Get<CurrencyManager>();
  creditsPanelInstance().SetCurrency(currency.coinsAmount);
  starsPanel->InitPanel(currency.starsAmount, currency.starsAdded);
  currency.starsPanel = starsPanel;

  const std::string& build = Manager::Get<ConnectionInfoManager>()->buildName;
  if (isDebugBuild && !build.empty()) buildName->SetText("Build: " + build);
}

void MainHubStateConnector::SetLevelProgressText() {
  const LeaguesManager& leagues = TheLeagues();
  const bool isInLeague = leagues.IsPlayerInLeague();
  // Chosen anew on each call, because the player may have joined or left a league since. The
  // published transform has to follow, or popups would point at the hidden button.
  playButton = isInLeague ? leaguePlayButton : usualPlayButton;
  playButtonTranformVariable->value = playButton->Owner();
  usualPlayButton->Owner().SetActive(!isInLeague);
  leaguePlayButton->Owner().SetActive(isInLeague);
  TranslationsManager::LocalizeTextHolder(isInLeague ? levelLeagueNumText : levelNumText,
      "hub.level", "", {std::to_string(leagues.GetLevelProgress())});
}

void MainHubStateConnector::SetCoinsPositions() {
  waterinCoinsTargetPosition->value = creditsPanelInstance().coinsTarget->WorldPosition();
  playButtonPosition->value = playButton->Get<Widget>().WorldCenter();
  starsPanel->SetPosition();
}

void MainHubStateConnector::ShowNewTasks() {
  // Stopped before a new one starts; two routines would take tasks from the same list and show
  // them over each other.
  if (news) news->Stop();
  news = ShowNewTasksCO().Life();
}

Routine MainHubStateConnector::ShowNewTasksCO() {
  // A reference to the notebook's own list, so tasks that come in during a wait are shown in the
  // same run.
  std::vector<Ref<TaskConfig>>& tasks = Manager::Get<NotebookManager>()->recentlyAddedTasks;
  while (!tasks.empty()) {
    co_await Seconds(1);
    // Checked again because a second has passed since the loop's test. What is left stays in the
    // list for the next call.
    if (tasks.empty() || !GardenManager::IsOnTop()) co_return;  // goes on when the player is back
    const Ref<TaskConfig> task = tasks.front();
    // Taken out before it is shown, so a routine stopped during the wait below does not show the
    // same task twice.
    tasks.erase(tasks.begin());
    newTaskPanel->Show(*task, questPanel);
    co_await Seconds(newTaskWaitTime);
  }
}
