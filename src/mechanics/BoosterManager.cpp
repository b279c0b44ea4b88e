/*
 * Keeps the stock of boosters, works out prices and charges for each use. UseNormalBoost checks,
 * charges and then claims the reward. currentBooster links the steps: GetPriceToPay and
 * ResetBooster act on whichever booster it names, so it must be set before they are called.
 * ResetBooster takes one from the stock or, if there is none, coins, and then clears it.
 */
#include "mechanics/BoosterManager.h"

#include <algorithm>
#include <stdexcept>

#include "game/BoardCard.h"
#include "game/LevelEvents.h"
#include "game/MinigameManager.h"
#include "levels/DifficultyManager.h"
#include "mechanics/Booster.h"
#include "mechanics/BoosterItem.h"
#include "mechanics/Reward.h"
#include "model/BoosterModule.h"
#include "model/ModelManager.h"
#include "net/NetworkManager.h"
#include "player/CurrencyManager.h"
#include "player/PlayerDataManager.h"
#include "player/ShopStartParam.h"
#include "player/SolitaireEventsSender.h"
#include "screens/GenericPopupState.h"
#include "screens/StateMachineManager.h"

DESCRIBE(BoosterItem, id, boosterAmount, restricedAvaliability, countToChangeDifficulty, reward,
    title, promptText, waitTime, waitForInput, blockPickingCards, disableCardChecking,
    boosterTemplate, windInstead, isHiddenByWind)
OPTIONAL(BoosterItem, windInstead, boosterTemplate)
DESCRIBE(
    BoosterManager, rewardReceivedEvent, shovelOsffset, OnGameWon, OnGameLost, OnCardAddedToPile)

void BoosterItem::Validate() const {
  if (id.empty()) throw std::runtime_error("Id is not provided");
  if (!reward) throw std::runtime_error("Reward is not assigned");
  // The id is turned into a number and back. One that the messages don't know fails to come back
  // the same, so a misspelt id is caught when content is validated.
  const int known = NetworkManager::GetBoosterFromId(id);
  if (NetworkManager::GetIdFromBooster(known) != id) {
    throw std::runtime_error("Messages.proto has no Booster called " + id);
  }
}

// The current booster is dropped without being charged, and tools and counters left from the
// previous level are cleared before the board is brightened.
void BoosterManager::OnMinigameStart() {
  if (boosterObj) boosterObj->Destroy();
  currentBooster = nullptr;
  isRewardCardOnPile = boosterActive = false;
  TheLevel().DisableAutoCollect(false);
  nonUndoBoostersUsed = cutCardsCount = 0;
  FadeInAllCards();
}

void BoosterManager::OnGameWon() {
  if (boosterObj) boosterObj->Destroy();
}

void BoosterManager::OnGameLost() {
  RevertBooster();
  if (boosterObj) boosterObj->Destroy();
}

Hold BoosterManager::Run() {
  // The hold is taken first, so isBoosterRunning is already true when the undo button is updated.
  // Others count as blocked for as long as the caller keeps the returned hold.
  const Hold hold = running.Take();
  TheLevel().HandleUndoButtonHiding();
  return hold;
}

// ---- What the player owns

int BoosterManager::GetBoosterCount(const std::string& id) {
  // Inserts 1 only if the id has no entry. An existing count, even 0, is returned unchanged.
  return playerBoosters.try_emplace(id, 1).first->second;
}

void BoosterManager::AddBoosterAndSave(const std::string& id, int count) {
  AddBoosterLocally(id, count);
  Manager::Get<PlayerDataManager>()->AddBooster(id, count);
}

void BoosterManager::AddBoosterLocally(const std::string& id, int count) {
  playerBoosters[id] += count;
  ShowCounts();
}

void BoosterManager::ShowCounts() {
  // Buttons hidden by their lesson are updated as well, so their count is right when they appear.
  constexpr bool inactiveToo = true;
  for (const Ref<Booster>& button : FindAllInWorld<Booster>(inactiveToo)) button->SetCharge();
}

int BoosterManager::GetPrice(const Booster& booster) const {
  return ModelManager::GetModule<BoosterModule>()->GetPrice(
      booster.boosterItem->id, TheLevel().GetLevelProgress(), booster.boosterUsages);
}

int BoosterManager::GetPriceToPay() {
  // Coins are due only when none is owned, so this must be asked before the stock or the usages
  // change.
  const bool isBought = currentBooster && GetBoosterCount(currentBooster->boosterItem->id) <= 0;
  return isBought ? GetPrice(*currentBooster) : 0;
}

// ---- Use

void BoosterManager::UseNormalBoost(Booster& booster) {
  MinigameManager& game = TheLevel();
  const BoosterItem& item = *booster.boosterItem;
  if (isBoosterRunning() || game.state() != GameState::Playing || game.gameFinished()) return;
  if (game.CheckIfInputIsBlocked(BlockInputType::Booster)) return;
  // A booster with restricted availability skips this check and the charging below, because its
  // reward does both.
  if (!item.restricedAvaliability && !CanPay(booster)) return ShowTooFewCoins();

  // ResetBooster needs this to know what to charge. For a restricted booster it stays set during
  // the claim, so that its reward can charge it the same way.
  currentBooster = booster;
  if (!item.restricedAvaliability) {
    ResetBooster();
    ++nonUndoBoostersUsed;
    Manager::Get<DifficultyManager>()->AddBoosterCount(item.countToChangeDifficulty);
  }
  item.reward->ClaimReward(item.boosterAmount, false);
  currentBooster = nullptr;  // also when its reward has found nothing to do, and so charged nothing
  game.GoOn();               // who has got more cards needn't wait for them
}

bool BoosterManager::CanPay(const Booster& booster) {
  return GetBoosterCount(booster.boosterItem->id) > 0 ||
         Manager::Get<CurrencyManager>()->HaveEnoughCurrency(GetPrice(booster));
}

void BoosterManager::ResetBooster() {
  // The price is read while currentBooster is still set. With none owned, 1000 coins and a price
  // of 300, 700 are left. With two owned the price is 0, the coins stay at 1000 and one remains in
  // stock.
  const int price = GetPriceToPay();
  const Ref<Booster> used = std::exchange(currentBooster, nullptr);
  // Since the first call clears currentBooster, a second one ends here and charges nothing.
  if (!used) return;
  const std::string& id = used->boosterItem->id;
  const int coinsLeft = Manager::Get<CurrencyManager>()->coinsAmount - price;
  if (GetBoosterCount(id) > 0) {
    AddBoosterAndSave(id, -1);
  } else {
    CurrencyManager& currency = *Manager::Get<CurrencyManager>();
    currency.coinsAmount = coinsLeft;  // at once, so that nobody spends them twice
    currency.AnimateCounter(-price);
    // The usages are sent before they grow, so they are the number that the price was based on.
    Manager::Get<PlayerDataManager>()->PurchasBooster(id, used->boosterUsages);
    // The number stops at the cap. With a cap of 3 it runs 0, 1, 2, 3, 3, and the price has no
    // further usages to grow with.
    used->boosterUsages = std::min(
        used->boosterUsages + 1, ModelManager::GetModule<BoosterModule>()->GetBoosterAddonCap());
  }
  Manager::Get<SolitaireEventsSender>()->SendBoosterUsedStat(id, coinsLeft, -price);
  // Each charge overwrites the one before, so just the last booster is remembered. The price is
  // kept positive here, while the event above gets it negative.
  winningBoosterData = {used->boosterItem, coinsLeft, price};
  used->SetCharge();
}

void BoosterManager::SendWinningBoosterUse() {
  const auto& [item, coins, coinsDelta] = winningBoosterData;
  // There is nothing to send if no booster was charged or ResetWinningBooster has cleared the
  // item.
  if (!item) return;
  Manager::Get<SolitaireEventsSender>()->SendWinningBoosterUsedStat(item->id, coins, coinsDelta);
}

// This neither chooses nor charges the booster, so it has to be tapped again once there are enough
// coins. The given action belongs to the exit button alone; accepting opens the shop instead.
void BoosterManager::ShowTooFewCoins(Action onClose) {
  GenericPopupStateParameter::Builder(
      "low.credits.title", "no.coins.booster.info", UIStateCanvas::OverlayCanvas)
      .SetAcceptButton("no.coins.booster.button", Do(&BoosterManager::OpenShop))
      .SetExitButton(std::move(onClose))
      .SetCharacter(CharacterPosition::Left, 1)
      .SetBlockInputType(BlockInputType::All)
      .Push();
}

void BoosterManager::OpenShop() {
  auto shop = std::make_shared<ShopStartParam>(UIStateCanvas::OverlayCanvas);
  shop->closeAfterBuy = shop->offersFriends = true;
  TheScreens().SetState("ShopState", shop);
}
