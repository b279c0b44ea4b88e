/*
 * Sends the messages of leagues, missions, items and the survey through NetworkManager. Where no
 * Reply is taken, the caller learns only whether the message was accepted.
 */
#include "net/NetworkManager.h"
#include "protocol/Messages.h"

bool NetworkManager::GetMastersLeague() {
  // What the server answers reaches those who listen for its type, not the caller.
  return SendRequest(messages::GiveMeMasterLeagueRequest());
}

bool NetworkManager::GetLeagueResults(int range, Reply<messages::GetRankResponse> then) {
  messages::GetRankRequest request;
  request.set_around(range);
  return Ask(request, std::move(then));
}

bool NetworkManager::SendTournamentAddPointsRequest(int points) {
  messages::LeagueAddPointsRequest request;
  request.set_delta(points);
  return SendRequest(request);
}

// Goes out as a notification, though its type is called a request, so no entry waits for an
// answer.
bool NetworkManager::FinishLeague() { return SendNotification(messages::LeagueFinishedRequest()); }

bool NetworkManager::SendMissionProgress(int delta) {
  messages::MissionStep request;
  request.set_delta(delta);
  return SendRequest(request);
}

bool NetworkManager::SendNextBatchRequest() { return SendRequest(messages::NextBatchRequest()); }

bool NetworkManager::AddSpecialItem(int delta, const std::string& itemName) {
  messages::AddItem notification;
  notification.set_delta(delta);
  notification.set_itemname(itemName);
  return SendNotification(notification);
}

bool NetworkManager::Send12TraitsSurveyDone(Reply<messages::Traits12Done> then) {
  // The same type serves as question and answer.
  return Ask(messages::Traits12Done(), std::move(then));
}
