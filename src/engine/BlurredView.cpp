/*
 * When enabled, photographs what the main camera sees without the popup, blurs it and puts it on
 * the RawImage. For the photograph the alphas of some CanvasGroups are changed, and put back
 * afterwards.
 */
#include "engine/BlurredView.h"

#include <algorithm>
#include <cmath>
#include <ranges>
#include <utility>
#include <vector>

#include "engine/App.h"
#include "engine/Camera.h"
#include "engine/CanvasGroup.h"
#include "engine/RawImage.h"
#include "engine/Screen.h"
#include "engine/Texture.h"

DESCRIBE(BlurredView, popup, blur)
OPTIONAL(BlurredView, popup)

static Ref<CanvasGroup> OutermostGroup(const SceneObject& object) {
  Ref<CanvasGroup> outermost;
  for (const SceneObject* above = &object; above; above = above->Parent()) {
    // The walk goes on to the root, so the last group found is the outermost.
    if (CanvasGroup* group = above->Find<CanvasGroup>()) outermost = group;
  }
  return outermost;
}

// What comes is there already, and what leaves has gone.
static Pixels PhotographWithout(CanvasGroup& popup, int height) {
  std::vector<std::pair<Ref<CanvasGroup>, float>> changed;
  const auto show = [&changed](Ref<CanvasGroup> group, float alpha) {
    changed.push_back({group, std::exchange(group->alpha, alpha)});
  };
  for (const Ref<CanvasGroup>& group : FindAllInWorld<CanvasGroup>()) {
    if (group->isLeaving) show(group, 0);
    if (group->isGround) show(group, 1);
  }
  show(popup, 0);
  const float width = static_cast<float>(height) * App::State<Screen>().Aspect();
  Pixels seen = Camera::Main().Photograph(std::max(1, static_cast<int>(width)), height);
  // Backwards, because a group may have been changed twice: one that went from 0.5 to 0 and then
  // to 1 gets 0 back first and 0.5 last.
  for (const auto& [group, alpha] : std::views::reverse(changed)) group->alpha = alpha;
  return seen;
}

Pixels BlurredView::PhotographBehind(const SceneObject& object, int height) {
  // The object, or one above it, must have a CanvasGroup.
  return PhotographWithout(*OutermostGroup(object), height);
}

void BlurredView::OnEnable() {
  if (!App::State<Screen>().renderer) return;  // nobody sees it

  constexpr int height = 240;          // nothing that is out of focus needs more pixels
  constexpr float screenHeight = 720;  // art units
  if (!popup) popup = OutermostGroup(Owner());
  const Pixels seen = PhotographWithout(*popup, height);
  // From art units to pixels of the small picture: a blur of 6 becomes 6 * 240 / 720 = 2.
  const int radius = static_cast<int>(std::lround(blur * height / screenHeight));
  RawImage& view = Get<RawImage>();
  view.SetTexture(Texture::FromPixels(seen.Blurred(radius)));
  view.picture->opaque = true;  // what lies behind needn't be drawn
}
