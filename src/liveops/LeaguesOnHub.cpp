/*
 * Keeps the garden's league button and trophy counter in step with what TheLeagues() holds.
 * PrepareAvaliableLeague hides everything, then either presents the current league or, for a while
 * after its end, the button of the previous one. Both ways lead through ChangeUIForCurrentLeague,
 * which picks activeLeagueButton. The timer, the rank from the server's answer and the hiding at
 * the end all work on that pointer and do nothing while it is null.
 */
#include "liveops/LeaguesOnHub.h"

#include "engine/App.h"
#include "library/Misc.h"
#include "liveops/LeagueButton.h"
#include "liveops/LeagueConfig.h"
#include "liveops/LeagueIntroScreen.h"
#include "liveops/LeaguesManager.h"
#include "liveops/LeaguesState.h"
#include "model/LeagueModule.h"
#include "model/ModelManager.h"
#include "net/NetworkManager.h"
#include "player/LeagueStanding.h"
#include "player/StarsPanel.h"
#include "protocol/Messages.h"
#include "screens/StateMachineManager.h"
#include "story/StoryManager.h"

DESCRIBE(LeaguesOnHub, leagueButtons, leaguePanel, PrepareAvaliableLeague)

void LeaguesOnHub::OnStart() {
  // Who asked on his way into a level has asked in vain.
  if (Manager::Contains<LeaguesManager>()) TheLeagues().isPlayerTryingToFinishLeague = false;
}

void LeaguesOnHub::PrepareAvaliableLeague() {
  // Cleared first, because ChangeUIForCurrentLeague sets it only on a match and would otherwise go
  // on with a button that has just been hidden.
  activeLeagueButton = nullptr;
  for (const Ref<LeagueButton>& button : leagueButtons) button->Owner().SetActive(false);
  leaguePanel->Owner().SetActive(false);
  if (TheLeagues().currentLeagueConfig) {
    HandleAvaliableLeague();
  } else {
    TheLeagues().SetLastLeagueData();
    HandleRanksButton();
  }
}

// ---- One runs

void LeaguesOnHub::HandleAvaliableLeague() {
  const Ref<LeagueConfig> config = TheLeagues().currentLeagueConfig;
  // The flag is cleared as it is read, so a second call for the same league queues no second
  // intro.
  if (std::exchange(TheLeagues().isPlayerEnteringLeagueFirstTime, false)) {
    // This garden may be gone when its turn comes.
    TheScreens().EnqueueState("MainHubState", TheScreens().Do([config] {
      auto intro = std::make_shared<LeagueIntroScreenParam>(UIStateCanvas::OverlayCanvas, true);
      intro->config = config;
      TheScreens().PushState<LeagueIntroScreen>(intro);
    }));
  }
  ChangeUIForCurrentLeague(*config);
  SetLeaguePanel(*config);
}

void LeaguesOnHub::ChangeUIForCurrentLeague(const LeagueConfig& config) {
  for (const Ref<LeagueButton>& button : leagueButtons) {
    // If no button has the id, all stay hidden and activeLeagueButton stays null, hence the return
    // after the loop.
    const bool isMeant = button->leagueButtonId == config.buttonId;
    button->Owner().SetActive(isMeant);
    if (isMeant) activeLeagueButton = button;
  }
  if (!activeLeagueButton) return;
  activeLeagueButton->InitializeButton(
      config.trophySprite, Do(&LeaguesOnHub::OpenLeaderboardWindow));
  // The rank known so far is shown at once; OnLeagueDataPrepared replaces it when the answer
  // arrives.
  activeLeagueButton->SetPlayerRank(TheLeagues().playerRank());
  Manager::Get<NetworkManager>()->GetLeagueResults(0, Do(&LeaguesOnHub::OnLeagueDataPrepared));
}

void LeaguesOnHub::SetLeaguePanel(const LeagueConfig& config) {
  if (!config.hasAdditionalPanel) return;
  const int toCome = config.updatePanelImmeaditely ? 0 : TheLeagues().trophiesAdded;
  leaguePanel->Owner().SetActive(true);
  leaguePanel->InitPanel(TheLeagues().playerTrophies, toCome);
  leaguePanel->ChangeIcon(config.trophySprite);
  App::State<LeagueStanding>().panel = leaguePanel;
}

void LeaguesOnHub::OnLeagueDataPrepared(const messages::GetRankResponse& answer) {
  TheLeagues().OnDataPrepared(answer);
  const LeagueLeaderboardSlotData* player = TheLeagues().GetPlayerData();
  // The table may lack the player, and PrepareAvaliableLeague may have cleared the button between
  // request and answer.
  if (player && activeLeagueButton) activeLeagueButton->SetPlayerRank(player->rank);
}

// ---- The last one has ended

bool LeaguesOnHub::CheckIfLeagueButtonShouldBeVisible() const {
  const int minutes =
      ModelManager::GetModule<LeagueModule>()->GetLeagueButtonTimeAfterLeagueInMinutes();
  const double passed = Misc::GetTimeStampDouble() - TheLeagues().previousLeagueFinishTime;
  // With 30 minutes the button stays up to 1800 seconds after the end. HandleRanksButton
  // dereferences previousLeagueConfig relying on the test here.
  return TheLeagues().previousLeagueConfig && passed <= 60.0 * minutes;
}

void LeaguesOnHub::HandleRanksButton() {
  if (CheckIfLeagueButtonShouldBeVisible()) {
    ChangeUIForCurrentLeague(*TheLeagues().previousLeagueConfig);
  }
}

// ---- While the garden is open

void LeaguesOnHub::Update() {
  if (!activeLeagueButton) return;
  activeLeagueButton->SetTimer(TheLeagues().GetTimeLeftText());
  if (TheLeagues().currentLeagueConfig) {
    // The end waits while isPlayerTryingToFinishLeague is set; OnStart clears that flag.
    if (TheLeagues().finishedLeague && !TheLeagues().isPlayerTryingToFinishLeague) {
      TheLeagues().FinishLeague();
    }
  } else if (!CheckIfLeagueButtonShouldBeVisible()) {
    // Only the object is hidden. The pointer stays set until PrepareAvaliableLeague runs again.
    activeLeagueButton->Owner().SetActive(false);
  }
}

void LeaguesOnHub::OpenLeaderboardWindow() {
  const Ref<LeagueConfig> config = TheLeagues().currentLeagueConfig
                                       ? TheLeagues().currentLeagueConfig
                                       : TheLeagues().previousLeagueConfig;
  const bool isTableKnown = !TheLeagues().currentLeagueLeaderboardData.empty();
  if (!isTableKnown || !config || Manager::Get<StoryManager>()->isStoryPlaying) return;
  // The config is captured by value, so the queued step shows the league that was clicked, even if
  // the manager has moved on by then.
  TheScreens().EnqueueState("MainHubState", Do([config] {
    auto table = std::make_shared<LeaguesStateParam>();
    table->config = config;
    TheScreens().PushState<LeaguesState>(table);
  }));
}
