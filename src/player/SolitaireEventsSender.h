#pragma once

#include <functional>
#include <memory>
#include <string>

#include "framework/Manager.h"

class NetworkManager;
class Stat;

// Steps of a new player's way into the game. The server is told their names.
enum class StartupFunnelActionType {
  STARTED_MODEL_DOWNLOAD,
  FINISHED_MODEL_DOWNLOAD,
  PARSED_DOWNLOADED_MODEL,
  WAS_RODO_SHOWN,
  WAS_RODO_CLICKED,
  FINISHED_FIRST_LEVEL,
  FINISHED_FIRST_DIALOGUE,
  FINISHED_SECOND_DIALOGUE,
  FINISHED_THIRD_DIALOGUE,
  CLICKED_GAIN_STARS_TUTORIAL,
  CLICKED_NOTEBOOK_TUTORIAL,
  CLICKED_TASK_TUTORIAL,
  START_GAME_SEQUENCE_ENABLED,
  PROCESSING_PLAYER_INITIALIZATION,
  ASK_FOR_PLAYER_INIT_DATA,
  LOADING_SCREEN_ENDED,
  STARTED_PREPARING_RESOURCES
};
NAMES(StartupFunnelActionType, STARTED_MODEL_DOWNLOAD, FINISHED_MODEL_DOWNLOAD,
    PARSED_DOWNLOADED_MODEL, WAS_RODO_SHOWN, WAS_RODO_CLICKED, FINISHED_FIRST_LEVEL,
    FINISHED_FIRST_DIALOGUE, FINISHED_SECOND_DIALOGUE, FINISHED_THIRD_DIALOGUE,
    CLICKED_GAIN_STARS_TUTORIAL, CLICKED_NOTEBOOK_TUTORIAL, CLICKED_TASK_TUTORIAL,
    START_GAME_SEQUENCE_ENABLED, PROCESSING_PLAYER_INITIALIZATION, ASK_FOR_PLAYER_INIT_DATA,
    LOADING_SCREEN_ENDED, STARTED_PREPARING_RESOURCES)

// Tells the server's statistics what players do. Each report says by how many coins that changed
// what they have (gold_delta), and gold is what they have then. Nothing is reported of the bot's
// games, and of developers'.
class SolitaireEventsSender : public Manager {
  COMPONENT(SolitaireEventsSender, Manager)

 public:
  void Init() override {}

  // ---- A level
  void SendStartgameStat(int gold, int gold_delta);
  void SendFinishGameStat(const std::string& state, int gold, int gold_delta);  // "Win", "Resign"
  void SendBoosterUsedStat(const std::string& boosterName, int gold, int gold_delta);
  void SendWinningBoosterUsedStat(const std::string& boosterName, int gold, int gold_delta);
  void SendItemPickedUpStat(const std::string& itemName, int gold, int gold_delta);
  void SendStreakCompletedStat(const std::string& rewardName, int cards, int gold, int gold_delta);

  // ---- The garden
  void SendCashRecievedStat(int gold, int gold_delta);  // by watering
  void SendDailyRewardRecievedStat(
      int gold_delta, int gold, const std::string& boosterName, int boosterAmount);
  void SendQuestFinishedStat(
      int gold_delta, int gold, const std::string& id, int cost, int seconds);
  void SendEpisodeFinishedStat(const std::string& episodeId, int gold, int gold_delta);
  void SendDecorationPlacedStat(const std::string& decoration_id, const std::string& episode_id,
      bool first_choice, int gold, int gold_delta);
  void SendPurchaseStat(const std::string& purchase_id, int gold, int gold_delta);
  void SendWheelStat(const std::string& reward, bool paid, int gold, int gold_delta);

  // ---- A new player's steps: each is reported once, and after two levels none any more
  void SendStartupFunnelEvent(StartupFunnelActionType action);
  void OnPlayerInitialization();  // the server has told where the player stands
  void OnResourcesPreparation();  // and what the garden needs is being fetched

  bool queueEvents = false;  // they wait in the StatsManager's queue instead

 private:
  void SendStat(
      const char* name, int gold, int gold_delta, std::function<bool(NetworkManager&)> send);
};
