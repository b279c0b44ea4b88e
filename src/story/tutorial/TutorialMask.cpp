/*
 * Darkens the canvas around one hole with five rectangles that fade as a group. CreateMask works
 * out the rectangles, SetMasks lays one image on each, and Fade drives the shared alpha both when
 * the mask comes and when it goes, after which the object destroys itself.
 */
#include "story/tutorial/TutorialMask.h"

#include <algorithm>

#include "engine/CanvasGroup.h"
#include "engine/Image.h"
#include "engine/Tween.h"
#include "engine/Widget.h"

DESCRIBE(MaskOperator, maskImages)

std::array<Rect, 5> GenericTutorialMaskGenerator::CreateMask(
    Rect targetRect, Vec2 customSprite, Vec2 canvas) {
  constexpr float margin = 1.3f;  // the picture's edge is dark already
  const Vec2 center = targetRect.Center();
  const float shape = customSprite.y / customSprite.x;
  Vec2 size(targetRect.width, targetRect.height);
  // One side grows until the size has the picture's shape, so the target stays covered: 100 x 100
  // with a picture of 200 x 100 becomes 200 x 100, and 260 x 130 with the margin.
  if (size.y < shape * size.x) {
    size.y = shape * size.x;
  } else {
    size.x = size.y / shape;
  }
  size *= margin;

  const Vec2 from = center - size * 0.5f, to = center + size * 0.5f;
  // The strips below and above take the full width, those beside the hole only its height, so the
  // corners aren't darkened twice.
  return {{{from.x, from.y, size.x, size.y},
      {0, std::min(from.y, 0.0f), canvas.x, std::max(from.y, 1.0f)},
      {std::min(from.x, 0.0f), from.y, std::max(from.x, 1.0f), size.y},
      {to.x, from.y, std::max(canvas.x - to.x, 1.0f), size.y},
      {0, to.y, canvas.x, std::max(canvas.y - to.y, 1.0f)}}};
}

void MaskOperator::OnCreate() {
  constexpr float dark = 0.65f;
  Get<CanvasGroup>().alpha = 0;
  Fade(dark);
}

void MaskOperator::SetMasks(const Rect& hole, Ref<Picture> customSprite) {
  const auto pieces =
      GenericTutorialMaskGenerator::CreateMask(hole, customSprite->Size(), Get<Widget>().Size());
  maskImages.at(0)->SetPicture(customSprite);
  for (size_t i = 0; i < pieces.size(); ++i) {
    const Rect& piece = pieces[i];
    SceneObject& image = maskImages.at(i)->Owner();
    image.SetActive(piece.width > 0 && piece.height > 0);
    image.Get<Widget>().SetSize({piece.width, piece.height});
    image.Get<Widget>().SetAnchoredPosition(piece.Center());
  }
}

void MaskOperator::ResetAllAlphas() {
  // Taps pass at once, not only when the fade is over.
  Get<CanvasGroup>().blocksTaps = false;
  Fade(0, Do([this] { Owner().Destroy(); }));
}

void MaskOperator::Fade(float alpha, Action faded) {
  constexpr float seconds = 0.3f;
  CanvasGroup& group = Get<CanvasGroup>();
  // A fade that is still running would write the same alpha, so it is dropped; the new one starts
  // from the value reached.
  DropTweens(Owner());
  ChangeValue(Owner(), group.alpha, alpha, group.Do([&group](float now) { group.alpha = now; }),
      {.seconds = seconds}, std::move(faded));
}
