#include "services/DeepLinkManager.h"

DESCRIBE(DeepLinkManager, ProcessDeeplink)
