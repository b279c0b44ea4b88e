#include "mechanics/StreakUI.h"

DESCRIBE(StreakUI)
