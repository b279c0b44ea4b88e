#include "mechanics/Reward.h"

DESCRIBE(Reward, id)
