/*
 * Keeps the garden's offer buttons up to date. Update asks GetOfferDefinition for an offer and its
 * remaining time, hides the button unless the offer wants this one, and otherwise refreshes timer
 * and title. BonusOfferButton reuses that loop and replaces only where the offer comes from, what
 * a click opens and the extra picture.
 */
#include "economy/OfferpackButton.h"

#include <fmt/format.h>

#include <algorithm>

#include "economy/BonusOfferManager.h"
#include "economy/OfferpackManager.h"
#include "engine/App.h"
#include "engine/Button.h"
#include "engine/Image.h"
#include "engine/Log.h"
#include "engine/Text.h"
#include "model/TranslationsManager.h"
#include "protocol/Messages.h"
#include "screens/ButtonExtension.h"

DESCRIBE(OfferpackButton, id, visible, button, timerText, titleText1, titleText2)
OPTIONAL(OfferpackButton, titleText2)
DESCRIBE(BonusOfferButton, background)

void OfferpackButton::OnStart() {
  if (!Manager::Contains<OfferpackManager>()) return SetEnabled(false);  // it is only looked at
  ButtonExtension::AddClickListener(button, Do([this] { OnButtonClicked(); }), true);
}

void OfferpackButton::Update() {
  const auto [offer, secondsLeft] = GetOfferDefinition();
  // An offer names its button by mainhubicon, so several buttons can ask for the same offer and
  // only those with that id show it.
  const bool isShown = offer && offer->mainhubicon() == id;
  visible->SetActive(isShown);
  if (!isShown) return;
  timerText->SetText(TimeLeftText(secondsLeft));
  // The exchange remembers the new name and returns the old one, so the title is translated only
  // when another offer appears, while the timer is written on each update.
  if (std::exchange(shownOffer, offer->name()) != offer->name()) SetTitle(*offer);
}

void OfferpackButton::SetTitle(const messages::Offer& offer) {
  std::string title = Translate(offer.text() + ".title");
  // An untranslated title falls back to the offer's raw text, so the button isn't left blank.
  if (title.empty()) {
    LogWarning(fmt::format("Could not translate {} in {} offerpack", offer.text(), offer.name()));
    title = offer.text();
  }
  // "Spring Garden Sale" is split into "Spring" and "Garden Sale". Without a blank, find gives
  // npos, which min turns into the length: the first text then has the whole title and the second
  // is emptied.
  const size_t blank = std::min(title.find(' '), title.size());
  titleText1->SetText(titleText2 ? title.substr(0, blank) : title);
  if (titleText2) titleText2->SetText(blank < title.size() ? title.substr(blank + 1) : "");
}

// While there is something extra for all packs, the button for that comes first, if there is one.
bool OfferpackButton::IsBonusFirst() const {
  const BonusOfferManager& bonus = *Manager::Get<BonusOfferManager>();
  // The flag is asked first because offerpack may still be null before a bonus offer is ready. The
  // search covers what lies below this button's parent, so a bonus button elsewhere doesn't count.
  return bonus.isBonusAvaliable &&
         std::ranges::any_of(Owner().Parent()->FindAllBelow<BonusOfferButton>(),
             [&](const auto& other) { return other->id == bonus.offerpack->mainhubicon(); });
}

OfferpackButton::Shown OfferpackButton::GetOfferDefinition() const {
  const OfferpackPtr pack = Manager::Get<OfferpackManager>()->CurrentUnderButton();
  // An empty result has a null offer, which makes Update hide the button.
  if (!pack || IsBonusFirst()) return {};
  return {pack->offer.get(), pack->SecondsLeft()};
}
void OfferpackButton::OnButtonClicked() {
  Manager::Get<OfferpackManager>()->OpenOfferpackWindowFromButton();
}

OfferpackButton::Shown BonusOfferButton::GetOfferDefinition() const {
  const BonusOfferManager& bonus = *Manager::Get<BonusOfferManager>();
  if (!bonus.isBonusAvaliable || !bonus.iconSprite) return {};
  // Once endsAt has passed, the timer stays at 0 instead of turning negative, and the button
  // remains until isBonusAvaliable is unset.
  return {bonus.offerpack.get(), std::max(bonus.endsAt - App::Current().Clock(), 0.0)};
}
void BonusOfferButton::SetTitle(const messages::Offer& offer) {
  OfferpackButton::SetTitle(offer);
  // Runs only when Update sees a new offer name, so the picture changes together with the title.
  background->SetPicture(Manager::Get<BonusOfferManager>()->iconSprite);
}

void BonusOfferButton::OnButtonClicked() { Manager::Get<BonusOfferManager>()->OpenState(); }
