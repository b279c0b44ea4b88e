#include "story/TutorialManager.h"

DESCRIBE(TutorialManager)
