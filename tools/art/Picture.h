#pragma once

#include <filesystem>
#include <string>
#include <vector>

struct Point {
  double x = 0, y = 0;
};

// One picture to be made: a whole SVG file, or one layer of it on the full page.
struct Picture {
  // Light and blur look at what lies around a pixel, also beyond the page's edge. So `svg` shows
  // this many art units more on each side, which are cut off when it is drawn.
  static constexpr int margin = 16;

  std::string name;  // "cards/hA", "people/alice#hat"
  std::string svg;   // stands alone
  double scale = 2;  // pixels an art unit

  Point pivot;                        // 0..1 of the page, from its lower left corner
  int slice[4] = {0, 0, 0, 0};        // left, top, right, bottom, in pixels
  bool tiles = false;                 // is drawn side by side with itself, so it shares no atlas
  bool hidden = false;                // a layer that waits for its turn, like another face
  std::vector<std::string> layers{};  // names of the pictures that it is made of, back to front
};

// Reads FOLDER/cards/hA.svg as "cards/hA". A file with joints (`<g id data-pivot>` at its top
// level) gives the whole picture and each of its layers.
std::vector<Picture> ReadPictures(const std::filesystem::path& folder);
