/*
 * Describes the shared variables; only the vector kinds list their value.
 */
#include "framework/PositionVariables.h"

#include "engine/Animator.h"

DESCRIBE(Vector3Variable, value)
DESCRIBE(Vector3ArrayVariable, value)
DESCRIBE(TransformVariable)
DESCRIBE(AnimatorVariable)
