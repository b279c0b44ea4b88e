/*
 * Describes the reactor's one field, the sound that it plays.
 */
#include "sound/PlaySoundReactor.h"

DESCRIBE(PlaySoundReactor, soundConfig)
