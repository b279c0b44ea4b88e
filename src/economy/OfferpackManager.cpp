#include "economy/OfferpackManager.h"

#include "player/InitialData.h"

DESCRIBE(OfferpackManager, SetNewOfferpack)
