/*
 * Holds two values of independent types; numbers start at 0.
 */
#pragma once

template <class T1, class T2>
struct Pair {
  T1 First{};
  T2 Second{};
};
