#include "player/Purse.h"

#include <algorithm>

DESCRIBE(Purse)

void Purse::AddItems(int count) { collectedItems = std::max(0, collectedItems + count); }
