#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/Picture.h"
#include "framework/Manager.h"
#include "mechanics/Reward.h"
#include "protocol/MessageTypes.h"

// What a running bonus offer puts on top of a pack of the shop.
struct BonusOfferItemData {
  std::string iconType;  // how the pack's badge looks: "TEXT", "ICON" or "NONE"
  std::string translationKey1, translationKey2;
  std::vector<RewardWrapper> rewards;  // coins first
  bool showCoinsPrc = false;           // the coins as a percentage of the pack's own
};

// Extras for what is bought in the shop, for a while. The server announces them as an offer that is
// called "Bonus_TYPE_VERSION"; its looks come with the bundle "bonusoffers".
class BonusOfferManager : public Manager {
  COMPONENT(BonusOfferManager, Manager)

 public:
  void Init() override {}
  void OpenBonusOfferUI(const messages::Offer& offer);  // the server has announced it
  void OpenState();                                     // its window
  void CountDownAnew();                                 // the garden is on top again

  // Of the pack in that slot of the shop; null when it has none.
  const BonusOfferItemData* GetBonusData(int slot) const;
  std::string GetShopTitleKey() const;

  std::shared_ptr<const messages::Offer> offerpack;
  double endsAt = 0;  // on its button, by App::Clock; the server alone ends it
  bool isBonusAvaliable = false;
  Ref<Picture> backgroundSprite, shopBackgroundSprite;  // of its window and of the shop
  Ref<Picture> iconSprite;                              // of its button; it may have none

 private:
  void OnBonusDefinitionsRecieved(const messages::BonusOfferResponse& answer);
  void FillDefinitionsMap(const std::string& text);
  void OpenBonusOferState();  // everything has arrived

  std::string offerType, version;
  Ref<Template> window;
  std::map<std::string, BonusOfferItemData> shopItemIdToBonus;  // by the bonus that a pack names
};
