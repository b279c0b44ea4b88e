#pragma once

#include <string>

#include "server/Turn.h"

// A test of personality on a partner's web site, which pays coins. The game opens it with the
// player's credential, enciphered with a key that only the partner shares; the partner tells who
// has taken it.

std::string Decipher(const std::string& playerId, const std::string& key);  // "" when it can't be
void SurveyIsTaken(Turn& turn);
