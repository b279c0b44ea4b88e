#pragma once

#include <map>
#include <string>
#include <vector>

#include "framework/Manager.h"
#include "mechanics/Reward.h"
#include "protocol/MessageTypes.h"

class StarsPanel;

// Screens that show the player's coins.
class ICurrencyDisplayer {
 public:
  virtual ~ICurrencyDisplayer() = default;
  virtual void AnimateDisplayer(int coins, bool showValue) = 0;  // that many come or go
  virtual void SetDisplayer(int coins) = 0;                      // that many there are
};

// The player's coins and stars, and all that he can be given. A balance changes at once; the open
// screens count up or down to it when they are told to.
class CurrencyManager : public Manager {
  COMPONENT(CurrencyManager, Manager)

 public:
  void Init() override;

  // ---- Coins
  bool HaveEnoughCurrency(int price) const { return coinsAmount >= price; }
  void SetCurrency(int coins);   // the server's word, shown at once
  void AddCurrency(int change);  // and saves it; never below 0

  // On every open screen that shows coins. The first one may also show the change itself.
  void AnimateCounter(int change, bool showValue = true);

  // For who needs coins and doesn't go to the shop: friends who are invited bring some, too.
  // Calls back when they have been asked, or when the server has switched that off.
  static void OfferFriends(Action then);

  // The server has booked them. They burst out of that widget and fly to their counter.
  void ReceiveCoins(int coins, Ref<SceneObject> from);

  // ---- Stars
  bool GaveEnoughStars(int price) const { return starsAmount >= price; }
  bool TryToBuyStars(int price);  // takes them, if there are enough
  void SetStars(int stars);       // the server's word, shown at once
  void ShowStars();               // in the garden: those that flew there have arrived

  // ---- What the player can be given, by the ids that server and model use. With the wind as a
  // power-up there is no shovel, and shops sell the wind in place of the scissors.
  Ref<Reward> GetDailyDealReward(const std::string& id);  // null, and logged, for an unknown one
  const std::vector<Ref<Reward>>& availableRewards();     // that shops and offers may sell

  // ---- What the server has booked already
  [[nodiscard]] Present KeepBack(std::vector<RewardWrapper> rewards);  // until he collects it
  void HandOver(Present& present);            // now he has it: nothing happens a second time
  void HandOver(const RewardWrapper& given);  // the same with one that isn't kept back
  int KeptBack(const std::string& id) const;  // coins, boosters and so on, by their reward

  void ShowCompensation(const messages::CompensationNotification& compensation);

  int coinsAmount = 0;
  int starsAmount = 0;
  int starsAdded = 0;          // since they were shown last
  Ref<StarsPanel> starsPanel;  // the garden's, while there is one

 private:
  void Validate() const override;
  void ChangeBalance(int coins);  // and logs it
  const std::map<std::string, Ref<Reward>>& rewardtoId();

  std::vector<Present::weak_type> presents;   // and some collected ones
  std::vector<Ref<Reward>> dailyDealRewards;  // all; of two with one id, the first counts
  Ref<Reward> windReward;

  // Made when first asked for: the model is known by then.
  std::map<std::string, Ref<Reward>> _rewardtoId;
  std::vector<Ref<Reward>> _availableRewards;
};
