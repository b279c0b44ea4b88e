#include "engine/Ease.h"

float Eased(TweenEaseType, float fraction) { return fraction; }
