#pragma once

#include <optional>
#include <string>

#include "server/subjects/Balances.h"

// Something that is sold. Packs are known by their names, the store by its own ids: several packs
// may cost the same and share one.
struct Pack {
  std::string itemId;
  Rewards rewards;
};
std::optional<Pack> FindShopPack(const Turn& turn, const std::string& name);
std::string BonusIdOf(const Turn& turn, const std::string& shopPack);  // "" when it has none
