#include "player/SolitaireEventsSender.h"

DESCRIBE(SolitaireEventsSender, OnPlayerInitialization)
