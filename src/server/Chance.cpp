/*
 * Draws evenly from 0 up to limit - 1; limit must be at least 1.
 */
#include "server/Chance.h"

#include <random>

int RandomBelow(int limit) {
  std::random_device chance;
  return std::uniform_int_distribution<int>(0, limit - 1)(chance);
}
