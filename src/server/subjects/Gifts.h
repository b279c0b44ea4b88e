#pragma once

#include "server/Turn.h"

// Gives something with a popup that says why: an apology, a prize. Who is away gets it at the next
// start of the game.
void Give(Turn& turn, const messages::CompensationNotification& gift);
