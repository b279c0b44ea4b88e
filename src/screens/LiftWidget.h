#pragma once

#include "engine/Hold.h"

class SceneObject;

// Shows a widget of another screen below `parent`, where it was on the screen, until the last copy
// of the Hold goes; then it is back in its place. So a popup can have the garden's play button or
// coin counter above its veil.
[[nodiscard]] Hold LiftWidget(SceneObject& widget, SceneObject& parent);
