#include "framework/DeveloperModeBehaviour.h"

DESCRIBE(DeveloperModeBehaviour, isDeveloper)
