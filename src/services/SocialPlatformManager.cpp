#include "services/SocialPlatformManager.h"

DESCRIBE(SocialPlatformManager, AuthenticateSilently)
