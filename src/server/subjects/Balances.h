#pragma once

#include <google/protobuf/repeated_field.h>

#include "server/Turn.h"

// What players own, for all subjects that give or take some of it.

// A balance stays a balance: never below 0, never beyond what a message can say.
int32_t AddTo(int32_t balance, int32_t delta);

void AddCoins(records::Account& player, int32_t delta);
void AddStars(records::Account& player, int32_t delta);
void AddFreeEntries(records::Account& player, int32_t delta);
void AddBoosters(records::Account& player, messages::Booster id, int32_t delta);
bool Pay(records::Account& player, int price);  // false, and nothing happens, when it is too dear

// Others see it in their tables, so one that is longer than any that can be typed changes nothing.
void Rename(records::Account& player, const std::string& name);

using Rewards = google::protobuf::RepeatedPtrField<records::Reward>;

std::vector<std::string> RewardIds();  // all that there are
bool IsReward(const std::string& id);
void Book(Turn& turn, const Rewards& rewards);

// As rewards travel: "CURRENCY@SCISSORS" and "500@2".
std::string RewardTypes(const Rewards& rewards);
std::string RewardAmounts(const Rewards& rewards);

// What the game takes over at each login and push. All five boosters are in it: the game takes a
// missing one for one owned.
messages::PlayerMessage PlayerRecord(const records::Account& player);
