/*
 * Describes the events sender to the engine, listing OnPlayerInitialization.
 */
#include "services/SolitaireEventsSender.h"

DESCRIBE(SolitaireEventsSender, OnPlayerInitialization)
