/*
 * Describes Lesson to the engine; derived classes supply its answers.
 */
#include "player/Lesson.h"

DESCRIBE(Lesson)
