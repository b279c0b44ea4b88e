#pragma once

#include <array>
#include <optional>
#include <vector>

#include "framework/Manager.h"
#include "mechanics/Reward.h"
#include "protocol/MessageTypes.h"

// A wrapped card of the daily present.
struct DailyDealContent {
  std::vector<RewardWrapper> rewards;
  bool isRare = false;
};

// Once a day the player may turn one of three cards. What he wins is drawn and booked by the server
// before he does.
class DailyDealManager : public Manager {
  COMPONENT(DailyDealManager, Manager)

 public:
  void Init() override {}
  void GetDailyDealData();  // asks whether today's is still waiting; if so, its window opens

  std::array<DailyDealContent, 3> cards;  // the first one is won
  Present present;                        // until the player has it

 private:
  void HandleDailyDealContent(const messages::DailyDealNewResponse& answer);
};
