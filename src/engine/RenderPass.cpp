/*
 * Hands the drawing of a whole texture on to the renderer that the Screen state names, if any.
 */
#include "engine/RenderPass.h"

#include "engine/App.h"
#include "engine/Renderer.h"
#include "engine/Screen.h"

DESCRIBE(RenderPass)

void DrawThrough(const Material& material, const std::shared_ptr<Texture>& from,
    const std::shared_ptr<Texture>& to) {
  if (Renderer* renderer = App::State<Screen>().renderer) {
    renderer->DrawThrough(material, from, to);
  }
}
