/*
 * Sets the speed of game time and scales the fixed step with it: 0.5 gives steps of 0.01.
 */
#pragma once

#include "engine/App.h"

// How fast game time runs.
class TimeScaleHelper {
 public:
  static float value() { return App::State<Scale>().currentScale; }
  static void SetValue(float value) {
    App::State<Scale>().currentScale = value;
    App::Current().timeScale = value;
    App::Current().fixedStep = 0.02f * value;
  }

 private:
  struct Scale {
    float currentScale = 1;
  };
};
