/*
 * Gives this notice a type of its own; its behaviour comes from SolitaireState.
 */
#include "services/GameNoLongerSupportedState.h"

DESCRIBE(GameNoLongerSupportedState)
