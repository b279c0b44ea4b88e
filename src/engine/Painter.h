#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "engine/DrawList.h"
#include "engine/Pixels.h"

// Fills the pixels of a frame where there is no graphics card. It knows pictures, letters and plain
// colours, which nearly every frame is made of, and takes a third of the time that OpenGL's own
// stand-in for a card needs.
class Painter {
 public:
  Painter();
  ~Painter();

  // Whether there is nothing else in it, like a material or a mask.
  static bool Knows(const DrawList& list);

  // In these areas alone (left, top, right, bottom), over this colour or else over what is there.
  // Each batch of the list has a texture.
  void Paint(const DrawList& list, std::span<const TexturePixels* const> textures,
      std::span<const glm::ivec4> areas, std::optional<Color> ground, Pixels& frame);

 private:
  struct Shape;
  class Band;
  class Crew;

  // What the batch draws becomes shapes on a frame of this size.
  void Add(
      const DrawList& list, const DrawList::Batch& batch, const TexturePixels& texture, Vec2 size);

  std::vector<Shape> shapes_;
  std::unique_ptr<Crew> crew_;
};
