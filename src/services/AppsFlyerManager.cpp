#include "services/AppsFlyerManager.h"

DESCRIBE(AppsFlyerManager, OnInit)
