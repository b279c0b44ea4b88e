#include "net/StatsManager.h"

DESCRIBE(StatsManager)
