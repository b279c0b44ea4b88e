#include "game/BoardCardItemWeed.h"

DESCRIBE(BoardCardItemWeed)
