/*
 * Gives SDL the allowed orientations as a hint, both ways round for either setting.
 */
#include "framework/ScreenOrientationManager.h"

#include <SDL2/SDL_hints.h>

DESCRIBE(ScreenOrientationManager, orientation)

void ScreenOrientationManager::Init() {
  const bool upright = orientation == EOrientation::PORTRAIT;
  SDL_SetHint(SDL_HINT_ORIENTATIONS,
      upright ? "Portrait PortraitUpsideDown" : "LandscapeLeft LandscapeRight");
}
