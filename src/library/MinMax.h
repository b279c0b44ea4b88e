#pragma once

#include <utility>

#include "engine/App.h"
#include "engine/Random.h"

struct MinMax {
  void Init() {  // in the right order
    if (min > max) std::swap(min, max);
  }
  float GetRandom() {  // both ends included
    Init();
    return App::State<Random>().Between(min, max);
  }

  float min = 0, max = 1;
};

struct IMinMax {
  int min = 0, max = 1;
};
