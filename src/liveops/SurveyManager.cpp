#include "liveops/SurveyManager.h"

DESCRIBE(SurveyManager)
