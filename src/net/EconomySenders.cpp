/*
 * Builds the messages about currencies, boosters, watering, offers, gifts and the wheel, and
 * passes them to the common send calls of NetworkManager. SendRequest is used where an answer is
 * due but the caller does not take it, SendNotification where none is expected, and Ask where the
 * caller brings a Reply. The first two return false only when the game is neither logged in nor
 * initialised; true may still mean that the message waits for the line.
 */
#include "net/NetworkManager.h"
#include "protocol/Messages.h"

// ---- What the player owns

bool NetworkManager::SetPlayerCoins(int delta) {
  // The value travels as a delta, not as a new total, and so it does for stars and free entries.
  messages::PlayerCurrencyRequest request;
  request.set_delta(delta);
  return SendRequest(request);
}

bool NetworkManager::SetPlayerStars(int delta) {
  messages::PlayerStarsRequest request;
  request.set_delta(delta);
  return SendRequest(request);
}

bool NetworkManager::SetPlayerFreeEntries(int delta) {
  messages::FreeEntriesRequest request;
  request.set_delta(delta);
  return SendRequest(request);
}

bool NetworkManager::PurchasBooster(const std::string& id, int usages) {
  messages::PurchaseBoosterRequest request;
  // The id travels as its enum value; the cast is needed because GetBoosterFromId returns an int.
  request.set_boosterid(static_cast<messages::Booster>(GetBoosterFromId(id)));
  request.set_usagecnt(usages);
  return SendRequest(request);
}

bool NetworkManager::AddBooster(const std::string& id, int delta) {
  // Unlike PurchasBooster, this is a notification: no entry waits for an answer to it.
  messages::BoosterCountNotification notification;
  notification.set_boosterid(static_cast<messages::Booster>(GetBoosterFromId(id)));
  notification.set_delta(delta);
  return SendNotification(notification);
}

int NetworkManager::GetBoosterFromId(const std::string& id) {
  // Booster_Parse leaves the variable alone when the id is no name of the enum, so an unknown id
  // gives ADDITIONAL_CARDS.
  messages::Booster booster = messages::ADDITIONAL_CARDS;
  messages::Booster_Parse(id, &booster);
  return booster;
}

std::string NetworkManager::GetIdFromBooster(int booster) {
  // The way back from GetBoosterFromId. A number outside the enum gives an empty name.
  return messages::Booster_Name(static_cast<messages::Booster>(booster));
}

bool NetworkManager::GetWateringTime(Reply<messages::WateringWaitTimeResponse> then) {
  return Ask(messages::WateringWaitTimeRequest(), std::move(then));
}

bool NetworkManager::OnWateringActivated(Reply<messages::WateringUseResponse> then) {
  return Ask(messages::WateringUseRequest(), std::move(then));
}

// ---- Purchases and offers

bool NetworkManager::SendInitPayment(const messages::InitPaymentRequest& payment) {
  return SendNotification(payment);
}

bool NetworkManager::VerifyReceipt(const messages::VerifyReceiptRequest& receipt) {
  return SendNotification(receipt);
}

bool NetworkManager::OfferpackRequest(
    const std::vector<std::string>& ids, Reply<messages::OfferPacksResponse> then) {
  messages::OfferPacksRequest request;
  // Assign replaces what the field holds and keeps the order of ids.
  request.mutable_names()->Assign(ids.begin(), ids.end());
  return Ask(request, std::move(then));
}

bool NetworkManager::SendOnFreeOfferpackBuy(
    const std::string& offerContentName, Reply<messages::GetFreeOfferPAckResponse> then) {
  messages::GetFreeOfferPackRequest request;
  request.set_name(offerContentName);
  return Ask(request, std::move(then));
}

bool NetworkManager::GetBonusItemsRequest(Reply<messages::BonusOfferResponse> then) {
  return Ask(messages::BonusOfferRequest(), std::move(then));
}

// ---- Gifts and the wheel

bool NetworkManager::GetDailyDealRewards(Reply<messages::DailyDealNewResponse> then) {
  return Ask(messages::DailyDealNewRequest(), std::move(then));
}

bool NetworkManager::GetDailyDealRewardsAtTier(
    int progress, int index, Reply<messages::DailyDealResponse> then) {
  messages::DailyDealRequest request;
  // Mind the order: progress is the first parameter and fills lvl, index is the second and fills
  // bucket.
  request.set_bucket(index);
  request.set_lvl(progress);
  return Ask(request, std::move(then));
}

bool NetworkManager::CheckIfDailyDealIsAvaliable(
    Reply<messages::DailyDealAvailabilityResponse> then) {
  return Ask(messages::DailyDealAvailabilityRequest(), std::move(then));
}

bool NetworkManager::SendContentRequest(
    int superNum, bool isAllTimeWheel, Reply<messages::WheelModelResponse> then) {
  messages::WheelModelRequest request;
  request.set_super(superNum);
  request.set_alltime(isAllTimeWheel);
  return Ask(request, std::move(then));
}

bool NetworkManager::SendWheelRewardRequest(
    int superNum, Reply<messages::WheelRewardResponse> then) {
  messages::WheelRewardRequest request;
  request.set_super(superNum);
  return Ask(request, std::move(then));
}
