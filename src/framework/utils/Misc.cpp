/*
 * Both stamps come from the system clock; the whole one cuts off the fraction.
 */
#include "framework/utils/Misc.h"

#include <chrono>

double Misc::GetTimeStampDouble() {
  const auto sinceEpoch = std::chrono::system_clock::now().time_since_epoch();
  return std::chrono::duration<double>(sinceEpoch).count();
}

int Misc::GetTimeStamp() { return static_cast<int>(GetTimeStampDouble()); }
