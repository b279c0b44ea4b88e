#pragma once

#include "levels/deal/AdhocConfigWrapper.h"
#include "protocol/MessageTypes.h"

// The deal's settings for a level, as the server sends them when the player enters it.
AdhocConfigWrapper DealSettingsFrom(const messages::AdHocConfig& sent);
