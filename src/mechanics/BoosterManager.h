#pragma once

#include <map>
#include <string>

#include "framework/Manager.h"

class BoardCard;
class Booster;

// The player's boosters: how many there are, what one costs, and which one is in use.
class BoosterManager : public Manager {
  COMPONENT(BoosterManager, Manager)

 public:
  void Init() override {}
  void OnMinigameStart();
  void OnGameWon() {}

  // ---- What the player owns. Who has no entry for a booster owns one.
  int GetBoosterCount(const std::string& id);
  void AddBoosterAndSave(const std::string& id, int count);
  void AddBoosterLocally(const std::string& id, int count);  // the server has counted it already
  std::map<std::string, int> playerBoosters;

  // ---- What the next one costs in coins: the price grows with the player's progress, and in each
  // level with every one that is bought.
  int GetPrice(const Booster& booster) const;

  // ---- Use
  void UseNormalBoost(Booster& booster);  // one that acts at once
  void ResetBooster();                    // the one in use has worked: it is charged
  void ShowTooFewCoins();                 // and the way to the shop
  void OpenShop();
  void ResetWinningBooster() {}
  void SendWinningBoosterUse() {}

  bool CheckIfBoosterIsActive() const { return currentBooster || isBoosterRunning; }
  bool CheckIfIsOtherBoosterRunning() const { return isBoosterRunning; }

  // ---- Boosters that aim at a card of the board. So far no button selects them: cards can be
  // marked for the tools, but nothing happens to them.
  void EnableCardsForScissors();  // a tap on any open card of the board is meant for the tool
  void EnableCardsForShovel();
  void RunScissors(Vec2 screenPosition) {}
  void RunShovel(BoardCard& card) {}
  void AddCutCard() { ++cutCardsCount; }
  void FadeInAllCards() {}
  bool IsBlockingCardPicking() const { return false; }
  bool IsWildCardInUse() const { return false; }
  bool IsWindCollectingCards() const { return false; }

  bool isBoosterRunning = false;
  bool isRewardCardOnPile = false;  // until the next card is played
  Ref<Booster> currentBooster;      // selected, or being charged
  int nonUndoBoostersUsed = 0;      // in this level
  int cutCardsCount = 0;            // by the scissors, in this level
};
