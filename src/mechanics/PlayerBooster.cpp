/*
 * Readies a booster button and passes its use on to the BoosterManager, with another item or none
 * in sight where wind is a power-up.
 */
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
  const bool isWindInstead = ModelManager::GetModule<BoosterModule>()->IsWindAPowerUp();
  // Swapped before Booster::Init, so that the base starts with the final item; isHiddenByWind
  // below is read from that one too.
  if (isWindInstead && boosterItem->windInstead) boosterItem = boosterItem->windInstead;
  Booster::Init();
  if (isWindInstead && boosterItem->isHiddenByWind) EnableVisualisation(false);
}

void PlayerBooster::UseBoost() {
  if (!isBoosterEnabled) return;
  Manager::Get<BoosterManager>()->UsePlayerBoost(*this);
}
