#pragma once

#include "engine/Describe.h"

// Which cameras see an object. What lies on a canvas is drawn by the canvas's own camera.
enum class Layer { Default, Coins, Dialogue, Splendor, Offscreen };
NAMES(Layer, Default, Coins, Dialogue, Splendor, Offscreen)
