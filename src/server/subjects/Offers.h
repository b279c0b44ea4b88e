#pragma once

#include <optional>
#include <string>

#include "server/subjects/Shop.h"

// What is on sale for a while.

// A purchase may also name the offer: "tools@7".
std::optional<Pack> FindOfferPack(const Turn& turn, const std::string& name);
bool IsSoldOut(const Turn& turn, const std::string& name);  // or this player isn't offered it
void MarkBought(Turn& turn, const std::string& name);

// What the shop adds to a pack while the game announces such a bonus.
Rewards BonusOf(const Turn& turn, const std::string& shopPack);
