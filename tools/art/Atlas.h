#pragma once

#include <optional>
#include <string>
#include <vector>

#include "Image.h"

// A large picture that is filled with small ones from the top down. Each keeps a border of its own
// edge pixels around it, so that smooth scaling never picks up a neighbour's colour. The game loads
// an atlas as a whole: the smaller they are, the less it holds that nobody sees.
class Atlas {
 public:
  static constexpr int size = 512;
  static constexpr int border = 2;

  struct Place {
    int x = 0, y = 0;
  };

  Atlas();

  std::optional<Place> Add(const Image& image);  // nothing if it is full
  Image Filled() const;                          // without the empty rows at the bottom

 private:
  Image image;
  std::vector<int> skyline;  // the first free row of each column
};
