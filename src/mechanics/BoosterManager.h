#pragma once

#include <map>
#include <string>

#include "framework/Manager.h"

class BoardCard;
class BoosterItem;

// The player's boosters: how many there are, what one costs, and which one is in use.
class BoosterManager : public Manager {
  COMPONENT(BoosterManager, Manager)

 public:
  void Init() override {}
  void OnMinigameStart();
  void OnGameWon() {}

  void UseNormalBoost(BoosterItem& item);       // a click on its button
  int GetPrice(const BoosterItem& item) const;  // of the next one, in coins
  int GetBoosterCount(const std::string& id) const;
  void ResetBooster() {}  // the one in use has worked: it is paid
  void ResetWinningBooster() {}
  void SendWinningBoosterUse() {}
  void OpenShop();

  bool CheckIfBoosterIsActive() const { return false; }
  bool CheckIfIsOtherBoosterRunning() const { return false; }
  bool IsBlockingCardPicking() const { return false; }
  bool IsWildCardInUse() const { return false; }
  bool IsWindCollectingCards() const { return false; }
  void RunScissors(Vec2 screenPosition) {}
  void RunShovel(BoardCard& card) {}
  void FadeInAllCards() {}

  bool isBoosterRunning = false;
  bool isRewardCardOnPile = false;
  int boostersUsed = 0;  // in this level, without undo
  std::map<std::string, int> playerBoosters;
};
