/*
 * Names OnInitialized to DESCRIBE; the manager's code stands in the header.
 */
#include "liveops/TwelveTraitsManager.h"

DESCRIBE(TwelveTraitsManager, OnInitialized)
