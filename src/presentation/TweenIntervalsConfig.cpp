/*
 * Makes the pauses between successive card flights available as named, designer-editable fields.
 */
#include "presentation/TweenIntervalsConfig.h"

DESCRIBE(TweenIntervalsConfig, taloonStartInterval, boardStartInterval, rewardInterval,
    talonEndMaxInterval, talonEndMinInterval, talonEndDeltaInterval, scissorsMaxInterval,
    scissorsMinInterval, scissorsDeltaInterval)
