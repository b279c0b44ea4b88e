#pragma once

#include <cstdint>

// Small helpers that belong to nobody else.
class Misc {
 public:
  // Seconds since 1970-01-01 00:00 UTC by the device's clock.
  static int GetTimeStamp();  // without the fraction
  static double GetTimeStampDouble();
};
