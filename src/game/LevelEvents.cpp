/*
 * Describes the level's event classes, without listing their fields.
 */
#include "game/LevelEvents.h"

#include "game/BoardCard.h"
#include "mechanics/Reward.h"

DESCRIBE(CardTakenGameEvent)
DESCRIBE(CardUntakenGameEvent)
DESCRIBE(RewardReceivedEvent)
DESCRIBE(RewardUnreceivedEvent)
DESCRIBE(StarsObtainedEvent)
