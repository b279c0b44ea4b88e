#pragma once

#include <filesystem>

#include "Image.h"
#include "Picture.h"

// Draws SVG with `rsvg-convert` and remembers what it drew: the same text is never drawn twice, in
// whichever build folder. Several threads and several builds may use one cache at a time.
class Renderer {
 public:
  explicit Renderer(std::filesystem::path cache);

  Image Draw(const Picture& picture) const;
  void ForgetUnused() const;  // what no build has asked for in a month

 private:
  Image DrawWithMargin(const Picture& picture) const;

  std::filesystem::path cache;
};
