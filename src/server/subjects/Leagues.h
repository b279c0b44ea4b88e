#pragma once

#include "server/Turn.h"

// While a competition is about what lies beneath the cards, a level hides some of it.
void HideItems(const Turn& turn, messages::AdHocConfig& deal);
