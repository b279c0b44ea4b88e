/*
 * Describes the abstract search component, with no fields of its own.
 */
#include "library/behaviours/CustomSearchBehaviour.h"

DESCRIBE(CustomSearchBehaviourAbstract)
