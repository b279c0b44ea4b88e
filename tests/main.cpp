#define DOCTEST_CONFIG_IMPLEMENT
#include <doctest/doctest.h>

#include <cstdlib>

// Nobody looks and nobody listens: tests also run where there is no screen and no sound.
int main(int count, char** arguments) {
  setenv("SDL_VIDEODRIVER", "offscreen", false);
  setenv("ALSOFT_DRIVERS", "null", false);
  return doctest::Context(count, arguments).run();
}
