#pragma once

#include "engine/Math.h"

class Renderer;

// What the game is seen on: App::State<Screen>(). The window keeps it up to date; without a window
// it stays as it is here, or as a test sets it.
struct Screen {
  Vec2 size{1280, 720};          // pixels
  float dpi = 0;                 // pixels an inch; 0: nobody knows
  Renderer* renderer = nullptr;  // who draws this App; null: nobody

  float Aspect() const { return size.x / size.y; }
};
