/*
 * Builds the pictures from three paths; returns 2 for a wrong call and 1 for a failure.
 */
#include <exception>
#include <iostream>

#include "BuildPictures.h"

int main(int count, char** arguments) {
  if (count != 4) {
    std::cerr << "art-builder SOURCES OUTPUT CACHE\n";
    return 2;
  }
  try {
    BuildPictures(arguments[1], arguments[2], arguments[3]);
  } catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 1;
  }
}
