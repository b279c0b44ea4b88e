#pragma once

#include <memory>

#include "engine/Component.h"
#include "engine/Material.h"

// Changes the picture when its camera has drawn: television lines, a vignette, a glow. It stands on
// the camera's object; several work one after the other. See docs/pictures.md.
class RenderPass : public Component {
  COMPONENT(RenderPass, Component)

 public:
  virtual bool IsNeutral() const { return false; }  // the picture stays as it is, at no cost

  // Draws the picture so far into the next one, which is of the same size.
  virtual void Draw(const std::shared_ptr<Texture>& frame, const std::shared_ptr<Texture>& result) {
  }
};

// Draws the whole of one texture over another through a material, which sees it as "_MainTex".
// Without a window nothing happens.
void DrawThrough(const Material& material, const std::shared_ptr<Texture>& from,
    const std::shared_ptr<Texture>& to);
