/*
 * Names offset as the described field of the asset.
 */
#include "levels/TaloonSetup.h"

DESCRIBE(TaloonSetup, offset)
