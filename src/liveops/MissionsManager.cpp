#include "liveops/MissionsManager.h"

DESCRIBE(MissionsManager)
