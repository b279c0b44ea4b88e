/*
 * Builds the messages of entering and finishing levels, of minigames and of difficulty, and sends
 * them over NetworkManager. Callers who need the content of an answer pass a Reply on to Ask; the
 * two finish calls take a plain Action, which Any wraps into a Reply.
 */
#include "net/NetworkManager.h"
#include "protocol/Messages.h"

namespace {

// For who wants to know when an answer is there, and not what it says.
template <class Answer>
Reply<Answer> Any(Action then) {
  // The empty case leaves first, because below the owner of then is dereferenced.
  if (!then) return {};
  // The new callback gets the same owner as then and drops the answer it is given.
  return {Callback<const Answer&>(*then.Owner(), [then](const Answer&) { then(); }), then};
}

}  // namespace

bool NetworkManager::EnterLevel(int levelNum, Reply<messages::EnterLevelResponse> then) {
  messages::EnterLevelRequest request;
  request.set_level(levelNum);
  return Ask(request, std::move(then));
}

bool NetworkManager::EnterLeagueLevel(Reply<messages::EnterLevelLeagueResponse> then) {
  return Ask(messages::EnterLevelLeagueRequest(), std::move(then));
}

bool NetworkManager::SendLevelFinishRequest(
    const std::string& result, int levelNum, int stars, int boostersUsed, Action then) {
  messages::FinishedLevelRequest request;
  request.set_finishstatename(result);
  request.set_level(levelNum);
  request.set_grading(stars);
  request.set_boostersused(boostersUsed);
  // The answer type must be named, since it appears only in what Any returns and cannot be
  // deduced.
  return Ask(request, Any<messages::FinishedLevelResponse>(std::move(then)));
}

bool NetworkManager::SendLeagueLevelFinishRequest(const std::string& result, Action then) {
  messages::FinishedLevelLeagueRequest request;
  request.set_finishstatename(result);
  return Ask(request, Any<messages::FinishedLevelLeagueResponse>(std::move(then)));
}

bool NetworkManager::SetPlayerMinigameProgress(int progress) {
  messages::MiniGameProgressRequest request;
  request.set_progress(progress);
  return SendRequest(request);
}

bool NetworkManager::SetPlayerMinigameResult(int length, bool result, bool add) {
  messages::LastPlayerMiniGameResultsRequest request;
  request.set_minigamesamount(length);
  request.set_lastresult(result);
  request.set_addlastresult(add);
  return SendRequest(request);
}

bool NetworkManager::SetDifficultyLevel(int delta) {
  messages::PlayerDifficultyLevelRequest request;
  // What is sent is a delta, whereas SetPlayerMinigameProgress sends the progress itself.
  request.set_delta(delta);
  return SendRequest(request);
}

bool NetworkManager::SetDifficultyEvents(const std::string& events) {
  // Sent without waiting for an answer, unlike the other messages here.
  messages::DifficultyEventsNotification notification;
  notification.set_difficultyevents(events);
  return SendNotification(notification);
}

bool NetworkManager::GetSagaRequest(Reply<messages::GetLevelsGradingResponse> then) {
  return Ask(messages::GetLevelsGradingRequest(), std::move(then));
}
