#include "mechanics/Booster.h"

#include "engine/Button.h"
#include "engine/Text.h"
#include "framework/ButtonExtension.h"
#include "mechanics/BoosterItem.h"
#include "mechanics/BoosterManager.h"

DESCRIBE(Booster, item, button, countText, priceText)

void Booster::Init() {
  ButtonExtension::AddClickListener(
      button.Get(), Do([this] { Manager::Get<BoosterManager>()->UseNormalBoost(*item); }), true);
  Refresh();
}

void Booster::EnableBooster(bool enabled) { button->interactable = enabled; }

void Booster::Refresh() {
  const BoosterManager& boosters = *Manager::Get<BoosterManager>();
  const int count = boosters.GetBoosterCount(item->id);
  countText->SetText(std::to_string(count));
  priceText->SetText(std::to_string(boosters.GetPrice(*item)));
}
