/*
 * Turns events of the game into statistics for the server. The public methods gather their values
 * at the moment of the call and wrap them, copied, in a closure that makes one network call.
 * SendStat then drops it, queues it in the StatsManager or runs it at once. Because of the copies,
 * a report that waits in the queue still describes the moment of the event. The startup steps
 * differ: whether they are still due is decided inside the closure, when it runs.
 */
#include "player/SolitaireEventsSender.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/App.h"
#include "engine/Log.h"
#include "engine/Preferences.h"
#include "framework/BuildKind.h"
#include "framework/PlayerId.h"
#include "game/BoardCard.h"
#include "game/MinigameManager.h"
#include "game/MinigameSequencer.h"
#include "game/Talon.h"
#include "levels/AdhocMinigameController.h"
#include "levels/DifficultyManager.h"
#include "levels/GradingManager.h"
#include "levels/LevelSetup.h"
#include "net/NetworkManager.h"
#include "net/StatsManager.h"
#include "player/LeagueStanding.h"
#include "protocol/Messages.h"

DESCRIBE(SolitaireEventsSender, queueEvents, OnPlayerInitialization, OnResourcesPreparation)

namespace {

// Fits a closure into the Stat interface that the StatsManager's queue takes. The NetworkManager
// is looked up when Send runs, not when the stat is made, and the closure's bool result is dropped
// here.
struct SolitaireStat : Stat {
  void Send() override { send(*Manager::Get<NetworkManager>()); }

  std::function<bool(NetworkManager&)> send;
};

// Both conditions must hold. In a debug build the level isn't even asked, as the first test
// already decides.
bool IsCounted() { return !isDebugBuild && !TheLevel().botEnabled(); }

// ---- What reports of a level have in common

std::string GetMinigameId() {
  // The start time makes the id differ between two attempts by the same player, while reports from
  // one attempt share it as long as startTimeStamp stays the same.
  return PlayerId::GetId() + std::to_string(TheLevel().startTimeStamp);
}

// Compares the level being played with how far the player has come: level 4 with a progress of 10
// is a replay, level 10 with a progress of 10 is not.
bool IsReplayed() { return TheLevel().GetLevelProgress() < TheLevel().levelProgress; }

// Relies on the order of CardState: a card counts if its state is OnBoardHidden or one declared
// before it. A new state has to be placed in the enum with this in mind.
int BoardCardsLeft() {
  return static_cast<int>(std::ranges::count_if(TheLevel().boardCards,
      [](const auto& card) { return card->currentState <= CardState::OnBoardHidden; }));
}

// A level without a talon reports 0 cards left.
int TalonCardsLeft() {
  const Ref<Talon> talon = TheLevel().talon();
  return talon ? static_cast<int>(talon->talonCards.size()) : 0;
}

// Works for message types that have all the setters used here. It reads the current level, so it
// has to be called while that level is still the one to report.
template <class Report>
Report ReportOfLevel(int gold_delta) {
  MinigameManager& level = TheLevel();
  Report report;
  report.set_minigameid(GetMinigameId());
  report.set_levelname(level.levelName);
  // Progress counts from 0 and the report from 1, so a progress of 0 is sent as level 1.
  report.set_levelnumber(level.GetLevelProgress() + 1);
  report.set_seeddifficulty(
      std::to_string(Manager::Get<DifficultyManager>()->GetRealDifficulty(level.levelName)));
  report.set_seednumber(level.adhocMinigameController().currentSeed);
  report.set_golddelta(gold_delta);
  return report;
}

}  // namespace

// The common exit for all reports. The name and both gold values are used just for the log line
// here; what the server is to learn of them must already be inside the closure.
void SolitaireEventsSender::SendStat(
    const char* name, int gold, int gold_delta, std::function<bool(NetworkManager&)> send) {
  // Methods that build a level report test this beforehand as well, which spares them reading the
  // level. Those that pass a closure straight on depend on this test.
  if (!IsCounted()) return;
  auto stat = std::make_unique<SolitaireStat>();
  stat->send = std::move(send);
  // A queued stat leaves here, before the log line, so the log shows only what is sent at once.
  if (queueEvents) return Get<StatsManager>()->EnqueueStat(std::move(stat));
  Log(fmt::format("[CURRENCY] {}: Delta: {} Coins: {}", name, gold_delta, gold));
  stat->Send();
}

// ---- A level

void SolitaireEventsSender::SendStartgameStat(int gold, int gold_delta) {
  if (!IsCounted()) return;
  auto report = ReportOfLevel<messages::LevelStartNotification>(gold_delta);
  report.set_league(App::State<LeagueStanding>().takesPart);
  report.set_saga(IsReplayed());
  // The closure holds its own copy of the report, which has to outlive this method if the stat is
  // queued.
  SendStat("MinigameStartedStat", gold, gold_delta,
      [=](NetworkManager& network) { return network.SendMinigameStartedDatapileEvent(report); });
}

void SolitaireEventsSender::SendFinishGameStat(const std::string& state, int gold, int gold_delta) {
  if (!IsCounted()) return;
  MinigameManager& level = TheLevel();
  const GradingManager& grading = *Get<GradingManager>();
  auto report = ReportOfLevel<messages::LevelFinishedNotification>(gold_delta);
  report.set_finishstatename(state);
  // Without a setup the two totals stay unset, but the counts of cards left are still reported.
  // The totals come from the level's layout, the others from the cards as they are now.
  if (level.levelSetup) {
    report.set_boardcards(
        static_cast<int>(level.levelSetup->GetElementOfType<CardElement>().size()));
    report.set_taloncards(
        static_cast<int>(level.levelSetup->GetElementOfType<TalonCardElement>().size()));
  }
  report.set_boardcardsleft(BoardCardsLeft());
  report.set_taloncardsleft(TalonCardsLeft());
  report.set_league(App::State<LeagueStanding>().takesPart);
  report.set_points(static_cast<int>(grading.currentPoints()));
  report.set_stars(grading.GetHowManyStars());
  report.set_movesequence(level.sequencer->GetMinigameMovesSequence());
  report.set_tssequence(level.sequencer->GetMinigameTimeSequence());
  report.set_saga(IsReplayed());
  SendStat("MinigameFinishedStat", gold, gold_delta,
      [=](NetworkManager& network) { return network.SendMinigameFinishedDatapileEvent(report); });
}

void SolitaireEventsSender::SendBoosterUsedStat(
    const std::string& boosterName, int gold, int gold_delta) {
  if (!IsCounted()) return;
  auto report = ReportOfLevel<messages::BoosterUsedNotification>(gold_delta);
  report.set_boardcards_left(BoardCardsLeft());
  report.set_taloncards_left(TalonCardsLeft());
  // The name is turned into the game's booster id and its number is taken over as it is, so the
  // values on both sides have to agree.
  report.set_boosterid(
      static_cast<messages::Booster>(NetworkManager::GetBoosterFromId(boosterName)));
  SendStat("MinigameBoosterUsedStat", gold, gold_delta,
      [=](NetworkManager& network) { return network.SendBoosterUsedDatapileEvent(report); });
}

// No level report is built here, only the id and the booster's name are sent. The id is taken when
// the closure is made, so a queued stat keeps the level in which the booster was used.
void SolitaireEventsSender::SendWinningBoosterUsedStat(
    const std::string& boosterName, int gold, int gold_delta) {
  SendStat("MinigameWinningBoosterUsedStat", gold, gold_delta,
      [boosterName, id = GetMinigameId()](NetworkManager& network) {
        return network.SendWinningBoosterUsedDatapileEvent(id, boosterName);
      });
}

void SolitaireEventsSender::SendItemPickedUpStat(
    const std::string& itemName, int gold, int gold_delta) {
  if (!IsCounted()) return;
  auto report = ReportOfLevel<messages::ItemPickedUpNotification>(gold_delta);
  report.set_boardcards_left(BoardCardsLeft());
  report.set_taloncards_left(TalonCardsLeft());
  report.set_itemname(itemName);
  SendStat("ItemPickedUpStat", gold, gold_delta,
      [=](NetworkManager& network) { return network.SendItemPickedUpDatapileEvent(report); });
}

void SolitaireEventsSender::SendStreakCompletedStat(
    const std::string& rewardName, int cards, int gold, int gold_delta) {
  if (!IsCounted()) return;
  auto report = ReportOfLevel<messages::StreakCompleteNotification>(gold_delta);
  report.set_boardcardsleft(BoardCardsLeft());
  report.set_taloncardsleft(TalonCardsLeft());
  report.set_streakname(rewardName);
  report.set_streakcards(cards);
  SendStat("MinigameStreakCompletedStat", gold, gold_delta,
      [=](NetworkManager& network) { return network.SendStreakCompleatedDatapileEvent(report); });
}

// ---- The garden

void SolitaireEventsSender::SendCashRecievedStat(int gold, int gold_delta) {
  SendStat("CashRecievedStat", gold, gold_delta,
      [=](NetworkManager& network) { return network.SendCashRecievedDatapileEvent(gold_delta); });
}

// Here gold_delta comes before gold, as in SendQuestFinishedStat, while SendStat and the other
// methods take gold first. Both are ints, so the compiler accepts them swapped.
void SolitaireEventsSender::SendDailyRewardRecievedStat(
    int gold_delta, int gold, const std::string& boosterName, int boosterAmount) {
  SendStat("DailyRewardRecievedStat", gold, gold_delta, [=](NetworkManager& network) {
    return network.SendDailyRewardDatapileEvent(gold_delta, boosterName, boosterAmount);
  });
}

void SolitaireEventsSender::SendQuestFinishedStat(
    int gold_delta, int gold, const std::string& id, int cost, int seconds) {
  // Cost and duration go to the server; the coin values only reach the log.
  SendStat("QuestDoneStat", gold, gold_delta, [=](NetworkManager& network) {
    return network.SendQuestDoneDatapileEvent(id, cost, seconds);
  });
}

void SolitaireEventsSender::SendEpisodeFinishedStat(
    const std::string& episodeId, int gold, int gold_delta) {
  SendStat("EpisodeFinishedStat", gold, gold_delta, [=](NetworkManager& network) {
    return network.SendEpisodeFinishedDatapileEvent(episodeId, gold_delta);
  });
}

// The server gets the two ids and whether it was the first choice, but no coin values.
void SolitaireEventsSender::SendDecorationPlacedStat(const std::string& decoration_id,
    const std::string& episode_id, bool first_choice, int gold, int gold_delta) {
  SendStat("DecorationPlacedStat", gold, gold_delta, [=](NetworkManager& network) {
    return network.SendDecorationPlacedDatapileEvent(decoration_id, episode_id, first_choice);
  });
}

void SolitaireEventsSender::SendPurchaseStat(
    const std::string& purchase_id, int gold, int gold_delta) {
  SendStat("PurchaseStat", gold, gold_delta, [=](NetworkManager& network) {
    return network.SendPurchaseDatapilEvent(purchase_id, gold_delta);
  });
}

void SolitaireEventsSender::SendWheelStat(
    const std::string& reward, bool paid, int gold, int gold_delta) {
  SendStat("WheelStat", gold, gold_delta, [=](NetworkManager& network) {
    return network.SendWheelDatapilEvent(reward, paid, gold_delta);
  });
}

// ---- A new player's steps

void SolitaireEventsSender::SendStartupFunnelEvent(StartupFunnelActionType action) {
  const std::string step = NameOf(action);
  // The coins play no part in these steps, hence the zeros. The name is copied into the closure
  // and also serves as the key in the preferences.
  SendStat("RaiseFunnelStat", 0, 0, [step](NetworkManager& network) {
    constexpr int levelsOfBeginner = 2;
    Preferences& stored = App::Current().preferences();
    // Tested when the stat is sent: with a progress of 0 or 1 the step goes out, with 2 it
    // doesn't. If the same step is queued twice, the first one stores the mark and the second
    // stops here.
    if (stored.GetInt(step) != 0 || TheLevel().levelProgress >= levelsOfBeginner) return false;
    // The mark is set before the network call, so it stays whatever that call returns.
    stored.SetInt(step, 1);
    return network.SendStartUpFunnelEvent(step);
  });
}

void SolitaireEventsSender::OnPlayerInitialization() {
  SendStartupFunnelEvent(StartupFunnelActionType::PROCESSING_PLAYER_INITIALIZATION);
}

void SolitaireEventsSender::OnResourcesPreparation() {
  SendStartupFunnelEvent(StartupFunnelActionType::STARTED_PREPARING_RESOURCES);
}
