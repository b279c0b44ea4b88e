#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/Hold.h"
#include "framework/Manager.h"
#include "game/GameState.h"

class BoardCard;
class Booster;
class BoosterItem;
class PlayerBooster;
class RewardReceivedEvent;
class Template;

// The player's boosters: how many there are, what one costs, and which one is in use.
//
// Some act at once. Others are chosen first: the board grows dark but for the cards that the tool
// may be used on, a prompt says what to do, and the next tap on such a card starts it. Whoever taps
// the tool again puts it back. A booster is charged when it is used, never before.
class BoosterManager : public Manager {
  COMPONENT(BoosterManager, Manager)

 public:
  void Init() override {}
  void OnMinigameStart();  // nothing that another level has left behind counts
  void OnGameWon();
  void OnGameLost();

  // ---- What the player owns. Who has no entry for a booster owns one.
  int GetBoosterCount(const std::string& id);
  void AddBoosterAndSave(const std::string& id, int count);
  void AddBoosterLocally(const std::string& id, int count);  // the server has counted it already
  std::map<std::string, int> playerBoosters;
  void ShowCounts();  // on a level's buttons: for who has changed the map itself

  // ---- What the next one costs in coins: the price grows with the player's progress, and in each
  // level with every one that is bought.
  int GetPrice(const Booster& booster) const;
  int GetPriceToPay();  // for the one in use: nothing when the player owns it

  // ---- Boosters that act at once
  void UseNormalBoost(Booster& booster);
  void ResetBooster();                        // the one in use has worked: it is charged
  void ShowTooFewCoins(Action onClose = {});  // and the way to the shop
  void OpenShop();
  void ResetWinningBooster() { winningBoosterData.item = nullptr; }  // a talon card was needed, too
  void SendWinningBoosterUse();

  // ---- Those that are chosen first
  void UsePlayerBoost(PlayerBooster& booster);  // chooses it, or puts it back
  void RevertBooster();
  void OnCardAddedToPile();              // whoever goes on playing doesn't wait for the chosen one
  void OnCardRevealed(BoardCard& card);  // the chosen one may be used on it, too
  bool IsBlockingCardPicking() const;
  void EnableCardsForScissors();  // a tap on any open card of the board is meant for the tool
  void EnableCardsForShovel();
  void DisableCardsForBoosters();
  void RunScissors(Vec2 screenPosition);
  void RunShovel(BoardCard& card);
  void FadeOutAllCards(CardState stateToOmmit);
  void FadeInAllCards();

  // ---- While one works, cards and other boosters can't be used. It keeps the Hold.
  [[nodiscard]] Hold Run();
  bool isBoosterRunning() const { return !running.IsFree(); }
  bool CheckIfBoosterIsActive() const { return currentBooster || isBoosterRunning(); }
  bool CheckIfIsOtherBoosterRunning() const { return isBoosterRunning(); }

  // ---- What they work on
  std::vector<Ref<BoardCard>> GetCardsInScissorsWay(Vec2 point, float margin) const;
  std::vector<Ref<BoardCard>> ExcludeRopedCards(std::vector<Ref<BoardCard>> cards) const;
  Ref<BoardCard> FindNextCardForShovel(BoardCard& card) const;  // null when it ends there
  std::vector<Ref<BoardCard>> GetCardsToBlowByWind() const;
  void EnableWind(std::vector<Ref<BoardCard>> cards, const Template& wind, bool countStreak,
      bool isRevertable, Action callback);
  bool IsWindCollectingCards() const { return !collectingWinds.IsFree(); }

  void AddCutCard() { ++cutCardsCount; }

  HoldCounter collectingWinds;
  bool boosterCardClicked = false;  // the chosen one's card was tapped: it needn't wait
  bool isRewardCardOnPile = false;  // until the next card is played
  Ref<Booster> currentBooster;      // chosen, or being charged
  int nonUndoBoostersUsed = 0;      // in this level, without those that a lesson has chosen
  int cutCardsCount = 0;            // since the scissors were chosen

 private:
  void Update() override;
  bool CheckIfCanUseBooster(PlayerBooster& booster);
  bool CanPay(const Booster& booster);
  void InitBooster();
  void OnBoosterUsed();
  void LetGo();  // of the chosen one
  SceneObject& InstantiateBoosterObj(Vec3 position);

  Ref<RewardReceivedEvent> rewardReceivedEvent;
  Vec3 shovelOsffset{0};  // of the trowel from its card
  HoldCounter running;
  Ref<SceneObject> boosterObj;  // the tool at work
  bool boosterActive = false;   // the chosen one has begun
  bool isTaught = false;        // a lesson has chosen it
  float boosterCurrentWaitTime = 0;

  // The one that was used last, as long as no talon card was drawn since.
  struct WinningBoosterData {
    Ref<BoosterItem> item;
    int coins = 0, coinsDelta = 0;  // that were left, and that it took
  };
  WinningBoosterData winningBoosterData;
  bool isDark = false;
};
