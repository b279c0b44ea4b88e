#include "engine/BlurredView.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/App.h"
#include "engine/Camera.h"
#include "engine/CanvasGroup.h"
#include "engine/RawImage.h"
#include "engine/Screen.h"
#include "engine/Texture.h"

DESCRIBE(BlurredView, popup, blur)

Ref<CanvasGroup> BlurredView::OutermostGroup() const {
  Ref<CanvasGroup> outermost;
  for (const SceneObject* above = &Owner(); above; above = above->Parent()) {
    if (CanvasGroup* group = above->Find<CanvasGroup>()) outermost = group;
  }
  return outermost;
}

void BlurredView::OnEnable() {
  const Screen& screen = App::State<Screen>();
  if (!screen.renderer) return;  // nobody sees it

  // Nothing that is out of focus needs more pixels.
  constexpr float height = 240;
  const int width = std::max(1, static_cast<int>(height * screen.Aspect()));
  if (!popup) popup = OutermostGroup();
  std::vector<std::pair<Ref<CanvasGroup>, float>> unseen = {{popup, popup->alpha}};
  for (const Ref<CanvasGroup>& group : FindAllInWorld<CanvasGroup>()) {
    if (group->isLeaving) unseen.push_back({group, group->alpha});
  }
  for (const auto& [group, alpha] : unseen) group->alpha = 0;
  const Pixels seen = Camera::Main().Photograph(width, static_cast<int>(height));
  for (const auto& [group, alpha] : unseen) group->alpha = alpha;

  constexpr float screenHeight = 720;  // art units
  const int radius = static_cast<int>(std::lround(blur * height / screenHeight));
  RawImage& view = Get<RawImage>();
  view.SetTexture(Texture::FromPixels(seen.Blurred(radius)));
  view.picture->opaque = true;  // what lies behind needn't be drawn
}
