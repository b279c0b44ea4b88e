/*
 * Shows one offer in the layout that was found for it, and sells what is in it. StartState picks
 * the layout, Fill hands the offer to the connector, and that sets up one tile for each content. A
 * tap starts the manager's purchase timer, which blocks further taps, and then asks either the
 * server for a free pack or the store for a paid one. The answer goes through the manager's
 * OnContentBought and then, if the tile still exists, to its animation and the window that
 * confirms the purchase. When that closes and nothing is left to buy, the offer's window closes
 * too.
 */
#include "economy/OfferpackState.h"

#include <algorithm>

#include "economy/RemoteValidationIAPManager.h"
#include "economy/TransactionCompleteState.h"
#include "engine/Animator.h"
#include "engine/App.h"
#include "engine/Button.h"
#include "engine/Image.h"
#include "engine/Log.h"
#include "engine/Text.h"
#include "library/AmountText.h"
#include "library/StringExtensions.h"
#include "model/TranslationsManager.h"
#include "net/NetworkManager.h"
#include "protocol/Messages.h"
#include "screens/ButtonExtension.h"
#include "screens/StateMachineManager.h"

DESCRIBE(OfferpackContentRuntime, animator, button, buttonAlternative, iconImageAnchor,
    beforeDiscount, badge, free, beforeDiscountPrice, afterDiscountPrice, discountAmountText,
    discountDescriptionText, offerpackDescriptionText, scAmountText, slots)
OPTIONAL(OfferpackContentRuntime, buttonAlternative, free, offerpackDescriptionText)
DESCRIBE(OfferpackStateConnector, creditsPanel, timerText, titleText, contentPacks)
DESCRIBE(OfferpackState)

static OfferpackManager& Offers() { return *Manager::Get<OfferpackManager>(); }

// ---- A tile

static void Write(const Ref<Text>& label, const std::string& text) {
  // The description is an optional part of a layout, so its label may be null.
  if (label) label->SetText(text);
}

void OfferpackContentRuntime::InitContent(OfferpackPtr offerpack, size_t index, Action allBought) {
  // The offer and the index come first, because Sold() reads both and everything below relies on
  // it.
  pack = std::move(offerpack);
  contentIndex = index;
  onAllBought = std::move(allBought);
  const ShopPackage& package = Sold().package;
  package.packageTemplate->Instantiate(&*iconImageAnchor);
  scAmountText->SetText(AmountText(package.scAmount));
  Write(offerpackDescriptionText, Translate(pack->offer->text() + ".description"));
  ShowPrice();
  InitExtraRewards();
  // Both buttons get the listener, whichever of them ShowPrice has left visible. The second one
  // may be missing.
  for (const Ref<Button>& some : {button, buttonAlternative}) {
    if (some) ButtonExtension::AddClickListener(some, Do(&OfferpackContentRuntime::OnClick), true);
  }
  constexpr double secondsToMark = 0.3;  // by then the window has opened
  if (Sold().isBought) After(secondsToMark, Do([this] { animator->Trigger("Bought"); }));
}

// What it costs otherwise ends in .99, like all prices.
static Price BeforeDiscount(Price now, int percent) {
  constexpr int64_t whole = 1'000'000;
  // The integer division cuts the price down to a whole number before .99 is added: 4.99 at 30
  // percent off is 7.128571, then 7, then 7.99. AddOfferCO has refused a percentage of 100, which
  // would divide by zero here.
  return {now.millionths * 100 / (100 - percent) / whole * whole + whole * 99 / 100};
}

// The same text with another number: "€4.99" is "€9.99", and "4.99 zł" is "9.99 zł".
static std::string WithNumber(const std::string& price, const std::string& number) {
  // Everything from the first digit to the last is replaced, with the separators in between: "1
  // 234,99 zł" keeps only " zł".
  const size_t first = price.find_first_of("0123456789");
  const size_t last = price.find_last_of("0123456789");
  // GetPrice gives an empty text for a product that it does not find. Without this return, last +
  // 1 would wrap round to 0 and the old text would be put in twice.
  if (first == price.npos) return number;
  return price.substr(0, first) + number + price.substr(last + 1);
}

void OfferpackContentRuntime::ShowPrice() {
  const bool isFree = Sold().IsFree();
  // Only one of the two buttons is visible. A free pack uses the alternative if the layout has
  // one, otherwise the normal button.
  const bool hasAlternative = isFree && buttonAlternative;
  button->Owner().SetActive(!hasAlternative);
  if (buttonAlternative) buttonAlternative->Owner().SetActive(hasAlternative);
  if (free) free->SetActive(isFree);
  beforeDiscount->SetActive(!isFree);
  badge->SetActive(!isFree);
  // A free pack has no product in the store, so it must not get to the price lookups below.
  if (isFree) return afterDiscountPrice->SetText(Translate("offerpack.get.it"));

  const RemoteValidationIAPManager& store = *Manager::Get<RemoteValidationIAPManager>();
  const std::string& product = Sold().package.iapId;
  const Price price = store.GetPlainPrice(product);
  const std::string before = BeforeDiscount(price, pack->offer->percentdeal()).Shown();
  const bool hasMark = pack->offer->currencymark();
  // With the currency mark, the store's own text is shown and the old price is put into it, so
  // that both look alike. Without it, both are plain numbers in the style of the player's
  // language.
  const std::string now = hasMark ? store.GetPrice(product) : price.Shown();
  afterDiscountPrice->SetText(StringExtensions::ToLower(now));
  beforeDiscountPrice->SetText(
      hasMark ? StringExtensions::ToLower(WithNumber(now, before)) : before);
  discountAmountText->SetText(std::to_string(pack->offer->percentdeal()) + "%");
  discountDescriptionText->SetText(Translate("offerpack.off"));
}

void OfferpackContentRuntime::InitExtraRewards() {
  const auto& rewards = Sold().package.otherRewards;
  // Up to two rewards use the first group, three or four the second, and five or more the third. A
  // layout with too few groups makes at() throw.
  const size_t used = rewards.size() < 3 ? 0 : rewards.size() < 5 ? 1 : 2;
  for (size_t group = 0; group < slots.size(); ++group) slots[group]->SetActive(group == used);
  SceneObject& icons = *slots.at(used);
  // The loop goes over the icons of the layout: those without a reward are hidden, and rewards
  // beyond the last icon are not shown.
  for (int i = 0; i < icons.ChildCount(); ++i) {
    SceneObject& icon = icons.Child(i);
    const bool isUsed = static_cast<size_t>(i) < rewards.size();
    icon.SetActive(isUsed);
    if (!isUsed) continue;
    icon.At("Image")->Get<Image>().SetPicture(rewards[i].reward->sprite);
    icon.At("Counter")->Get<Text>().SetText("x" + std::to_string(rewards[i].amount));
    const std::string& name = rewards[i].reward->rewardOfferpackNameKey;
    if (const Ref label = icon.At("Name")) label->Get<Text>().SetText(Translate(name, name));
  }
}

void OfferpackContentRuntime::OnClick() {
  if (Sold().isBought || Offers().purchase.IsRunning()) return;
  // The timer does nothing when it ends; only IsRunning counts. It must start before the request,
  // since Buy may fail at once and cancel it: started afterwards, it would block the taps until it
  // ran out. It belongs to the manager, so it holds for all tiles.
  Offers().purchase = AfterReal(RemoteValidationIAPManager::secondsToAnswer, Offers().Do([] {}));
  Sold().IsFree() ? TakeFreeOfferpack() : BuyOfferpack();
}

// The rest belongs to the manager: the window may have closed when the answer comes.
void OfferpackContentRuntime::TakeFreeOfferpack() {
  // The callback holds the offer by a shared pointer, so the content is still there even if the
  // manager's list has dropped it.
  Manager::Get<NetworkManager>()->SendOnFreeOfferpackBuy(Sold().package.packName,
      Offers().Do([pack = pack, index = contentIndex, tile = Ref<OfferpackContentRuntime>(this)](
                      const messages::GetFreeOfferPAckResponse&) {
        // It was asked for once more while the line was lost.
        if (pack->content.at(index).isBought) return Offers().purchase.Cancel();
        const ShopPackage& package = pack->content.at(index).package;
        Log("[GIFT] Offer: " + package.packName);
        CurrencyManager& currency = *Manager::Get<CurrencyManager>();
        currency.coinsAmount += package.scAmount;  // the server has booked it
        currency.AnimateCounter(package.scAmount);
        for (const RewardWrapper& given : package.otherRewards) currency.HandOver(given);
        // This marks the content as bought, so a second answer stops at the check above and hands
        // out nothing more.
        Offers().OnContentBought(*pack, index);
        if (tile) tile->OnBuyOfferpackCO();
      }));
}

void OfferpackContentRuntime::BuyOfferpack() {
  const ShopPackage& package = Sold().package;
  const int64_t number = pack->offer->whiskeyid();
  // The number is added only when there is one: the pack "gold" with 12 becomes "gold@12", and
  // with 0 it stays "gold".
  const std::string name =
      number == 0 ? package.packName : package.packName + "@" + std::to_string(number);
  // Unlike for a free pack, the callback adds no coins. The amount passed here goes into the
  // purchase statistics.
  Manager::Get<RemoteValidationIAPManager>()->Buy(package.iapId, name, package.scAmount,
      Offers().Do([pack = pack, index = contentIndex, tile = Ref<OfferpackContentRuntime>(this)] {
        Offers().OnContentBought(*pack, index);
        if (tile) tile->OnBuyOfferpackCO();
      }),
      Offers().Do([](const std::string& reason) {
        Offers().purchase.Cancel();
        Log("Purchase failed. Reason: " + reason);
      }));
}

Routine OfferpackContentRuntime::OnBuyOfferpackCO() {
  animator->Trigger("Buy");
  // The length is read after the frame has ended, so that the trigger can take effect and the
  // state is that of the purchase.
  co_await EndOfFrame();
  co_await RealSeconds(animator->State().seconds);
  auto bought = std::make_shared<TransactionCompleteStateParameter>(UIStateCanvas::OverlayCanvas);
  bought->packageBought = Sold().package;
  bought->onHideAction = Do([this] {
    animator->Trigger("Bought");
    // This is checked only when the confirmation has gone, so the offer's window stays behind it
    // until then.
    if (pack->IsBought()) onAllBought();
  });
  TheScreens().PushState<TransactionCompleteState>(bought);
}

// ---- The window

void OfferpackStateConnector::Init(OfferpackPtr offerpack, Action whenAllIsBought) {
  pack = std::move(offerpack);
  // The layout has a fixed number of tiles: spare ones are hidden, and content beyond the last
  // tile is not shown.
  for (size_t i = 0; i < contentPacks.size(); ++i) {
    const bool isUsed = i < pack->content.size();
    contentPacks[i]->Owner().SetActive(isUsed);
    if (isUsed) contentPacks[i]->InitContent(pack, i, whenAllIsBought);
  }
  titleText->SetText(Translate(pack->offer->text() + ".title"));
}

void OfferpackStateConnector::Update() {
  // There is no offer before Init, and Update may run earlier.
  if (pack) timerText->SetText(TimeLeftText(pack->SecondsLeft()));
}

void OfferpackState::StartState(StartParameterPtr parameter) {
  const auto window = std::dynamic_pointer_cast<OfferpackParam>(parameter);
  if (!window || !window->offerpack) throw std::runtime_error("It needs an offer to show");
  // The layout differs from offer to offer, so it is set before the base class starts the state.
  uiTemplate = window->offerpack->window;
  CreditsScreen::StartState(std::move(parameter));
}

void OfferpackState::Fill(OfferpackStateConnector& ui) {
  Offers().purchase.Cancel();  // what was asked for in another window keeps nobody waiting here
  ui.Init(startParam->offerpack, Do(&OfferpackState::Close));
}

// The garden's controls come back only if no other offer is waiting to open.
void OfferpackState::FinishState() { Offers().ShowMainHubIfAllOfferpacksWereShown(); }

StartParameterPtr OfferpackState::Sample() {
  messages::Offer offer;
  offer.set_text("offer.summer");
  offer.set_percentdeal(30);
  offer.set_currencymark(true);
  const auto pack = std::make_shared<Offerpack>();
  pack->offer = std::make_shared<const messages::Offer>(offer);
  pack->endsAt = App::Current().Clock() + 7200;
  pack->window = &App::State<Content>().Get<Template>("offerpacks/Offerpack_Summer");
  for (const ShopPackage& package : GetAllPackages(ShopType::full)) {
    pack->content.push_back({package});
  }
  // The first tile is free and the second already bought, so the sample shows these forms beside a
  // normal price. It needs at least two packages.
  pack->content.front().package.iapId = "null";
  pack->content.at(1).isBought = true;
  auto window = std::make_shared<OfferpackParam>();
  window->offerpack = pack;
  return window;
}
