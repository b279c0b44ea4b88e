/*
 * Keeps the player's coins and stars in step with the server, whose totals already include
 * presents that he hasn't collected. KeepBack remembers such presents by weak pointers,
 * SetCurrency and SetStars subtract them, and HandOver adds them when he collects. Changing a
 * balance and moving the counters on screen are separate steps, except where the server sets the
 * total. The rewards that can be given are looked up in two lists, built once from the model's
 * wind setting.
 */
#include "player/CurrencyManager.h"

#include <algorithm>
#include <stdexcept>

#include "engine/Distinct.h"
#include "engine/Log.h"
#include "framework/PositionVariables.h"
#include "mechanics/CurrencyReward.h"
#include "mechanics/PlayerRewards.h"
#include "model/BoosterModule.h"
#include "model/ModelManager.h"
#include "model/SettingModule.h"
#include "net/NetworkManager.h"
#include "player/CompensationStateParam.h"
#include "player/InviteFacebookFriendsStateParameter.h"
#include "player/ModelToRewardsConverter.h"
#include "player/PlayerDataManager.h"
#include "player/StarsPanel.h"
#include "protocol/Messages.h"
#include "screens/StateMachineManager.h"

DESCRIBE(CurrencyManager, dailyDealRewards, windReward)

void CurrencyManager::Init() {
  starsAdded = 0;
  NetworkManager::Hear<messages::CompensationNotification>(Do(&CurrencyManager::ShowCompensation));
}

static std::vector<Ref<ICurrencyDisplayer>> OpenDisplayers() {
  return TheScreens().GetStateInstances<ICurrencyDisplayer>(true);
}

void CurrencyManager::ChangeBalance(int coins) {
  Log("[CURRENCY] Previous value was:" + std::to_string(coinsAmount) + ". Now is " +
      std::to_string(coins));
  coinsAmount = coins;
}

void CurrencyManager::SetCurrency(int coins) {
  // If the server says 500 and a present of 100 coins is waiting, the balance becomes 400;
  // HandOver later brings it to 500.
  ChangeBalance(coins - KeptBack("CURRENCY"));
  for (const auto& displayer : OpenDisplayers()) displayer->SetDisplayer(coinsAmount);
}

void CurrencyManager::AddCurrency(int change) {
  ChangeBalance(std::max(0, coinsAmount + change));
  Manager::Get<PlayerDataManager>()->SaveCurrency(change);
}

void CurrencyManager::AnimateCounter(int change, bool showValue) {
  for (const auto& displayer : OpenDisplayers()) {
    // The exchange yields the caller's value for the first screen and false for the others, so the
    // change rises and sounds once, however many are open.
    displayer->AnimateDisplayer(change, std::exchange(showValue, false));
  }
}

// Needs a reward with the id CURRENCY that is a CurrencyReward. Its start position is set before
// HandOver, so that it is in place when the reward is claimed.
void CurrencyManager::ReceiveCoins(int coins, Ref<SceneObject> from) {
  const Ref<Reward> reward = GetDailyDealReward("CURRENCY");
  dynamic_cast<CurrencyReward&>(*reward).startposition->value = from->WorldPosition();
  HandOver({coins, reward});
}

void CurrencyManager::OfferFriends(Action then) {
  if (!ModelManager::GetModule<SettingModule>()->IsViralFeatureButtonEnabled()) return then();
  auto invitation =
      std::make_shared<InviteFacebookFriendsStateParameter>(UIStateCanvas::OverlayCanvas, true);
  invitation->onCloseAction = std::move(then);
  TheScreens().PushState("InviteFacebookFriendsState", invitation);
}

// ---- Stars

bool CurrencyManager::TryToBuyStars(int price) {
  if (!GaveEnoughStars(price)) return false;
  starsAmount -= price;
  ShowStars();
  return true;
}

void CurrencyManager::SetStars(int stars) {
  starsAmount = stars - KeptBack("STARS");
  if (starsAdded == 0) ShowStars();  // those in the air show themselves when they arrive
}

void CurrencyManager::ShowStars() {
  if (starsPanel) starsPanel->UpdatePanel(starsAmount);
}

// ---- What the player can be given

static bool IsWindAPowerUp() { return ModelManager::GetModule<BoosterModule>()->IsWindAPowerUp(); }

const std::map<std::string, Ref<Reward>>& CurrencyManager::rewardtoId() {
  if (!_rewardtoId.empty()) return _rewardtoId;
  const bool hasWind = IsWindAPowerUp();
  for (const Ref<Reward>& reward : dailyDealRewards) {
    // The wind joins the scissors here instead of replacing them, so the server can still name
    // either. From scissors and shovel, this map gets wind and scissors, while availableRewards
    // gets the wind alone.
    if (hasWind && reward->id == "SCISSORS") _rewardtoId.try_emplace(windReward->id, windReward);
    if (!hasWind || reward->id != "SHOVEL") _rewardtoId.try_emplace(reward->id, reward);
  }
  return _rewardtoId;
}

Ref<Reward> CurrencyManager::GetDailyDealReward(const std::string& id) {
  // An empty id means no reward and isn't logged as an error.
  if (id.empty()) return nullptr;
  const auto found = rewardtoId().find(id);
  if (found != rewardtoId().end()) return found->second;
  LogError("[CURRENCY] There is no reward with ID : " + id);
  return nullptr;
}

// Kept after the first call, so a wind setting that changes later has no effect on it. The same
// goes for rewardtoId.
const std::vector<Ref<Reward>>& CurrencyManager::availableRewards() {
  if (!_availableRewards.empty()) return _availableRewards;
  const bool hasWind = IsWindAPowerUp();
  for (const Ref<Reward>& reward : dailyDealRewards) {
    if (hasWind && reward->id == "SHOVEL") continue;
    _availableRewards.push_back(hasWind && reward->id == "SCISSORS" ? windReward : reward);
  }
  return _availableRewards;
}

// ---- Presents

Present CurrencyManager::KeepBack(std::vector<RewardWrapper> rewards) {
  // The list holds no present alive. If its last owner lets go of one without handing it over, it
  // no longer counts as kept back, and the server's next total includes it.
  std::erase_if(presents, [](const auto& former) { return former.expired(); });
  auto present = std::make_shared<const std::vector<RewardWrapper>>(std::move(rewards));
  presents.push_back(present);
  return present;
}

void CurrencyManager::HandOver(Present& present) {
  // The caller's pointer is emptied first, so handing over the same one again does nothing. The
  // local copy keeps the rewards alive during the loop.
  const Present given = std::exchange(present, nullptr);
  if (!given) return;
  for (const RewardWrapper& reward : *given) HandOver(reward);
}

// Raises the local numbers without SaveCurrency, since the server has booked the reward already.
// The checks don't exclude each other: a reward that is also an InventoryReward is claimed as
// well.
void CurrencyManager::HandOver(const RewardWrapper& given) {
  if (!given.reward) return;  // the server knows it, this game doesn't
  const Type& kind = given.reward->GetType();
  if (kind.Is(StarsReward::type)) starsAmount += given.amount;
  if (kind.Is(CurrencyReward::type)) ChangeBalance(coinsAmount + given.amount);
  auto* kept = dynamic_cast<InventoryReward*>(given.reward.Get());
  if (kept) kept->ClaimRewardLocaly(given.amount, false);
}

int CurrencyManager::KeptBack(const std::string& id) const {
  int amount = 0;
  for (const auto& present : presents) {
    const Present kept = present.lock();
    if (!kept) continue;
    for (const RewardWrapper& given : *kept) {
      if (given.reward && given.reward->id == id) amount += given.amount;
    }
  }
  return amount;
}

// Its coins and stars have been told already.
void CurrencyManager::ShowCompensation(const messages::CompensationNotification& compensation) {
  // Gets back the server's totals, and must do so before KeepBack adds the new present. With 600
  // coins told and 100 of them in this compensation, 600 is read here and SetCurrency then shows
  // 500. Read after KeepBack, it would be 700, and the 100 would show before he collects them.
  const int coins = coinsAmount + KeptBack("CURRENCY");
  const int stars = starsAmount + KeptBack("STARS");
  auto popup = std::make_shared<CompensationStateParam>();
  popup->message = compensation.msg();
  popup->rewards = ModelToRewardsConverter::ConvertCompensationRewards(compensation);
  popup->present = KeepBack(popup->rewards);
  SetCurrency(coins);
  SetStars(stars);
  // The queued action holds the popup, and with it the present, so the coins stay kept back while
  // it waits for the hub.
  TheScreens().EnqueueState(
      "MainHubState", Do([popup] { TheScreens().PushState("CompensationState", popup); }));
}

// Takes the first coin reward and doesn't add up several; 0 if there is none.
int CompensationStateParam::coins() const {
  for (const auto& [amount, reward] : rewards) {
    if (reward && reward->id == "CURRENCY") return amount;
  }
  return 0;
}

void CurrencyManager::Validate() const {
  if (!windReward) throw std::runtime_error("Wind reward is not assigned");
  // Has to come before NeedDistinct, which reads the id of the rewards.
  if (std::ranges::any_of(dailyDealRewards, [](const auto& reward) { return !reward; })) {
    throw std::runtime_error("There is a reward missing in daily rewards list");
  }
  NeedDistinct(dailyDealRewards, &Reward::id);
}
