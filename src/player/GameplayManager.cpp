/*
 * Leads from the login answer to the first visible screen. OnLogin passes the player's record on
 * and asks for a version check; OnUpdateCheck then either ends at the update popup or has the
 * player data fetched. HandleGameStart begins the second half, a routine that waits for the hub
 * scene and the RODO screen before it opens the first screen and fades in. Notices of updates,
 * rewards and the end of support are queued for the hub instead of interrupting. The ratings part
 * keeps its counters in the preferences, and Update writes collected log entries to files.
 */
#include "player/GameplayManager.h"

#include <algorithm>
#include <ctime>

#include "engine/App.h"
#include "engine/Picture.h"
#include "engine/Preferences.h"
#include "engine/Scenes.h"
#include "engine/WebPage.h"
#include "framework/PlayerId.h"
#include "framework/RuntimePlayerSettings.h"
#include "game/MinigameManager.h"
#include "mechanics/Reward.h"
#include "model/ModelManager.h"
#include "model/RateUsModule.h"
#include "model/SettingModule.h"
#include "model/TranslationsManager.h"
#include "net/ConnectionInfoManager.h"
#include "net/NetworkManager.h"
#include "player/CurrencyManager.h"
#include "player/ModelToRewardsConverter.h"
#include "player/PlayerDataManager.h"
#include "player/SolitaireEventsSender.h"
#include "player/UpdateStateParameter.h"
#include "presentation/ScreenEffectsManager.h"
#include "protocol/Messages.h"
#include "screens/GenericPopupState.h"
#include "screens/SceneOpener.h"
#include "screens/StateMachineManager.h"

DESCRIBE(GameplayManager, dumpLogsToFile, HandleGameStart)

namespace {

constexpr const char* wasRodoShown = "wasRodoShown";
constexpr float secondsBetweenLogFiles = 300;

Preferences& Stored() { return App::Current().preferences(); }

// The form must give at most 31 characters, since the buffer of 32 also holds the closing zero.
std::string LocalTime(std::time_t time, const char* form) {
  char text[32];
  std::strftime(text, sizeof text, form, std::localtime(&time));
  return text;
}

}  // namespace

void GameplayManager::Init() {
  const GameInitType build = Get<ConnectionInfoManager>()->gameInitType;
  // Production builds write no log files, whatever value the flag had before Init.
  if (build == GameInitType::ProductionA || build == GameInitType::ProductionB) {
    dumpLogsToFile = false;
  }
  // Entries are collected only when the flag is set by now. Switched on later, it would give files
  // without entries.
  if (dumpLogsToFile) {
    logSubscription = App::Current().logger->ListenOnMainThread(
        [this](const LogEntry& entry) { logs.push_back(entry); });
  }
  NetworkManager::Hear<messages::LoginResponse>(Do(&GameplayManager::OnLogin));
  NetworkManager::Hear<messages::GameUpdateNotification>(
      Do(&GameplayManager::OnUpdateRewardsRecieved));
  NetworkManager::Hear<messages::GameNoLongerSupportedNotification>(
      Do(&GameplayManager::OnGameNoLongerSupported));
}

// ---- The start

void GameplayManager::OnLogin(const messages::LoginResponse& answer) {
  // Without a record nothing of the start goes ahead: no download, no version check, nothing
  // stored.
  if (!answer.has_player()) return LogError("The server hasn't said who plays");
  const messages::PlayerMessage& record = answer.player();
  PlayerDataManager& data = *Get<PlayerDataManager>();
  // Comes before the test of isInit, so that a login after a lost connection brings the balances
  // up to date as well.
  data.OnPlayerMessage(record);
  NetworkManager& network = *Get<NetworkManager>();
  if (network.isInit) return;  // only the line is new

  // Started before the player data is asked for: PlayerDataManager::HandOutCO holds that data back
  // until the model is there.
  Get<ModelManager>()->StopRoutinesAndDownload();
  Get<TranslationsManager>()->StopRoutinesAndDownload();
  network.CheckIfUpdateIsNeeded(Do(&GameplayManager::OnUpdateCheck));

  // He has chosen another account, or the server has lost his old one.
  const int id = static_cast<int>(record.id());
  // Has to run before the new id is stored below, or the two would always be equal. With 7 stored
  // and 9 logged in, the progress is forgotten; with nothing stored, GetInt gives back 9 itself
  // and nothing is.
  if (Stored().GetInt("player id", id) != id) PlayerId::ForgetProgress();

  // Without the first of them the player would be somebody else from the next start on.
  Stored().SetString("player auth id", record.authid());
  Stored().SetInt("player id", id);
  Stored().SetString("player name", record.name());
  Stored().Save();
  network.SendReconnectDataPileEvent(ErrorType::Restarted);
}

// A forced update ends the start here, as the player data is never asked for. An optional one lets
// the start go on and only queues its window.
void GameplayManager::OnUpdateCheck(const messages::CheckVersionResponse& answer) {
  // Only a result of 1 counts as a newer game on the server; with anything else the start goes on
  // as usual.
  const bool isNewer = NetworkManager::CompareVersions(
                           answer.currentgameversion(), RuntimePlayerSettings::AppVersion()) == 1;
  if (isNewer && answer.forceupdate()) {
    ShowUpdatePopupCO();
    return;
  }
  Get<PlayerDataManager>()->InitPlayerData();
  if (isNewer) OnUpdateAvaliable();
}

// Returns at once; the routine goes on by itself over the following frames.
void GameplayManager::HandleGameStart() {
  Get<SolitaireEventsSender>()->SendStartupFunnelEvent(
      StartupFunnelActionType::START_GAME_SEQUENCE_ENABLED);
  HandleGameStarCO();
}

// It has been drawn behind its cover since then, and none of its pictures is missing.
static bool HasGardenCome(double since) {
  // Textures wanted at the latest moment are those in the current picture. With since at 10.0 and
  // textures wanted at 9.8, 10.1 and 10.1, last is 10.1: the first may still be missing, the other
  // two must be loaded. If last lies before since, or there are no textures, the answer is to wait
  // on.
  const auto textures = Picture::ContentTextures();
  double last = 0;
  for (const auto& texture : textures) last = std::max(last, texture->WantedAt());
  return last >= since && std::ranges::all_of(textures, [last](const auto& texture) {
    return texture->WantedAt() < last || texture->IsLoaded();
  });
}

Routine GameplayManager::HandleGameStarCO() {
  const Scenes& scenes = App::State<Scenes>();
  while (scenes.ActiveName() != "MainHub") co_await NextFrame();  // behind the loading screen

  // Pushed once; the loop after it holds the start until SetRodoShown has stored its 1. Where that
  // is stored already, both are passed over.
  if (!WasRodoShown()) {
    TheScreens().PushState(
        "RODOState", std::make_shared<StartParameter>(UIStateCanvas::OverlayCanvas, true));
  }
  while (!WasRodoShown()) co_await NextFrame();
  OpenFirstScreen();
  co_await Seconds(0.18);  // until the garden has come up
  // Taken after the pause, so that only what was wanted from here on counts. With draw off there
  // is nothing to wait for, and the screen fades in at once.
  const double up = App::Current().realNow;
  while (App::Current().draw && !HasGardenCome(up)) co_await NextFrame();
  Get<ScreenEffectsManager>()->FadeInScreen();
}

// Virtual like OnLevelEnded, so that a derived manager can lead the player elsewhere without
// touching the start routine.
void GameplayManager::OpenFirstScreen() { TheScreens().PushState("MainHubState"); }
void GameplayManager::OnLevelEnded() { TheScreens().SetState("MainHubState"); }

bool GameplayManager::WasRodoShown() const { return Stored().GetInt(wasRodoShown) == 1; }
void GameplayManager::SetRodoShown() { Stored().SetInt(wasRodoShown, 1); }

// ---- A newer game

Routine GameplayManager::ShowUpdatePopupCO() {
  // The link is looked up when the button is pressed, not when the popup is built.
  const auto openStore = [] {
    OpenWebPage(ModelManager::GetModule<SettingModule>()->GetLinkToStore());
  };
  TheScreens().SetState<GenericPopupState>(
      GenericPopupStateParameter::Builder("force.update.title", "force.update.description")
          .SetAcceptButton("ok", Do(openStore))
          .SetCharacter(CharacterPosition::Left, 0)
          .DontPlayHideAnimation()
          .Build());
  co_await NextFrame();  // its ground is what was seen when it opened
  // This path does its own uncovering, since the popup must be seen even if HandleGameStarCO
  // hasn't reached its fade. No SceneOpener in the world is fine.
  if (const Ref loadingScreen = FindInWorld<SceneOpener>()) loadingScreen->DisableLoading();
  Get<ScreenEffectsManager>()->FadeInScreen();
}

// Queued, not pushed: the player data has only just been asked for when this runs.
void GameplayManager::OnUpdateAvaliable() {
  TheScreens().EnqueueState("MainHubState", Do(&GameplayManager::OpenUpdateState));
}

void GameplayManager::OpenUpdateState() {
  // The type stays at its default here, unlike in OnUpdateRewardsRecieved, which shares the
  // screen.
  TheScreens().PushState("UpdateState", std::make_shared<UpdateStateParameter>());
}

void GameplayManager::OnUpdateRewardsRecieved(const messages::GameUpdateNotification& update) {
  auto parameter = std::make_shared<UpdateStateParameter>();
  parameter->type = UpdateWindowType::UPDATE_REWARDS;
  // Kept back as soon as the notice comes, not when the window opens, because PlayerDataManager
  // subtracts what is kept back from the counts it shows. Lists that don't fit together give an
  // empty present, and the window still opens.
  parameter->present = Get<CurrencyManager>()->KeepBack(
      ModelToRewardsConverter::GetWrappersFromData(update.amounts(), update.rewards())
          .value_or(std::vector<RewardWrapper>()));
  // The action holds the parameter, and with it the present, until the hub gets to it.
  TheScreens().EnqueueState(
      "MainHubState", Do([parameter] { TheScreens().PushState("UpdateState", parameter); }));
}

void GameplayManager::OnGameNoLongerSupported(const messages::GameNoLongerSupportedNotification&) {
  const auto tell = [] {
    TheScreens().PushState("GameNoLongerSupportedState", std::make_shared<StartParameter>());
  };
  TheScreens().EnqueueState("MainHubState", Do(tell));
}

// ---- Ratings

namespace {

// These keys are stored on players' devices: under a changed name, the old value would no longer
// be found.
constexpr const char* consecutiveWins = "rateusConsecutiveWins";
constexpr const char* hasRated = "rateUsGoodButtonPressed";
constexpr const char* timesDeclined = "rateUsBadButtonPressed";
constexpr const char* timesShown = "rateUsShownNumber";
constexpr const char* progressWhenShown = "previousProgressOfShowing";
constexpr const char* progressToShowAt = "shouldShowProgress";

const RateUsModule& RateUsModel() { return *ModelManager::GetModule<RateUsModule>(); }
int Progress() { return TheLevel().levelProgress; }
void AddOne(const char* counter) { Stored().SetInt(counter, Stored().GetInt(counter) + 1); }

}  // namespace

void GameplayManager::OnLevelFinished(bool win) {
  // Shortly after a popup, wins don't count. With a minimum of 10, a threshold of 5 and the popup
  // shown at 20, a win at 24 sets the count to 0 (24 - 20 < 5), while one at 25 adds to it. A lost
  // level always sets it to 0.
  const bool wasAskedLately =
      Progress() > RateUsModel().GetMinimumLevelProgress() &&
      Progress() - Stored().GetInt(progressWhenShown) < RateUsModel().GetRepetitionTreshold();
  if (!win || wasAskedLately) return Stored().SetInt(consecutiveWins, 0);
  AddOne(consecutiveWins);
}

bool GameplayManager::ShouldShowRateUsPopup() {
  const RateUsModule& model = RateUsModel();
  // These three refusals come before any reason to ask, so neither progress nor a row of wins can
  // override them.
  if (Stored().GetInt(hasRated) == 1) return false;
  if (Stored().GetInt(timesShown) >= model.GetMaximumRepetitions()) return false;
  if (Progress() < model.GetMinimumLevelProgress()) return false;

  // Until the player has declined once, nothing is stored and the default holds: a minimum of 10
  // and a range of 20 make it due at 30. Enough wins in a row make it due earlier.
  const int dueAt = Stored().GetInt(
      progressToShowAt, model.GetMinimumLevelProgress() + model.GetRepetitionRange());
  const bool isDue =
      Progress() >= dueAt || Stored().GetInt(consecutiveWins) >= model.GetConsecutiveWins();
  // Asking changes the counters, so ask only when a yes really opens the popup.
  if (isDue) OnPopupShown(Progress());
  return isDue;
}

void GameplayManager::OnPopupShown(int levelProgress) {
  // The row of wins that led here is used up, or it would make the next popup due at once.
  Stored().SetInt(consecutiveWins, 0);
  AddOne(timesShown);
  Stored().SetInt(progressWhenShown, levelProgress);
}

void GameplayManager::OnPressedGoodRateButton() { Stored().SetInt(hasRated, 1); }

void GameplayManager::OnNotPressedGoodRateButton() {
  AddOne(timesDeclined);
  // Counted from the present progress: declined at 30, with a range of 20 and a threshold of 5, it
  // is next due at 55.
  Stored().SetInt(progressToShowAt,
      Progress() + RateUsModel().GetRepetitionRange() + RateUsModel().GetRepetitionTreshold());
}

// ---- Log files

void GameplayManager::Update() {
  currentLogWaitTime += App::Current().realFrameTime;
  if (currentLogWaitTime < secondsBetweenLogFiles) return;
  // Set to zero even if writing fails, so the next try comes after a whole interval.
  currentLogWaitTime = 0;
  DampLogsToFile();
}

void GameplayManager::DampLogsToFile() {
  if (!dumpLogsToFile) return;
  std::string text;
  for (const LogEntry& entry : logs) {
    text += LocalTime(std::chrono::system_clock::to_time_t(entry.time), "%x %X") + " [" +
            NameOf(entry.level) + "] " + entry.message + "\n" + entry.StackTrace() + "\n";
  }
  // Named by the time of day, as logs14_05_09.txt at 14:05:09.
  const std::string file = "logs" + LocalTime(std::time(nullptr), "%H_%M_%S") + ".txt";
  // If writing fails, the entries stay and go into the next file together with the newer ones.
  if (App::Current().files.data.WriteWhole(file, text)) logs.clear();
}
