#pragma once

#include <memory>

#include "engine/WidgetGraphic.h"

class Texture;

// A texture on a canvas, for instance a downloaded picture or what a camera sees. Which part of it
// is stretched over the widget can be moved.
class RawImage : public WidgetGraphic {
  COMPONENT(RawImage, WidgetGraphic)

 public:
  RawImage() { catchesTaps = true; }

  void SetTexture(std::shared_ptr<Texture> to);
  void SetNativeSize();  // a unit a pixel
  void Draw(DrawList& list) override;

  Rect WholePlace() const;  // where all of the texture would lie, in the object's own space

  Ref<Picture> picture;   // as content names it
  Rect part{0, 0, 1, 1};  // 0 to 1 of the texture, from its lower left corner

 private:
  void OnAttach() override;

  std::unique_ptr<Picture> own_;  // of a texture that was set
};
