#include "mechanics/PlayerBooster.h"

#include "engine/Animator.h"
#include "mechanics/BoosterItem.h"
#include "mechanics/BoosterManager.h"
#include "model/BoosterModule.h"
#include "model/ModelManager.h"

DESCRIBE(PlayerBooster)

void PlayerBooster::Validate() const {
  Booster::Validate();
  Get<Animator>().NeedsTriggers({"Pressed", "Idle", "Jump", "Shake"});
}

void PlayerBooster::Init() {
  if (ModelManager::GetModule<BoosterModule>()->IsWindAPowerUp()) {
    Owner().SetActive(!boosterItem->isHiddenByWind);
    if (boosterItem->windInstead) boosterItem = boosterItem->windInstead;
  }
  Booster::Init();
}

void PlayerBooster::UseBoost() {
  if (!isBoosterEnabled) return;
  PublishPosition();
  Manager::Get<BoosterManager>()->UsePlayerBoost(*this);
}
