#pragma once

#include "engine/Describe.h"

// How something in the garden changes. Dialogue files store it by number.
enum class AppearanceType { instant, fade, maskReplace };
NAMES(AppearanceType, instant, fade, maskReplace)
