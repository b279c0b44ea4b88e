/*
 * Describes a state without fields, whose steps all do nothing.
 */
#include "services/TestsSuiteState.h"

DESCRIBE(TestsSuiteState)
