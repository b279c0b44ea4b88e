/*
 * Describes the stats manager to the engine, listing no members.
 */
#include "services/StatsManager.h"

DESCRIBE(StatsManager)
