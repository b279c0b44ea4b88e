/*
 * Takes an announced bonus offer through three steps, each started by the answer to the one
 * before: the name is split and the definitions are requested, the definitions fill
 * shopItemIdToBonus, and the bundle's arrival gives the window and pictures. Only then is
 * isBonusAvaliable decided and the window queued for the garden. The offer, its pictures and that
 * flag are shared with BonusOfferButton, which reads them directly. GetBonusData answers for
 * single packs and gives null while the flag is unset.
 */
#include "economy/BonusOfferManager.h"

#include <fmt/format.h>

#include <algorithm>
#include <nlohmann/json.hpp>

#include "economy/BonusOfferState.h"
#include "engine/App.h"
#include "engine/Log.h"
#include "library/StringExtensions.h"
#include "model/IAPModel.h"
#include "model/ModelManager.h"
#include "model/TranslationsManager.h"
#include "net/NetworkManager.h"
#include "net/ResourcesManager.h"
#include "net/downloads/AssetBundleManager.h"
#include "player/ModelToRewardsConverter.h"
#include "protocol/Messages.h"
#include "screens/StateMachineManager.h"

DESCRIBE(BonusOfferManager)

static constexpr const char* bundle = "bonusoffers";

// ---- It is announced: "Bonus_spring_1"

void BonusOfferManager::OpenBonusOfferUI(const messages::Offer& offer) {
  // "Bonus_spring_1" gives the type "spring" and the version "1", which become parts of the
  // picture names below. A type with an underscore of its own would make four parts and is refused
  // before anything is stored.
  const auto parts = StringExtensions::SplitToList(offer.name(), '_');
  if (parts.size() != 3) return LogError(offer.name() + " name is not formated");
  offerpack = std::make_shared<const messages::Offer>(offer);
  CountDownAnew();
  offerType = parts[1];
  version = parts[2];
  Get<NetworkManager>()->GetBonusItemsRequest(Do(&BonusOfferManager::OnBonusDefinitionsRecieved));
}

void BonusOfferManager::OnBonusDefinitionsRecieved(const messages::BonusOfferResponse& answer) {
  FillDefinitionsMap(answer.bonusoffers());
  // Without a single usable bonus nothing is downloaded, and no window is queued.
  if (shopItemIdToBonus.empty()) return;
  Get<ResourcesManager>()->DownloadBonusOfferAssetBundle(
      bundle, Do([this](std::shared_ptr<const Bundle>) { OpenBonusOferState(); }));
}

void BonusOfferManager::OpenBonusOferState() {
  const AssetBundleManager& bundles = AssetBundleManager::instance();
  const std::string layout = "BonusOffer_" + offerpack->prefab();
  const auto picture = [&](const std::string& name) {
    // With the prefab "Garden", the type "spring" and the name "Icon" this asks for
    // "BonusOffer_Garden_spring_Icon". Only the window's background also carries version and
    // language, put into the name by inLanguage.
    return bundles.GetFileFromBundle<Picture>(
        bundle, fmt::format("{}_{}_{}", layout, offerType, name));
  };
  const auto inLanguage = [&](rules::LanguageId language) {
    return picture(fmt::format("{}_{}", version, rules::NameOf(language)));
  };
  window = bundles.GetFileFromBundle<Template>(bundle, layout);
  backgroundSprite = inLanguage(Get<TranslationsManager>()->currentLanguage);
  // A background that is not drawn for the player's language is replaced by the English one before
  // the check below.
  if (!backgroundSprite) backgroundSprite = inLanguage(rules::LanguageId::English);
  shopBackgroundSprite = picture("ShopBG");
  iconSprite = picture("Icon");

  // The icon is not required here: BonusOfferButton checks for it and stays hidden without one,
  // while the window and the shop still work.
  isBonusAvaliable = window && backgroundSprite && shopBackgroundSprite;
  if (!isBonusAvaliable) {
    return LogWarning(
        "The bonus offer " + offerpack->name() + " has no window, or lacks a picture");
  }
  TheScreens().EnqueueState("MainHubState", Do(&BonusOfferManager::OpenState), 5);
}

// Whatever is told as a number or as true counts like its text.
static BonusOfferItemData ReadBonus(const nlohmann::json& bonus) {
  const auto text = [&bonus](const char* key) {
    const auto& value = bonus.at(key);
    // dump() turns 5 into "5" and true into "true", but would put quotes around a string, so
    // strings are taken as they are. A missing key makes at() throw, which FillDefinitionsMap
    // catches.
    return value.is_string() ? value.get<std::string>() : value.dump();
  };
  BonusOfferItemData data;
  // Rewards that can't be converted become an empty list, and FillDefinitionsMap then drops the
  // bonus.
  data.rewards =
      ModelToRewardsConverter::GetWrappersFromData(text("rewardAmounts"), text("rewardTypes"))
          .value_or(std::vector<RewardWrapper>());
  // BonusOfferBadge::Init reads only the first reward and takes its percentage from it, so coins
  // must lead. The others keep their order.
  std::ranges::stable_partition(
      data.rewards, [](const RewardWrapper& given) { return given.reward->id == "CURRENCY"; });
  data.iconType = text("iconType");
  data.translationKey1 = text("translationKey1");
  data.translationKey2 = text("translationKey2");
  data.showCoinsPrc = StringExtensions::ToLower(text("showCoinsPrc")) == "true";
  return data;
}

void BonusOfferManager::FillDefinitionsMap(const std::string& text) {
  // With exceptions switched off, broken text yields a discarded value. That is no object either,
  // so the one check below covers it as well as a list or a bare number.
  const auto bonuses = nlohmann::json::parse(text, nullptr, false);
  if (!bonuses.is_object()) return LogError("Could not deserialize model to map");

  shopItemIdToBonus.clear();
  for (const auto& [id, bonus] : bonuses.items()) {
    // The try stands inside the loop so that one unreadable bonus costs only itself and the rest
    // are still stored.
    try {
      const BonusOfferItemData data = ReadBonus(bonus);
      // BonusOfferBadge::Init takes rewards.at(0), which throws on an empty list, so such a bonus
      // must not get into the map.
      if (!data.rewards.empty()) shopItemIdToBonus[id] = data;
    } catch (const std::exception& error) {
      LogWarning("The bonus " + id + " can't be read: " + error.what());
    }
  }
}

// ---- While it lasts

void BonusOfferManager::OpenState() {
  auto shown = std::make_shared<BonusOfferStateParam>();
  shown->layout = window;
  shown->background = backgroundSprite;
  TheScreens().PushState<BonusOfferState>(shown);
}

void BonusOfferManager::CountDownAnew() {
  // Counts the full duration from now: at a clock of 1000 and a duration of 600, endsAt becomes
  // 1600. Before the first offer there is nothing to count.
  if (offerpack) endsAt = App::Current().Clock() + offerpack->duration();
}

const BonusOfferItemData* BonusOfferManager::GetBonusData(int slot) const {
  if (!isBonusAvaliable) return nullptr;
  const std::string id = ModelManager::GetModule<IAPModel>()->GetBonusOfferId(slot);
  const auto found = shopItemIdToBonus.find(id);
  // The pointer leads into the map, so it must not be kept beyond the next FillDefinitionsMap,
  // which clears it.
  if (found != shopItemIdToBonus.end()) return &found->second;
  if (!id.empty()) LogError(fmt::format("There is no bonus offer for item with ID: {}", slot));
  return nullptr;
}

std::string BonusOfferManager::GetShopTitleKey() const {
  // Needs an offer. The text "spring" and the version "1" make "spring1.shop.title", without a dot
  // between them.
  return offerpack->text() + version + ".shop.title";
}
