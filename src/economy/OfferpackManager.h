#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "economy/ShopPackage.h"
#include "engine/Routine.h"
#include "engine/Timer.h"
#include "framework/Manager.h"
#include "protocol/MessageTypes.h"

class AnimatorVariable;
class InitialData;

// A thing in an offer.
struct OfferpackContent {
  bool IsFree() const { return package.iapId == "null"; }

  ShopPackage package;
  bool isBought = false;
};

// An offer of the server: up to three things in one window, for a while.
struct Offerpack {
  bool IsValid() const;  // everything that its window shows is here
  bool IsBought() const;
  double SecondsLeft() const;

  std::shared_ptr<const messages::Offer> offer;
  std::map<std::string, bool> contentBought;  // what it names, and whether that is taken
  std::vector<OfferpackContent> content;      // once the server has told
  Ref<Template> window;
  double endsAt = 0;  // by App::Clock
  bool wasShown = false;
  int levelAttempts = 0;  // since it was shown
};
using OfferpackPtr = std::shared_ptr<Offerpack>;

std::string TimeLeftText(double seconds);  // "01:59:59"; "00:00" when it is over

// Keeps the offers that run. Each opens by itself in the garden once a start, the most important
// first, and whenever the player taps on its button.
class OfferpackManager : public Manager {
  COMPONENT(OfferpackManager, Manager)

 public:
  void Init() override;
  void SetNewOfferpack(InitialData& data);  // at the start of the game
  void TryOpenOfferpackWindow();            // each frame in the garden
  void OpenOfferpackWindowFromButton();
  void LevelAttempted();  // after some levels an offer opens again
  OfferpackPtr CurrentUnderButton() const;
  void ShowMainHubIfAllOfferpacksWereShown();
  void OnContentBought(Offerpack& pack, size_t index);

  Timer purchase;  // one at a time: it runs until that has ended, or nobody has answered for long

 private:
  void AddOffers(const std::vector<messages::Offer>& offers);
  Routine AddOfferCO(std::shared_ptr<const messages::Offer> offer);
  void GetContent(Offerpack& pack, const messages::OfferPacksResponse& answer);
  void ForgetBoughtPacks();
  void FindWindow(OfferpackPtr pack);
  OfferpackPtr CurrentToShow() const;
  void OpenOfferpackWindow(OfferpackPtr pack, bool fromButton);
  void HideMainHub();

  Ref<AnimatorVariable> mainhubAnimator;  // the garden's controls wait until all have been seen
  bool wasMainHubHidden = false;
  std::vector<OfferpackPtr> availableOfferpacks;  // the most important first
};
