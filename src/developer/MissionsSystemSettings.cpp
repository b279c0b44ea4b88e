#include "developer/MissionsSystemSettings.h"

#include "engine/Button.h"
#include "engine/InputField.h"
#include "engine/Log.h"

DESCRIBE(MissionsSystemSettings, applyProgress, resetProgress, finishCurrent, inputProgress)

void MissionsSystemSettings::Init() { Log("There is no current mission available\n"); }
