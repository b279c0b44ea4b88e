#pragma once

#include <concepts>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/Routine.h"
#include "framework/Manager.h"
#include "model/ModelSource.h"
#include "protocol/MessageTypes.h"

class ZiviveVidazu;
struct Endpoint;
struct Frame;

// What a caller does with the answer to his request: Do(&MainHubState::OnWateringUsed). Who can't
// go on without it says as well what he does when the server has another one, like an error:
// {Do(&StartGameState::OnEntered), Do(&StartGameState::OnLevelMissing)}.
template <class Answer>
struct Reply : Callback<const Answer&> {
  using Callback<const Answer&>::Callback;
  Reply() = default;
  template <std::convertible_to<Callback<const Answer&>> F>
  Reply(F then, Action otherwise = {})
      : Callback<const Answer&>(std::move(then)), otherwise(std::move(otherwise)) {}

  Action otherwise;
};

// What the server's statistics call a mended line: it was slow, the game has started anew, or the
// game has logged in again while the player played on.
enum class ErrorType { Restored, Restarted, RestartedInBackground };
NAMES(ErrorType, Restored, Restarted, RestartedInBackground)

// The one gateway to the game server. It logs in when the game starts, asks and reports, hands out
// what the server says, and mends the line. docs/server.md tells how the two talk.
//
// An answer reaches the caller first, then all who hear such messages. So whoever owns a value
// hears the messages that carry it, and needn't know who has asked:
//
//   Manager::Get<NetworkManager>()->EnterLevel(progress, Do(&StartGameState::OnLevelEntered));
//   NetworkManager::Hear<messages::LeagueAvailable>(Do(&LeaguesManager::OnLeagueAvaliable));
//
// Headers name messages with protocol/MessageTypes.h, code includes protocol/Messages.h.
//
// All senders say whether their message is on its way. Before the game has logged in it isn't, and
// nobody is called. What is said while the line is lost counts: it leaves when there is one again.
class NetworkManager : public Manager, public ModelSource {
  COMPONENT(NetworkManager, Manager)

 public:
  NetworkManager();
  ~NetworkManager() override;
  void Init() override;

  template <class Answer>
  bool Ask(const Message& request, Reply<Answer> then) {
    return SendRequest(request, then ? Typed(std::move(then)) : Listener());
  }
  bool SendNotification(const Message& notification);  // nobody answers

  // What was said and waits for a line. No record of the server's has it yet.
  template <class Said>
  std::vector<const Said*> Waiting() const {
    std::vector<const Said*> waiting;
    for (const Request& request : saidMeanwhile) {
      if (const auto* said = dynamic_cast<const Said*>(request.message.get())) {
        waiting.push_back(said);
      }
    }
    return waiting;
  }

  // All messages of a kind, asked for or not. For managers, in their Init. Where there is no server
  // nobody is ever called.
  template <class Heard>
  static void Hear(Callback<const Heard&> listener) {
    if (NetworkManager* network = Get<NetworkManager>()) {
      network->listeners[Heard::descriptor()->index()].push_back(Typed<Heard>(std::move(listener)));
    }
  }

  // ---- The start of the game, and accounts: src/net/SessionSenders.cpp
  bool CheckIfUpdateIsNeeded(Reply<messages::CheckVersionResponse> then);
  bool InitPlayerData(Reply<messages::InitResponse> then);
  bool GetModel(Callback<const rules::ModelDocuments&> then) override;
  bool GetTranslations(const std::string& language, Callback<const std::string&> then) override;
  bool SendPlayerNameNotification();  // the one that preferences hold
  bool StartNewGamePlus();            // all that the player has reached is erased
  bool FacebookLogin(const std::string& id, Reply<messages::FacebookResponse> then);
  bool FacebookLogout(const std::string& id, Reply<messages::FacebookResponse> then);
  bool FacebookClaimRewardRequest(Reply<messages::PlayerMessage> then);
  bool FacebookFriendsInvitations(const std::vector<std::string>& ids);
  bool SendGetConnectionUsingGPGSNotification(const std::string& id, const std::string& authCode);
  bool ConnectUsingGPGS(const std::string& authId, const std::string& id,
      const std::string& signature, Reply<messages::ConnectUsingGpgsResponse> then);
  bool SendGetConnectionUsingGameCenterNotification(
      const messages::GetConnectionUsingGameCenterNotification& player);
  bool ConnectUsingGameCenter(const std::string& authId, const std::string& id,
      const std::string& signature, Reply<messages::ConnectUsingGameCenterResponse> then);
  bool SendSaveStateNotification(const messages::SaveStateNotification& state);
  bool LoadStateRequest(const std::string& id, Reply<messages::LoadStateResponse> then);

  void OnInitData();              // the player's data and the model are there
  void OnStartFailed() override;  // the player is asked to start anew

  // 1 when version a is newer than b, -1 when it is older. Numbers between dots are compared, as
  // many as both have. What is no version is not newer.
  static int CompareVersions(const std::string& a, const std::string& b);

  // ---- What the player owns and buys: src/net/EconomySenders.cpp
  bool SetPlayerCoins(int delta);
  bool SetPlayerStars(int delta);
  bool SetPlayerFreeEntries(int delta);
  bool PurchasBooster(const std::string& id, int usages);
  bool AddBooster(const std::string& id, int delta);
  bool SendInitPayment(const messages::InitPaymentRequest& payment);  // answered by a push
  bool VerifyReceipt(const messages::VerifyReceiptRequest& receipt);  // answered by a push
  bool GetWateringTime(Reply<messages::WateringWaitTimeResponse> then);
  bool OnWateringActivated(Reply<messages::WateringUseResponse> then);
  bool GetDailyDealRewards(Reply<messages::DailyDealNewResponse> then);
  bool GetDailyDealRewardsAtTier(int progress, int index, Reply<messages::DailyDealResponse> then);
  bool CheckIfDailyDealIsAvaliable(Reply<messages::DailyDealAvailabilityResponse> then);
  bool SendContentRequest(
      int superNum, bool isAllTimeWheel, Reply<messages::WheelModelResponse> then);
  bool SendWheelRewardRequest(int superNum, Reply<messages::WheelRewardResponse> then);
  bool OfferpackRequest(
      const std::vector<std::string>& ids, Reply<messages::OfferPacksResponse> then);
  bool SendOnFreeOfferpackBuy(
      const std::string& offerContentName, Reply<messages::GetFreeOfferPAckResponse> then);
  bool GetBonusItemsRequest(Reply<messages::BonusOfferResponse> then);

  // The number of a booster in messages. What is none counts as additional cards.
  static int GetBoosterFromId(const std::string& id);
  static std::string GetIdFromBooster(int booster);  // "" when there is no such booster

  // ---- Levels: src/net/LevelSenders.cpp. `levelNum` counts from 0 where a level is entered, and
  // from 1 where it has ended. A result is "WIN" or "LOSE".
  bool EnterLevel(int levelNum, Reply<messages::EnterLevelResponse> then);
  bool EnterLeagueLevel(Reply<messages::EnterLevelLeagueResponse> then);
  bool SendLevelFinishRequest(
      const std::string& result, int levelNum, int stars, int boostersUsed, Action then);
  bool SendLeagueLevelFinishRequest(const std::string& result, Action then);
  bool SetPlayerMinigameProgress(int progress);
  bool SetPlayerMinigameResult(int length, bool result, bool add);
  bool SetDifficultyLevel(int delta);
  bool SetDifficultyEvents(const std::string& events);
  bool GetSagaRequest(Reply<messages::GetLevelsGradingResponse> then);

  // ---- Story and garden: src/net/StorySenders.cpp
  bool AddNewAvaliableTask(const std::string& taskId, Reply<messages::AvailableTasksResponse> then);
  bool RemoveNewAvaliableTask(
      const std::string& taskId, int stars, Reply<messages::AvailableTasksResponse> then);
  bool OnTaskFinished(const std::string& gardensData, const std::vector<std::string>& newTasks,
      const std::string& closedTask, const std::string& episode,
      Reply<messages::TaskFinishedResponse> then);
  bool SetCurrentEpisode(
      const std::string& currentEpisode, Reply<messages::CurrentEpisodeResponse> then);
  bool GetEpisodeFinishRewards(
      const std::string& episodeId, Reply<messages::EpisodeRewardsResponse> then);
  bool TasksGraphRequest(Reply<messages::TasksGraphResponse> then);
  bool SaveGardensData(const std::string& gardensData);
  bool SetCurrentGarden(const std::string& id, int backgroundIndex);
  bool SendTutorialFinished(const std::string& name);

  // ---- Leagues, missions, surveys: src/net/LiveOpsSenders.cpp
  bool GetMastersLeague();  // answered by a push
  bool GetLeagueResults(int range, Reply<messages::GetRankResponse> then);
  bool SendTournamentAddPointsRequest(int points);
  bool FinishLeague();                  // answered by a push
  bool SendMissionProgress(int delta);  // at the end the next mission comes as a push
  bool SendNextBatchRequest();          // of missions, as a push
  bool AddSpecialItem(int delta, const std::string& itemName);
  bool Send12TraitsSurveyDone(Reply<messages::Traits12Done> then);

  // ---- Statistics: src/net/StatisticsSenders.cpp. The longer ones are filled by who sends them.
  bool SendPopupStartedEvent(
      const std::string& popupId, const std::string& popupName, bool wasAutomatic);
  bool SendPopupFinishedEvent(
      const std::string& popupId, const std::string& popupName, bool wasAutomatic);
  bool SendUIUsageDataPileEvent(const std::vector<std::string>& clickedButtons);
  bool SendStartUpFunnelEvent(const std::string& step);
  bool SendFpsDatapileEvent(const std::string& screen, float fps);
  bool SendMinigameStartedDatapileEvent(const messages::LevelStartNotification& level);
  bool SendMinigameFinishedDatapileEvent(const messages::LevelFinishedNotification& level);
  bool SendBoosterUsedDatapileEvent(const messages::BoosterUsedNotification& use);
  bool SendWinningBoosterUsedDatapileEvent(
      const std::string& minigameId, const std::string& boosterName);
  bool SendStreakCompleatedDatapileEvent(const messages::StreakCompleteNotification& streak);
  bool SendItemPickedUpDatapileEvent(const messages::ItemPickedUpNotification& item);
  bool SendCashRecievedDatapileEvent(int goldDelta);
  bool SendDailyRewardDatapileEvent(
      int goldDelta, const std::string& boosterName, int boosterAmount);
  bool SendPurchaseDatapilEvent(const std::string& purchaseId, int goldDelta);
  bool SendWheelDatapilEvent(const std::string& reward, bool paid, int goldDelta);
  bool SendOfferpackDatapileDisplayEvent(const std::string& purchaseId, bool fromAutomatic);
  bool SendQuestDoneDatapileEvent(const std::string& questId, int cost, int seconds);
  bool SendDecorationPlacedDatapileEvent(
      const std::string& decorationId, const std::string& episodeId, bool firstChoice);
  bool SendEpisodeFinishedDatapileEvent(const std::string& episodeId, int goldDelta);
  bool SendSurveyDatapileEvent(const std::string& leftOption, const std::string& rightOption,
      const std::string& question, const std::string& pickedOption);
  bool SendViralInviteDatapileEvent(const std::string& channel);
  bool SendViralRegisterDatapileEvent(int senderPlayerId);
  bool SendFacebookTrackingEvent(
      const std::string& facebookUrl, const std::string& facebookTargetUrl);

  // ---- The line: src/net/Reconnection.cpp
  void ReconnectByRestarting();  // the game starts anew
  void ShowWifiIndicator();
  void SendReconnectDataPileEvent(ErrorType errorType);  // if that has happened since the last one
  bool PingServer(Reply<messages::Ping> onPing, bool countResponseTime = true);
  const char* GetClientState() const;  // how the line is, for developers

  bool isLogged = false;
  bool isInit = false;            // the game has gone on from a login
  bool isIndicatorShown = false;  // the player waits for the server
  bool logMessages = false;       // all of them, without what would open an account

 private:
  using Listener = std::function<bool(const Message&)>;  // false: that is no answer
  struct Request {
    std::shared_ptr<const Message> message;
    Listener then;
    bool wantsAnswer = true;   // or is a notification
    bool isAskedAgain = true;  // after a new login, when there was no answer until then
  };

  template <class Wanted>
  static Listener Typed(Reply<Wanted> reply) {
    return [reply = std::move(reply)](const Message& message) {
      const auto* wanted = dynamic_cast<const Wanted*>(&message);
      wanted ? reply(*wanted) : reply.otherwise();
      return wanted != nullptr;
    };
  }

  void OnQuit() override;
  void OnPause(bool paused) override;
  void Update() override;

  void Connect();
  Endpoint Server() const;
  void Login();
  void OnLogin(const messages::LoginResponse& answer);
  void OnServerError(const messages::ServerErrorResponse& error);

  bool SendRequest(const Message& request, Listener then = {}, bool countResponseTime = true);
  bool Say(Request said);
  void SendWhatHasWaited();
  bool HasLine() const;
  void SendRequestDirectly(Request request);
  void HandleFrame(const Frame& frame);
  void HandleAnswer(const Request& request, const Message& answer);
  void LogMessage(const char* what, const Message& message, const std::string& more = "") const;

  void WatchConnection();
  bool IsAnswerDue() const;
  void Reconnect();
  Routine ReconnectCO();
  void OnReconnect();
  void OnConnectionEstablished();
  void ShowReconnectionPopup();

  bool useLocalDev = false;  // the server that ./play starts
  bool useProduction = false;
  int port = 0;  // which of the development servers

  std::unique_ptr<ZiviveVidazu> client;
  int currentRequestNumber = 1;
  std::map<int, Request> queuedRequests;           // by number: those without an answer
  std::vector<Request> saidMeanwhile;              // while there was no line, in this order
  std::map<int, std::vector<Listener>> listeners;  // by the message's place in Messages.proto

  // Seconds
  bool countResponseTime = false;
  float responseTime = 0;      // since the request that was sent last; any frame ends the waiting
  float currentErrorTime = 0;  // since the client has given up

  bool hasPlayerData = false;  // so the garden can open
  bool useRestartingReconnection = true;
  bool handleDisconnectedPlayer = true;
  bool isReconnecting = false;
  bool isWaitingForRestart = false;  // a popup is open that ends this game
  int silentReconnectsAttempts = 0;  // without any network
  // Since the last report
  bool wasReconnecting = false;
  bool wasRestartingInBackground = false;
};
