#pragma once

#include <memory>

#include "engine/Component.h"
#include "engine/Pixels.h"
#include "engine/Routine.h"

class Texture;

// Blurs a picture line by line over many frames, so that none of them waits for it.
class TextureBlur : public Component {
  COMPONENT(TextureBlur, Component)

 public:
  void FastBlur(Pixels image, int radius, int iterations);  // in pixels; 1 leaves it as it is
  const std::shared_ptr<Texture>& GetBluredTexture() const { return tex; }

  bool isBackgroundReady = false;

 private:
  Routine BlurCO(Pixels image, int radius, int iterations);

  std::shared_ptr<Texture> tex;
};
