#include "game/BoardCardItemChanging.h"

DESCRIBE(BoardCardItemChanging)
