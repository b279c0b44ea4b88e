#include "economy/DailyDealManager.h"

DESCRIBE(DailyDealManager)
