/*
 * Flips a boolean, also in constant expressions.
 */
#pragma once

class BoolExtensions {
 public:
  static constexpr bool Toggle(bool b) { return !b; }
};
