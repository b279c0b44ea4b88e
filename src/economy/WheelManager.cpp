#include "economy/WheelManager.h"

DESCRIBE(WheelManager)
