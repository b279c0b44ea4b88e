/*
 * Takes offers from the server, at the start and during play, and keeps them sorted by priority
 * until everything in them is bought. An offer is listed once the store is ready, but its content
 * comes with a separate answer and its window from the game or a download, so it can open only
 * when both are there. The garden opens the first valid offer whose wasShown is false. The flag
 * wasMainHubHidden keeps the garden's controls away from the first window until no offer is left
 * to show.
 */
#include "economy/OfferpackManager.h"

#include <fmt/format.h>

#include <algorithm>
#include <ranges>

#include "economy/BonusOfferManager.h"
#include "economy/OfferpackState.h"
#include "economy/RemoteValidationIAPManager.h"
#include "engine/Animator.h"
#include "engine/App.h"
#include "engine/Log.h"
#include "framework/PositionVariables.h"
#include "library/StringExtensions.h"
#include "net/NetworkManager.h"
#include "net/ResourcesManager.h"
#include "player/CurrencyManager.h"
#include "player/InitialData.h"
#include "protocol/Messages.h"
#include "screens/StateMachineManager.h"
#include "story/StoryManager.h"

DESCRIBE(OfferpackManager, mainhubAnimator, SetNewOfferpack, LevelAttempted)

// ---- An offer

bool Offerpack::IsValid() const {
  // The test for empty content is needed because all_of is true for an empty list: an offer would
  // pass before GetContent has filled it.
  return window && !content.empty() && std::ranges::all_of(content, [](const auto& sold) {
    return bool(sold.package.packageTemplate);
  });
}

bool Offerpack::IsBought() const {
  // An empty map counts as bought, so an offer that names nothing, or whose packs the server did
  // not describe, is dropped.
  return std::ranges::all_of(contentBought, [](const auto& named) { return named.second; });
}

double Offerpack::SecondsLeft() const { return std::max(endsAt - App::Current().Clock(), 0.0); }

std::string TimeLeftText(double seconds) {
  if (seconds <= 0) return "00:00";
  // Fractions are cut off: 3725.9 becomes 3725, which is 1 hour, 62 % 60 = 2 minutes and 5
  // seconds, "01:02:05".
  const int left = static_cast<int>(seconds);
  return fmt::format("{:02}:{:02}:{:02}", left / 3600, left / 60 % 60, left % 60);
}

// ---- The server makes offers

void OfferpackManager::Init() {
  NetworkManager::Hear<messages::NewOfferNotification>(
      Do([this](const messages::NewOfferNotification& news) {
        if (news.has_offer()) AddOffers({news.offer()});
      }));
}

void OfferpackManager::SetNewOfferpack(InitialData& data) {
  AddOffers({data->offers().begin(), data->offers().end()});
}

// One for the whole shop comes alone.
void OfferpackManager::AddOffers(const std::vector<messages::Offer>& offers) {
  for (const messages::Offer& offer : offers) {
    Log("Server send: offerpack " + offer.name() + " " + offer.prefab());
  }
  const auto bonus = std::ranges::find_if(offers,
      [](const messages::Offer& offer) { return offer.name().find("Bonus") != std::string::npos; });
  // The first name that contains "Bonus" decides for the whole batch: the other offers in it are
  // not added.
  if (bonus != offers.end()) return Get<BonusOfferManager>()->OpenBonusOfferUI(*bonus);
  for (const messages::Offer& offer : std::views::reverse(offers)) {  // the last one comes first
    // The coroutine may wait for the store, so it gets its own copy of the offer: the list may be
    // gone when it resumes.
    AddOfferCO(std::make_shared<const messages::Offer>(offer));
  }
}

Routine OfferpackManager::AddOfferCO(std::shared_ptr<const messages::Offer> offer) {
  // The price before the discount is computed by dividing by 100 - percent, so 100 would divide by
  // zero and more would turn the price negative.
  if (offer->percentdeal() < 0 || offer->percentdeal() >= 100) {
    LogWarning(fmt::format("The offer {} is {} percent off", offer->name(), offer->percentdeal()));
    co_return;
  }
  const auto pack = std::make_shared<Offerpack>();
  pack->offer = offer;
  // The time runs from the arrival of the offer, so waiting for the store below uses up some of
  // it.
  pack->endsAt = App::Current().Clock() + offer->duration();
  std::vector<std::string> names;  // the window shows them in this order
  for (const std::string& item : {offer->itemid1(), offer->itemid2(), offer->itemid3()}) {
    // The name is the part before the first underscore: "gold_bought" gives the pack "gold",
    // already taken. A name that comes a second time is skipped.
    const auto parts = StringExtensions::SplitToList(item, '_');
    if (parts.empty() || std::ranges::count(names, parts[0])) continue;
    names.push_back(parts[0]);
    if (parts[0] == "null") continue;  // a place without a pack
    pack->contentBought[parts[0]] = std::ranges::count(parts, "bought") > 0;
  }
  // The tiles read their prices from the store, which finds no product before this. Until then the
  // offer stays out of the list and cannot open.
  co_await Until([] { return Get<RemoteValidationIAPManager>()->IsInitialized(); });
  Get<NetworkManager>()->OfferpackRequest(names,
      Do([this, pack](const messages::OfferPacksResponse& answer) { GetContent(*pack, answer); }));

  const auto isSame = [&](const OfferpackPtr& known) {
    return known->offer->name() == offer->name();
  };
  const auto known = std::ranges::find_if(availableOfferpacks, isSame);
  const bool stillRuns = known != availableOfferpacks.end() && (*known)->SecondsLeft() > 0;
  // A running offer of the same name stays as it is, with its wasShown and its count of levels,
  // and the new one is dropped.
  if (stillRuns || pack->IsBought()) co_return;
  std::erase_if(availableOfferpacks, isSame);  // it had ended, and comes again
  availableOfferpacks.push_back(pack);
  // The highest priority comes first. Equal ones keep the order in which they were added, which is
  // why AddOffers goes through its list backwards.
  std::ranges::stable_sort(availableOfferpacks, std::greater(),
      [](const OfferpackPtr& some) { return some->offer->priority(); });

  FindWindow(pack);
}

static std::vector<RewardWrapper> OtherRewards(const messages::OfferContent& sold) {
  const std::map<std::string, int> amounts = {{"ENTRIES", sold.entries()},
      {"ADDITIONAL_CARDS", sold.additional_cards()}, {"SCISSORS", sold.scissors()},
      {"SHOVEL", sold.shovel()}, {"UNDO", sold.undo()}, {"WILD_CARD", sold.wild_card()},
      {"DOUBLE_CREDITS", sold.double_credits()}, {"FASTER_WATERING", sold.faster_watering()}};
  std::vector<RewardWrapper> rewards;
  // The rewards come in the order of availableRewards, not of the map. An amount of zero, or a
  // reward with another id, is left out.
  for (const Ref<Reward>& reward : Manager::Get<CurrencyManager>()->availableRewards()) {
    const auto amount = amounts.find(reward->id);
    if (amount != amounts.end() && amount->second > 0) rewards.push_back({amount->second, reward});
  }
  return rewards;
}

void OfferpackManager::GetContent(Offerpack& pack, const messages::OfferPacksResponse& answer) {
  for (const messages::OfferContent& sold : answer.offerpacks()) {
    const auto named = pack.contentBought.find(sold.name());
    if (named == pack.contentBought.end()) {
      LogWarning("Nobody has asked for the offer's content " + sold.name());
      continue;
    }
    const ShopPackage package = {.scAmount = sold.currency(),
        .otherRewards = OtherRewards(sold),
        .packName = sold.name(),
        .iapId = sold.itemid(),
        .packageTemplate = FindPackHeader(sold.icon())};
    pack.content.push_back({package, named->second});
  }
  // A name without content could not be bought, and IsBought would then stay false for good. If no
  // name is left, the offer counts as bought and goes.
  std::erase_if(pack.contentBought, [&pack](const auto& named) {  // nobody can buy those
    return std::ranges::none_of(pack.content,
        [&](const OfferpackContent& sold) { return sold.package.packName == named.first; });
  });
  ForgetBoughtPacks();
}

void OfferpackManager::ForgetBoughtPacks() {
  // Only the list lets go of the offer here. A window or a callback that holds its own pointer can
  // still use it.
  std::erase_if(availableOfferpacks, [](const OfferpackPtr& some) { return some->IsBought(); });
}

// One whose name ends with "New" takes the place of its namesake. Null when there is neither.
static Ref<Template> NewestWindow(const std::string& folder, const messages::Offer& offer) {
  Content& content = App::State<Content>();
  const std::string name = folder + "/Offerpack_" + offer.prefab();
  for (const std::string& some : {name + "New", name}) {
    if (content.Has<Template>(some)) return &content.Get<Template>(some);
  }
  return nullptr;
}

// Most windows come with the game, later ones from the content host.
void OfferpackManager::FindWindow(OfferpackPtr pack) {
  pack->window = NewestWindow("screens", *pack->offer);
  if (pack->window) return;
  // The offer may already be in the list without a window. IsValid keeps it from opening until the
  // download has set one.
  Get<ResourcesManager>()->DownloadOfferpackAssetBundle(
      "offerpacks", Do([pack](std::shared_ptr<const Bundle>) {
        pack->window = NewestWindow("offerpacks", *pack->offer);
        if (pack->window) return;
        LogWarning("There is no window Offerpack_" + pack->offer->prefab() + " for an offer");
      }));
}

// ---- The garden shows them

OfferpackPtr OfferpackManager::CurrentToShow() const {
  // The list is sorted, so the first match is the most important offer that is still to be shown.
  const auto next = std::ranges::find_if(availableOfferpacks,
      [](const OfferpackPtr& pack) { return !pack->wasShown && pack->IsValid(); });
  return next == availableOfferpacks.end() ? nullptr : *next;
}

void OfferpackManager::TryOpenOfferpackWindow() {
  if (Get<StoryManager>()->isStoryPlaying) return;
  if (const OfferpackPtr next = CurrentToShow()) OpenOfferpackWindow(next, false);
}

OfferpackPtr OfferpackManager::CurrentUnderButton() const {
  const auto first = std::ranges::find_if(availableOfferpacks, &Offerpack::IsValid);
  return first == availableOfferpacks.end() ? nullptr : *first;
}

// The others open after it.
void OfferpackManager::OpenOfferpackWindowFromButton() {
  // With the marks cleared, TryOpenOfferpackWindow finds the other offers again, one after
  // another.
  for (const OfferpackPtr& pack : availableOfferpacks) pack->wasShown = false;
  if (const OfferpackPtr pack = CurrentUnderButton()) OpenOfferpackWindow(pack, true);
}

void OfferpackManager::OpenOfferpackWindow(OfferpackPtr pack, bool fromButton) {
  // It is marked before the window opens, because the opening is only queued: the next call of
  // TryOpenOfferpackWindow would queue the same offer again.
  pack->wasShown = true;
  TheScreens().EnqueueState("MainHubState", Do([this, pack] {
    HideMainHub();
    auto window = std::make_shared<OfferpackParam>();
    window->offerpack = pack;
    TheScreens().PushState<OfferpackState>(window);
  }));
  Get<NetworkManager>()->SendOfferpackDatapileDisplayEvent(pack->offer->name(), !fromButton);
}

void OfferpackManager::HideMainHub() {
  const Ref<Animator> garden = mainhubAnimator->value;
  // The flag is set only when there is an animator, and "Hide" is triggered once even if several
  // windows follow each other.
  if (garden && !std::exchange(wasMainHubHidden, true)) garden->Trigger("Hide");
}

void OfferpackManager::ShowMainHubIfAllOfferpacksWereShown() {
  // While another offer waits, this returns before it touches the flag, so the controls don't
  // flash up between two windows.
  if (CurrentToShow() || !std::exchange(wasMainHubHidden, false)) return;
  if (const Ref<Animator> garden = mainhubAnimator->value) garden->Trigger("Show");
}

void OfferpackManager::LevelAttempted() {
  for (const OfferpackPtr& pack : availableOfferpacks) {
    // With a period of 3, the third call makes the offer ready to be shown again and starts the
    // count anew. A period of 0 is not reached, as the count is already 1 at the first comparison.
    if (++pack->levelAttempts != pack->offer->levelperiod()) continue;
    pack->wasShown = false;
    pack->levelAttempts = 0;
  }
}

void OfferpackManager::OnContentBought(Offerpack& pack, size_t index) {
  purchase.Cancel();
  OfferpackContent& sold = pack.content.at(index);
  // Both marks are needed: isBought is for the tile, contentBought for IsBought, which decides
  // whether the whole offer is done.
  sold.isBought = pack.contentBought[sold.package.packName] = true;
  ForgetBoughtPacks();
}
