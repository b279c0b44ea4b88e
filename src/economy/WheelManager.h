#pragma once

#include <string>
#include <vector>

#include "framework/Manager.h"
#include "mechanics/Reward.h"
#include "net/NetworkManager.h"

// A part of the wheel of fortune.
struct WheelContent {
  std::vector<RewardWrapper> rewardWrappers;
  std::string Color;  // "YELLOW"; which petal it has
};

// What lies on the wheel of fortune. The server draws and books each spin. A free one comes every
// few levels; then the golden wheel follows, whose spins are bought, with a jackpot that grows.
class WheelManager : public Manager {
  COMPONENT(WheelManager, Manager)

 public:
  static constexpr int numberOfWheelParts = 8;

  void Init() override;

  // The wheel opens over the garden as soon as its contents are here.
  void StartWheelFree();
  void StartWheelPremium(bool allTime);  // for who is far enough, one that is always there

  void GetWheelContent(Reply<messages::WheelModelResponse> then);
  bool GenerateWheelContent(const std::string& model);  // false, and logged, for an unfit one

  void ChangeJackpot();  // it has been shown once more
  int GetCurrentJackpot() const { return wheelContents.at(0).rewardWrappers.at(0).amount; }

  int GetCoins(int part) const;               // that this part brings
  std::string GetRewardText(int part) const;  // for the server's statistics

  std::vector<WheelContent> wheelContents;
  int wheelNumber = 0;  // of the next spin since it was opened; 0: the free one
  bool isAllTimeWheel = false;
  int lvlToNextWheel = -1;  // won levels until the free wheel; -1: nobody knows yet
  bool hasOpened = false;   // since the garden has: from then on none opens by itself

 private:
  void StartWheel(int number, bool allTime);
  void OnWheelStarted(const messages::WheelModelResponse& answer);

  bool isStarting = false;  // its contents are on their way
};

inline WheelManager& TheWheel() { return *Manager::Get<WheelManager>(); }
