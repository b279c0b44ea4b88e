#include "mechanics/Booster.h"

#include <stdexcept>

#include "engine/Button.h"
#include "engine/Image.h"
#include "engine/Text.h"
#include "framework/PositionVariables.h"
#include "mechanics/BoosterItem.h"
#include "mechanics/BoosterManager.h"
#include "mechanics/Reward.h"
#include "screens/ButtonExtension.h"

DESCRIBE(Booster, boosterItem, spawnPos, boosterButton, image, chargeObj, priceObj, chargeText,
    priceText)

void Booster::Validate() const {
  if (!boosterItem) throw std::runtime_error("A booster's button needs to know which booster");
  if (!boosterButton || !chargeObj || !priceObj || !chargeText || !priceText) {
    throw std::runtime_error("A part of the button is missing");
  }
}

void Booster::Init() {
  boosterUsages = 0;
  isBoosterEnabled = true;
  if (image) image->SetPicture(boosterItem->reward->sprite);
  ButtonExtension::AddClickListener(boosterButton, Do(&Booster::UseBoost), true);
  SetCharge();
}

void Booster::SetCharge() {
  BoosterManager& boosters = *Manager::Get<BoosterManager>();
  const int owned = boosters.GetBoosterCount(boosterItem->id);
  chargeObj->SetActive(owned > 0);
  priceObj->SetActive(owned <= 0);
  chargeText->SetText(std::to_string(owned));
  priceText->SetText(std::to_string(boosters.GetPrice(*this)));
}

void Booster::UseBoost() {
  BoosterManager& boosters = *Manager::Get<BoosterManager>();
  if (!isBoosterEnabled || boosters.isBoosterRunning()) return;
  PublishPosition();
  boosters.UseNormalBoost(*this);
}

void Booster::PublishPosition() {
  if (spawnPos) spawnPos->value = Owner().WorldPosition();
}

void Booster::EnableBooster() { isBoosterEnabled = true; }
void Booster::DisableBooster() { isBoosterEnabled = false; }
