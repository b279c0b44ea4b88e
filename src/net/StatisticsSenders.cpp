/*
 * Reports to the server's statistics what the player sees, plays, gets, buys and shares. Each
 * method fills one notification from its arguments, or takes one that the caller has filled, and
 * hands it to SendNotification at once. Nothing is collected or counted here, so calling twice
 * reports twice. No reply is asked for; the caller only gets the bool of the sending call.
 */
#include "framework/PlayerId.h"
#include "net/NetworkManager.h"
#include "protocol/Messages.h"

namespace {

// The cast checks nothing, so the numbers of GetBoosterFromId must agree with those of the
// protocol's Booster. A booster added to one has to be added to the other with the same number.
messages::Booster BoosterOf(const std::string& id) {
  return static_cast<messages::Booster>(NetworkManager::GetBoosterFromId(id));
}

}  // namespace

// ---- Screens

bool NetworkManager::SendPopupStartedEvent(
    const std::string& popupId, const std::string& popupName, bool wasAutomatic) {
  // Start and end of a popup are separate reports. Only the id, the name and the automatic flag
  // connect them, so the caller should give the same values to SendPopupFinishedEvent.
  messages::PopupStartedNotification report;
  report.set_popupid(popupId);
  report.set_popupname(popupName);
  report.set_automatic(wasAutomatic);
  return SendNotification(report);
}

bool NetworkManager::SendPopupFinishedEvent(
    const std::string& popupId, const std::string& popupName, bool wasAutomatic) {
  messages::PopupFinishedNotification report;
  report.set_popupid(popupId);
  report.set_popupname(popupName);
  report.set_automatic(wasAutomatic);
  return SendNotification(report);
}

bool NetworkManager::SendUIUsageDataPileEvent(const std::vector<std::string>& clickedButtons) {
  // Without clicks no message is built, so false can also mean that there was nothing to tell.
  if (clickedButtons.empty()) return false;
  messages::UIClicksNotification report;
  report.mutable_data()->Assign(clickedButtons.begin(), clickedButtons.end());
  return SendNotification(report);
}

bool NetworkManager::SendStartUpFunnelEvent(const std::string& step) {
  messages::FunnelNotification report;
  report.set_funnelphasename(step);
  // The session's number is added here, read at the moment of sending, so callers give only the
  // step.
  report.set_session(PlayerSession::GetSessionNo());
  return SendNotification(report);
}

bool NetworkManager::SendFpsDatapileEvent(const std::string& screen, float fps) {
  messages::FpsNotification report;
  report.set_screen(screen);
  report.set_fps(fps);
  return SendNotification(report);
}

// ---- Levels

bool NetworkManager::SendMinigameStartedDatapileEvent(
    const messages::LevelStartNotification& level) {
  // The message goes out as the caller filled it; no field is added or checked. The same goes for
  // the other methods here that take a finished notification.
  return SendNotification(level);
}

bool NetworkManager::SendMinigameFinishedDatapileEvent(
    const messages::LevelFinishedNotification& level) {
  return SendNotification(level);
}

// BoosterOf isn't applied here, unlike in SendWinningBoosterUsedDatapileEvent, which takes the
// booster's name and converts it.
bool NetworkManager::SendBoosterUsedDatapileEvent(const messages::BoosterUsedNotification& use) {
  return SendNotification(use);
}

bool NetworkManager::SendWinningBoosterUsedDatapileEvent(
    const std::string& minigameId, const std::string& boosterName) {
  messages::WinningBoosterUsedNotification report;
  report.set_minigameid(minigameId);
  // The report carries the booster's number, not its name.
  report.set_boosterid(BoosterOf(boosterName));
  return SendNotification(report);
}

bool NetworkManager::SendStreakCompleatedDatapileEvent(
    const messages::StreakCompleteNotification& streak) {
  return SendNotification(streak);
}

bool NetworkManager::SendItemPickedUpDatapileEvent(const messages::ItemPickedUpNotification& item) {
  return SendNotification(item);
}

// ---- What the player gets and buys

bool NetworkManager::SendCashRecievedDatapileEvent(int goldDelta) {
  messages::CashReceivedNotification report;
  report.set_golddelta(goldDelta);
  return SendNotification(report);
}

bool NetworkManager::SendDailyRewardDatapileEvent(
    int goldDelta, const std::string& boosterName, int boosterAmount) {
  messages::DailyDealReceived report;
  report.set_golddelta(goldDelta);
  report.set_boosterid(BoosterOf(boosterName));
  report.set_boosteramount(boosterAmount);
  // The comparison is exact, capitals included: "ENTRIES" with an amount of 3 sets the flag and
  // boosteramount 3, while another name leaves the flag false. The booster's number is set from
  // the name in both cases, so the flag is what tells the two kinds of reward apart.
  report.set_entries(boosterName == "ENTRIES");
  return SendNotification(report);
}

bool NetworkManager::SendPurchaseDatapilEvent(const std::string& purchaseId, int goldDelta) {
  messages::PackageBuyNotification report;
  report.set_package(purchaseId);
  report.set_golddelta(goldDelta);
  return SendNotification(report);
}

// bool and int convert into each other silently, so the order of the last two arguments matters:
// 50 and true in place of true and 50 would be reported as paid with a gold delta of 1.
bool NetworkManager::SendWheelDatapilEvent(const std::string& reward, bool paid, int goldDelta) {
  messages::WheelNotification report;
  report.set_reward(reward);
  report.set_paid(paid);
  report.set_golddelta(goldDelta);
  return SendNotification(report);
}

bool NetworkManager::SendOfferpackDatapileDisplayEvent(
    const std::string& purchaseId, bool fromAutomatic) {
  messages::OfferPackShownNotification report;
  report.set_name(purchaseId);
  report.set_automatic(fromAutomatic);
  return SendNotification(report);
}

// ---- The story

bool NetworkManager::SendQuestDoneDatapileEvent(const std::string& questId, int cost, int seconds) {
  messages::QuestMakeNotification report;
  report.set_questname(questId);
  // The cost goes into the delta with the sign it came with: a cost of 3 is sent as 3, not as -3.
  // Cost and seconds are both int, so a swap would compile.
  report.set_starsdelta(cost);
  report.set_time(seconds);
  return SendNotification(report);
}

bool NetworkManager::SendDecorationPlacedDatapileEvent(
    const std::string& decorationId, const std::string& episodeId, bool firstChoice) {
  // Decoration comes before episode in the arguments, and both are texts, so a swap would go
  // unnoticed.
  messages::DecorationPlaceNotification report;
  report.set_decoration(decorationId);
  report.set_episode(episodeId);
  report.set_firstchoice(firstChoice);
  return SendNotification(report);
}

bool NetworkManager::SendEpisodeFinishedDatapileEvent(const std::string& episodeId, int goldDelta) {
  messages::EpisodeFinishNotification report;
  report.set_episode(episodeId);
  report.set_golddelta(goldDelta);
  return SendNotification(report);
}

// ---- Surveys and friends

bool NetworkManager::SendSurveyDatapileEvent(const std::string& leftOption,
    const std::string& rightOption, const std::string& question, const std::string& pickedOption) {
  // The picked option is sent as text and isn't compared with the left and right ones, so the
  // caller has to pass the same wording.
  messages::SurveyNotification report;
  report.set_left(leftOption);
  report.set_right(rightOption);
  report.set_question(question);
  report.set_picked(pickedOption);
  return SendNotification(report);
}

bool NetworkManager::SendViralInviteDatapileEvent(const std::string& channel) {
  messages::ViralInviteNotification report;
  report.set_channel(channel);
  return SendNotification(report);
}

bool NetworkManager::SendViralRegisterDatapileEvent(int senderPlayerId) {
  messages::ViralRegistrationNotification report;
  report.set_senderid(senderPlayerId);
  return SendNotification(report);
}

bool NetworkManager::SendFacebookTrackingEvent(
    const std::string& facebookUrl, const std::string& facebookTargetUrl) {
  // Both addresses are sent as given, without being parsed or shortened.
  messages::FacebookRegistrationNotification report;
  report.set_facebookurl(facebookUrl);
  report.set_facebooktargeturl(facebookTargetUrl);
  return SendNotification(report);
}
