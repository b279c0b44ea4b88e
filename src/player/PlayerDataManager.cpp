/*
 * Carries the player's balances between the server and the game. Init subscribes to the answers,
 * which overwrite the local values, while the methods for changes pass their requests on to
 * NetworkManager. At the start InitPlayerData asks for the player's state, and HandOutCO raises it
 * as InitialData once the model is there. At the end of a level SaveLevelResult raises its event
 * and sends the result; OnSaveLevelResult takes the answer to an ordinary level. Boosters and free
 * entries are shown without what CurrencyManager still keeps back.
 */
#include "player/PlayerDataManager.h"

#include <algorithm>

#include "engine/Log.h"
#include "game/MinigameManager.h"
#include "levels/DifficultyManager.h"
#include "mechanics/BoosterManager.h"
#include "model/ModelManager.h"
#include "net/NetworkManager.h"
#include "player/CurrencyManager.h"
#include "player/InitialData.h"
#include "player/LeagueStanding.h"
#include "player/LevelResultEvent.h"
#include "protocol/Messages.h"
#include "screens/StateMachineManager.h"

DESCRIBE(LevelResultEvent)
DESCRIBE(PlayerDataManager, initialDataEvent, levelResultEvent, SetFirstSession)

namespace {

NetworkManager& Server() { return *Manager::Get<NetworkManager>(); }
CurrencyManager& Balance() { return *Manager::Get<CurrencyManager>(); }

// The answers carry whole balances that replace the local ones, whereas the methods for changes
// send differences.
void OnSetPlayerCoins(const messages::PlayerCurrencyResponse& answer) {
  Balance().SetCurrency(answer.amount());
}
void OnSetPlayerStars(const messages::PlayerStarsResponse& answer) {
  Balance().SetStars(answer.amount());
}
void OnBoosterPurchase(const messages::PurchaseBoosterResponse& answer) {
  Balance().SetCurrency(answer.currency());
}
void OnSaveLeagueLevelResult(const messages::FinishedLevelLeagueResponse& answer) {
  Balance().SetCurrency(answer.currency());
}
void SetFreeEntries(int entries) {
  // The server already counts presents the player hasn't been handed yet. If it says 5 and 2 are
  // kept back, 3 are shown.
  TheLevel().freeEntries = entries - Balance().KeptBack("ENTRIES");
}
void OnSetFreeEntries(const messages::FreeEntriesResponse& answer) {
  SetFreeEntries(answer.entries());
}
void OnSetPlayerProgress(const messages::MiniGameProgressResponse& answer) {
  TheLevel().levelProgress = answer.progress();
}
void OnSetPlayerResults(const messages::LastPlayerMiniGameResultsResponse& answer) {
  TheLevel().SetPlayerResults({answer.result().begin(), answer.result().end()});
}
// The server takes a task's price only now. Had the game logged in since the player paid, that
// would have brought his stars back.
void OnTaskFinished(const messages::TaskFinishedResponse&) { Server().SetPlayerStars(0); }
void OnDifficultyLevelChanged(const messages::PlayerDifficultyLevelResponse& answer) {
  DifficultyManager& manager = *Manager::Get<DifficultyManager>();
  // A difference is logged, but the server's value is still taken, and for both fields. Anything
  // below 1 becomes 1.
  if (answer.difficulty() != manager.playersDifficulty) {
    LogError("!!!!Difficulty in response is different");
  }
  manager.currentDifficulty = manager.playersDifficulty = std::max(1, answer.difficulty());
}

}  // namespace

void PlayerDataManager::Init() {
  // Whoever has asked, and also when nobody has.
  const auto hear = [this]<class Heard>(
                        void (*take)(const Heard&)) { NetworkManager::Hear<Heard>(Do(take)); };
  // The message type follows from each function's parameter, so a new answer needs only a handler
  // and a line here.
  hear(OnSetPlayerCoins);
  hear(OnSetPlayerStars);
  hear(OnBoosterPurchase);
  hear(OnSaveLeagueLevelResult);
  hear(OnSetFreeEntries);
  hear(OnSetPlayerProgress);
  hear(OnSetPlayerResults);
  hear(OnDifficultyLevelChanged);
  hear(OnTaskFinished);
  NetworkManager::Hear<messages::FinishedLevelResponse>(Do(&PlayerDataManager::OnSaveLevelResult));
  // The same method is also called by GameplayManager::OnLogin, with the record inside the login
  // answer.
  NetworkManager::Hear<messages::PlayerMessage>(Do(&PlayerDataManager::OnPlayerMessage));
}

// ---- At the start of the game

void PlayerDataManager::InitPlayerData() {
  // The answer is copied into shared ownership because the routine may wait for many frames, long
  // after this call has ended.
  Server().InitPlayerData(Do([this](const messages::InitResponse& answer) {
    HandOutCO(std::make_shared<messages::InitResponse>(answer));
  }));
}

Routine PlayerDataManager::HandOutCO(std::shared_ptr<const messages::InitResponse> answer) {
  co_await Until([] { return Manager::Get<ModelManager>()->modelDownloaded(); });
  // The routine's own pointer keeps the answer alive until all listeners have returned.
  initialDataEvent->Raise(*answer);
}

void PlayerDataManager::SetFirstSession(InitialData& data) {
  // Readable only while the event is being raised; afterwards its pointer is null.
  isFirstSession = data->firstsession();
}

void PlayerDataManager::OnPlayerMessage(const messages::PlayerMessage& record) {
  BoosterManager& boosterManager = *Manager::Get<BoosterManager>();
  auto& boosters = boosterManager.playerBoosters;
  // Emptied first, so that boosters missing from the record don't linger with an old count.
  boosters.clear();
  for (const messages::BoosterCnt& owned : record.playerboosters()) {
    const std::string id = NetworkManager::GetIdFromBooster(owned.boosterid());
    boosters.emplace(id, owned.cnt() - Balance().KeptBack(id));
  }
  // The record doesn't know of changes that still wait in NetworkManager, so they are added on
  // top. With 3 in the record and a waiting -1, 2 are shown; without this, the booster just used
  // would come back. A booster missing from the record starts at 0.
  for (const auto* change : Server().Waiting<messages::BoosterCountNotification>()) {
    boosters[NetworkManager::GetIdFromBooster(change->boosterid())] += change->delta();
  }
  // Only now are the counts final, with kept back and waiting ones worked in.
  boosterManager.ShowCounts();
  Balance().SetCurrency(record.currency());
  Balance().SetStars(record.stars());
  SetFreeEntries(record.freeentries());
}

// ---- Changes

void PlayerDataManager::SaveCurrency(int delta) { Server().SetPlayerCoins(delta); }
void PlayerDataManager::SaveStars(int delta) { Server().SetPlayerStars(delta); }
void PlayerDataManager::SaveFreeEntries(int delta) { Server().SetPlayerFreeEntries(delta); }
void PlayerDataManager::AddBooster(const std::string& id, int delta) {
  Server().AddBooster(id, delta);
}
void PlayerDataManager::PurchasBooster(const std::string& id, int usages) {
  Server().PurchasBooster(id, usages);
}
void PlayerDataManager::SaveMinigameProgress(int progress) {
  Server().SetPlayerMinigameProgress(progress);
}
void PlayerDataManager::SaveMinigameResults(int length, bool result) {
  Server().SetPlayerMinigameResult(length, result, true);
}
void PlayerDataManager::SetDifficultyLevel(int delta) { Server().SetDifficultyLevel(delta); }
void PlayerDataManager::SaveDifficultyEvents() {
  // Sends the events as they stand now, as one text, not just the latest.
  Server().SetDifficultyEvents(Manager::Get<DifficultyManager>()->EventsAsText());
}

// ---- The end of a level

void PlayerDataManager::SaveLevelWinResult(
    int levelNum, int stars, int boostersUsed, Action callback) {
  SaveLevelResult(true, levelNum, stars, boostersUsed, std::move(callback));
}

void PlayerDataManager::SaveLevelLostResult(int levelNum, int boostersUsed, Action callback) {
  // A lost level brings no stars, hence the 0.
  SaveLevelResult(false, levelNum, 0, boostersUsed, std::move(callback));
}

void PlayerDataManager::SaveLevelResult(
    bool won, int levelNum, int stars, int boostersUsed, Action callback) {
  // Set before raising, since the one event object is used for each level and would otherwise
  // still carry the last result.
  levelResultEvent->won = won;
  levelResultEvent->Raise();  // leagues count their points first

  const char* result = won ? "WIN" : "LOSE";
  // A league level is reported by its result alone; number, stars and boosters are dropped. Its
  // answer, in OnSaveLeagueLevelResult, changes only the coins and leaves levelProgress as it was.
  if (App::State<LeagueStanding>().hasOwnLevels) {
    Server().SendLeagueLevelFinishRequest(result, std::move(callback));
  } else {
    Server().SendLevelFinishRequest(result, levelNum, stars, boostersUsed, std::move(callback));
  }
}

void PlayerDataManager::OnSaveLevelResult(const messages::FinishedLevelResponse& answer) {
  // Stored before CheckIfPlayerFinishedLevels is asked below, so that the level just finished is
  // already counted.
  TheLevel().levelProgress = answer.progress();
  Manager::Get<DifficultyManager>()->SetDifficultySelectionType(answer.progress());
  Balance().SetCurrency(answer.currency());
  Balance().SetStars(answer.stars());
  if (!TheLevel().CheckIfPlayerFinishedLevels()) return;
  // Waits for the hub, as the answer can come while another screen is open.
  TheScreens().EnqueueState("MainHubState", Do(&PlayerDataManager::ShowThatLevelsAreOver));
}

void PlayerDataManager::ShowThatLevelsAreOver() { TheScreens().PushState("EraseAccountInfoState"); }
