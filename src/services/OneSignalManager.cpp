#include "services/OneSignalManager.h"

DESCRIBE(OneSignalManager, OnInit)
