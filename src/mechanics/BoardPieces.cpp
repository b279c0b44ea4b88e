#include "game/BoardCard.h"
#include "mechanics/Blanket.h"
#include "mechanics/CardBlocker.h"

DESCRIBE(Blanket)
DESCRIBE(CardBlocker)
