/*
 * Runs the garden screen: it opens the garden, decides which popups may come up, and answers the
 * buttons. Popups are mostly parked with EnqueueState under this state's type and opened by
 * TryToDequeueState, once while the garden opens and again after each return from a popup.
 * Freezing and unfreezing mark when something lies above the garden, and this also restarts the
 * wait for offers. The background canvas is switched off while the garden covers it and on again
 * after it has left.
 */
#include "hub/MainHubState.h"

#include "economy/BonusOfferManager.h"
#include "economy/DailyDealManager.h"
#include "economy/OfferpackManager.h"
#include "economy/WateringPanel.h"
#include "economy/WheelManager.h"
#include "engine/Animator.h"
#include "engine/App.h"
#include "engine/Canvas.h"
#include "engine/Picture.h"
#include "framework/DeveloperModeBehaviour.h"
#include "framework/GameEvent.h"
#include "game/MinigameManager.h"
#include "hub/StartGameState.h"
#include "liveops/LeaguesManager.h"
#include "liveops/LeaguesOnHub.h"
#include "model/LevelsModule.h"
#include "model/ModelManager.h"
#include "model/SettingModule.h"
#include "net/StatsManager.h"
#include "player/CreditsPanel.h"
#include "player/GameplayManager.h"
#include "player/PlayerDataManager.h"
#include "player/ShopStartParam.h"
#include "screens/CanvasManager.h"
#include "screens/GenericPopupState.h"
#include "screens/StateMachineManager.h"
#include "sound/AudioManager.h"
#include "story/GardenManager.h"
#include "story/SagaManager.h"
#include "story/StoryManager.h"
#include "story/TutorialManager.h"

DESCRIBE(MainHubState, currenyChangeAnimationTime, offerDelay, mainHubOpenedEvent,
    SetStartGameState, OpenNotebook, OpenSettings, EnableWateringButton, Water, OpenShop,
    OpenPremiumWheel, FetchPictures)

namespace {

using Popup = GenericPopupStateParameter::Builder;

// Seconds until the garden has faded in and hides what is drawn behind it. It leaves no sooner.
constexpr double fadeSeconds = 0.5;
constexpr float musicVolume = 0.7f;

}  // namespace

// ---- The garden opens. What the subjects bring comes in this order: some of them park popups, and
// the first ones open at once.

void MainHubState::Fill(MainHubStateConnector& ui) {
  hasReturned = false;
  secondsOnTop = 0;
  Manager::Get<StatsManager>()->SetCurrentMode(GameMode::MainHub);
  Manager::Get<BonusOfferManager>()->CountDownAnew();
  ui.Init();
  // Opening and leaving share this timer. If the garden opens again within half a second of being
  // left, the timer set by FinishState is still running and would draw the background behind the
  // new garden.
  coverTimer.Cancel();
  // The background goes only half a second after ShowGarden has called back, when the fade is
  // over; earlier it would leave a hole behind a half transparent garden. The same quiet moment is
  // used to load the pictures of the screen that is likely to come next.
  Manager::Get<GardenManager>()->ShowGarden(Do([this] {
    coverTimer = After(fadeSeconds, Do([] {
      DrawLevelBackground(false);
      if (auto* next = TheScreens().GetStateInstance<StartGameState>()) next->FetchPictures();
    }));
  }));

  TutorialManager& tutorials = *Manager::Get<TutorialManager>();
  if (tutorials.AreBasicTutorialsFinished()) Manager::Get<DailyDealManager>()->GetDailyDealData();
  if (startParam->stateToPush) TheScreens().SetState(startParam->stateToPush, startParam->param);

  LeaguesManager& leagues = TheLeagues();
  leagues.TryToShowQueuedLeagueRewardsPopup();
  leagues.TryToGetMastersLeague();
  leagues.ShowRewardPopupAtTheEndOfQueue();
  tutorials.StartProperTutorial(nullptr);

  AudioManager& audio = *Manager::Get<AudioManager>();
  audio.PlayProperMusic(MusicType::MainHub, false, musicVolume);
  audio.PlayAmbience(AmbientType::MainHub);
  mainHubOpenedEvent->Raise();

  // Parked and not pushed, so that it waits its turn behind popups parked before it.
  if (Manager::Get<GameplayManager>()->ShouldShowRateUsPopup()) {
    TheScreens().EnqueueState(type, Do(&MainHubState::PushRateUs));
  }
  ui.FindBelow<LeaguesOnHub>()->PrepareAvaliableLeague();
  TheScreens().TryToDequeueState(type);
  ShowHealthNotice();
  // Asked a second time because ShowHealthNotice may have parked its notice after the first call.
  TheScreens().TryToDequeueState(type);
}

void MainHubState::ShowHealthNotice() {
  struct Notice {
    bool wasShown = false;  // in this run
  };
  // The flag lives in the App's state, keyed by this local type, and not in the screen, so it
  // outlasts a garden that is closed and opened again.
  bool& wasShown = App::State<Notice>().wasShown;
  const bool isDue = !wasShown && Manager::Get<PlayerDataManager>()->isFirstSession &&
                     ModelManager::GetModule<SettingModule>()->ShouldShowCovidPopup() &&
                     Manager::Get<TutorialManager>()->AreBasicTutorialsFinished();
  if (!isDue) return;
  // Set when the notice is parked, not when it opens: a garden that opens again in between would
  // otherwise park a second one.
  wasShown = true;
  TheScreens().EnqueueState(type, Do([] {
    Popup("covid.title", "covid.desc")
        .SetAcceptButton("covid.button")
        .SetCharacter(CharacterPosition::Left, 5)
        .Push();
  }));
}

void MainHubState::PushRateUs() {
  TheScreens().PushState(
      "RateUsState", std::make_shared<StartParameter>(UIStateCanvas::Canvas, true));
}

// ---- While it is open

void MainHubState::UpdateState() {
  SolitaireState::UpdateState();
  // Not before: he may only have come by on his way into a level.
  if (std::exchange(hasReturned, false)) {
    // The flag was cleared by the exchange above, so one return opens at most one parked popup;
    // the next waits until that one is closed.
    TheLeagues().TryToShowQueuedLeagueRewardsPopup();
    TheScreens().TryToDequeueState(type);
  }
  secondsOnTop += App::Current().frameTime;
  // Time counts from the last opening or freeze. With a delay of 3 seconds, a popup that opens
  // after 2 starts the count again from 0. Once the delay is reached, the manager is asked in each
  // update until the count is reset.
  if (secondsOnTop >= offerDelay) Manager::Get<OfferpackManager>()->TryOpenOfferpackWindow();
}

void MainHubState::FreezeState() {
  secondsOnTop = 0;
  Manager::Get<GardenManager>()->EnableAllButtons(false);
  SolitaireState::FreezeState();
}

void MainHubState::UnfreezeState() {
  // While a story plays, the mode is left as it is, so its time is not booked on the garden.
  if (!Manager::Get<StoryManager>()->isStoryPlaying) {
    Manager::Get<StatsManager>()->SetCurrentMode(GameMode::MainHub);
  }
  Manager::Get<BonusOfferManager>()->CountDownAnew();
  // The popup that has just closed may have changed the level or brought tasks, so both are read
  // anew.
  connector()->SetLevelProgressText();
  connector()->ShowNewTasks();
  Manager::Get<GardenManager>()->EnableAllButtons(true);
  SolitaireState::UnfreezeState();
  // Only noted here and used in the next UpdateState. Opening a popup at once would get in the way
  // of a player who passes through the garden into a level.
  hasReturned = true;
  // Sets the counter without counting, in case the amount changed while the garden was covered.
  SetDisplayer(Manager::Get<CurrencyManager>()->coinsAmount);
}

void MainHubState::FinishState() {
  coverTimer.Cancel();
  // The background returns only when the garden has faded out, since until then it is still
  // hidden.
  coverTimer = After(fadeSeconds, Do([] { DrawLevelBackground(true); }));
  // Taken before LeaveGarden, while the garden's textures are still on show. FetchPictures loads
  // this list ahead of the next visit.
  shown = Picture::ShownTextures();
  Manager::Get<GardenManager>()->LeaveGarden();
}

void MainHubState::FetchPictures() {
  for (const auto& texture : shown) texture->FetchSoon();
}

// Nobody sees it behind the garden.
void MainHubState::DrawLevelBackground(bool isDrawn) {
  Manager::Get<CanvasManager>()->backgroundCanvas().Owner().SetActive(isDrawn);
}

void MainHubState::AnimateDisplayer(int coinsAmount, bool showValue) {
  // Who has paid for a level is on his way into it.
  const bool isEntering = TheScreens().IsCurrentStateA<StartGameState>();
  // Counts in half the time on the way into a level: half a second instead of one with the default
  // setting.
  const float seconds = isEntering ? currenyChangeAnimationTime / 2 : currenyChangeAnimationTime;
  connector()->OnCurrencyChange(coinsAmount, seconds, showValue);
}

void MainHubState::SetDisplayer(int coinsAmount) {
  connector()->creditsPanelInstance().SetCurrency(coinsAmount);
}

// ---- Its buttons

void MainHubState::Park(void (MainHubState::*open)()) {
  // While the garden is busy the press is dropped, not kept for later. Otherwise the popup waits
  // in the same queue as those parked for the garden.
  if (!Manager::Get<GardenManager>()->IsBusy()) TheScreens().EnqueueState(type, Do(open));
}

void MainHubState::SetStartGameState() {
  // Any one of these is enough: levels left to play, a saga whose old levels can be replayed, or a
  // league.
  const bool hasLevel = !TheLevel().CheckIfPlayerFinishedLevels() ||
                        Manager::Get<SagaManager>()->IsSagaAvailable() ||  // old ones stay open
                        TheLeagues().IsPlayerInLeague();
  Park(hasLevel ? &MainHubState::PushStartGameState : &MainHubState::ShowNoMoreLevels);
}

void MainHubState::OpenNotebook() { Park(&MainHubState::PushNotebook); }
void MainHubState::OpenSettings() {
  // Developers get their settings in the garden's place and at once, without the queue or the busy
  // check.
  if (DeveloperModeBehaviour::get()->isDeveloper) return TheScreens().SetState("DevSettingsState");
  Park(&MainHubState::PushSettings);
}

void MainHubState::EnableWateringButton() {
  connector()->FindBelow<WateringPanel>()->EnableWateringButton();
}
void MainHubState::Water() { connector()->FindBelow<WateringPanel>()->Water(); }

void MainHubState::OpenPremiumWheel(bool isAllTimeWheel) {
  TheWheel().StartWheelPremium(isAllTimeWheel);
}

void MainHubState::PushStartGameState() {
  auto start = std::make_shared<StartGameStateParam>();
  const LevelsModule& levels = *ModelManager::GetModule<LevelsModule>();
  // Progress counts from 0 and also picks the cost. At progress 11 the name is the 12th of the
  // list, while the cost is that of tier 11.
  start->levelNum = TheLevel().GetLevelProgress();
  start->levelName = levels.GetLevelNameAt(start->levelNum + 1);  // that list counts from 1
  start->levelCost = levels.GetEntryCostAmountAtTier(start->levelNum);
  // The start screen borrows this counter and shows it in its own layout, so the player sees one
  // counter throughout.
  start->creditsPanel = connector()->creditsPanelInstance();
  TheScreens().PushState<StartGameState>(start);
}

void MainHubState::PushNotebook() { TheScreens().PushState("NotebookState"); }
void MainHubState::PushSettings() { TheScreens().PushState("SettingsState"); }

// The shop takes the garden's place, and a new garden opens behind it.
void MainHubState::OpenShop() {
  auto shop = std::make_shared<ShopStartParam>();
  // Bound to the screen manager and not to this state, which the shop has replaced by the time it
  // closes.
  shop->onClose = TheScreens().Do([](bool) { TheScreens().SetState<MainHubState>(); });
  TheScreens().SetState("ShopState", shop);
}

void MainHubState::ShowNoMoreLevels() {
  Popup("no.more.levels", "no.levels.info")
      .SetAcceptButton("ok")
      .SetCharacter(CharacterPosition::Left, 0)
      .Push();
}

// Goes through the queue like a button, so it too is ignored while the garden is busy.
void MainHubState::CloseStateOnSystemButton() { Park(&MainHubState::OpenExitPopup); }

void MainHubState::OpenExitPopup() {
  Popup("", "quitgame.description")
      .SetAcceptButton("yes", Do([] { App::Current().Quit(); }))
      .SetCancelButton("no", Do([] { TheScreens().PopState(); }))
      .SetCharacter(CharacterPosition::Left, 5)
      .Push();
}
