#include "economy/BonusOfferManager.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "economy/BonusOfferState.h"
#include "engine/App.h"
#include "engine/Log.h"
#include "library/StringExtensions.h"
#include "model/IAPModel.h"
#include "model/ModelManager.h"
#include "net/NetworkManager.h"
#include "player/ModelToRewardsConverter.h"
#include "protocol/Messages.h"
#include "screens/StateMachineManager.h"

DESCRIBE(BonusOfferManager)

// ---- It is announced: "Bonus_spring_1"

void BonusOfferManager::OpenBonusOfferUI(const messages::Offer& offer) {
  const auto parts = StringExtensions::SplitToList(offer.name(), '_');
  if (parts.size() != 3) return LogError(offer.name() + " name is not formated");

  Content& content = App::State<Content>();
  const std::string layout = "screens/BonusOffer_" + offer.prefab();
  const std::string background = "shop/bonus_" + parts[1] + "_shop";
  if (!content.Has<Template>(layout) || !content.Has<Picture>(background)) {
    isBonusAvaliable = false;
    return LogWarning("The bonus offer " + offer.name() + " has no " + layout + " or " + background);
  }
  offerpack = std::make_shared<const messages::Offer>(offer);
  endsAt = App::Current().realNow + offer.duration();
  version = parts[2];
  window = &content.Get<Template>(layout);
  shopBackgroundSprite = &content.Get<Picture>(background);
  Get<NetworkManager>()->GetBonusItemsRequest(Do(&BonusOfferManager::OnBonusDefinitionsRecieved));
}

void BonusOfferManager::OnBonusDefinitionsRecieved(const messages::BonusOfferResponse& answer) {
  FillDefinitionsMap(answer.bonusoffers());
  if (shopItemIdToBonus.empty()) return;
  isBonusAvaliable = true;
  TheScreens().EnqueueState("MainHubState", Do(&BonusOfferManager::OpenState), 5);
}

void BonusOfferManager::FillDefinitionsMap(const std::string& text) {
  std::map<std::string, BonusOfferItemData> read;
  try {
    const auto bonuses = nlohmann::json::parse(text);
    for (const auto& [id, bonus] : bonuses.items()) {
      const auto rewards = ModelToRewardsConverter::GetWrappersFromData(
          bonus.at("rewardAmounts"), bonus.at("rewardTypes"));
      if (!rewards || rewards->empty()) continue;
      BonusOfferItemData& data = read[id];
      data.rewards = *rewards;
      std::ranges::stable_partition(data.rewards,
          [](const RewardWrapper& given) { return given.reward->id == "CURRENCY"; });
      data.iconType = bonus.at("iconType");
      data.translationKey1 = bonus.at("translationKey1");
      data.translationKey2 = bonus.at("translationKey2");
      data.showCoinsPrc = bonus.at("showCoinsPrc");
    }
  } catch (const std::exception& error) {
    return LogError(std::string("Could not deserialize model to map: ") + error.what());
  }
  shopItemIdToBonus = std::move(read);
}

// ---- While it lasts

void BonusOfferManager::OpenState() {
  auto shown = std::make_shared<BonusOfferStateParam>();
  shown->layout = window;
  TheScreens().PushState<BonusOfferState>(shown);
}

const BonusOfferItemData* BonusOfferManager::GetBonusData(int slot) const {
  if (!isBonusAvaliable) return nullptr;
  const auto found =
      shopItemIdToBonus.find(ModelManager::GetModule<IAPModel>()->GetBonusOfferId(slot));
  return found == shopItemIdToBonus.end() ? nullptr : &found->second;
}

std::string BonusOfferManager::GetShopTitleKey() const {
  return offerpack->text() + version + ".shop.title";
}
