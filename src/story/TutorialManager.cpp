#include "story/TutorialManager.h"

#include "player/InitialData.h"

DESCRIBE(TutorialManager, OnInit, ReceiveFinishedTutorials)
