#pragma once

#include "levels/deal/AdhocConfigWrapper.h"
#include "protocol/MessageTypes.h"

// The deal's settings for a level, as the server sends them when the player enters it.
AdhocConfigWrapper DealSettingsFrom(const messages::AdHocConfig& sent);

// The same for a level that no server has opened, as the first lesson and the bot's.
AdhocConfigWrapper OwnDealSettings(int levelsWon);
