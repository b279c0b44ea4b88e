#pragma once

#include <string>

#include "protocol/Messages.h"

// The deal's settings for a player who has won so many levels, from the text of content/deal.json.
// Throws a sentence when it is damaged.
messages::AdHocConfig ReadDealSettings(const std::string& text, int levelsWon);
