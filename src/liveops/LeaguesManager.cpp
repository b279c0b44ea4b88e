#include "liveops/LeaguesManager.h"

DESCRIBE(LeaguesManager, ForgetAddedTrophies)
