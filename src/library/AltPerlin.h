#pragma once

// Improved Perlin noise in space, from 0 to 1. On whole coordinates it is 0.5.
class AltPerlin {
 public:
  explicit AltPerlin(int repeat = 0) : repeat(repeat) {}

  float perlin(float x, float y, float z) const;

  // Each octave is twice as fine as the one before, and `persistence` times as strong.
  float OctavePerlin(float x, float y, float z, int octaves, float persistence) const;

  int repeat;  // it tiles after so many units; 0 or less: it doesn't

 private:
  int inc(int number) const;
};
