#include "story/StoryManager.h"

DESCRIBE(StoryManager)
