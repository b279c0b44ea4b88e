#pragma once

#include <memory>

#include "engine/Graphic.h"

class Texture;

// A texture on a canvas, for instance a downloaded picture or what a camera sees. Which part of it
// is stretched over the widget can be moved.
class RawImage : public Graphic {
  COMPONENT(RawImage, Graphic)

 public:
  void SetTexture(std::shared_ptr<Texture> to);
  void SetNativeSize();
  void Draw(DrawList& list) override;

  Ref<Picture> picture;   // in place of a texture, as content names it
  Rect part{0, 0, 1, 1};  // 0 to 1 of the texture, from its lower left corner; beyond it, its edge
  bool catchesTaps = true;

 private:
  void OnAttach() override;

  std::shared_ptr<Texture> texture_;
};
