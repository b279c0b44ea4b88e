#include "economy/BonusOfferManager.h"

DESCRIBE(BonusOfferManager)
