#include "game/BoardCardItemWind.h"

#include "mechanics/Reward.h"

DESCRIBE(BoardCardItemWind, reward)
