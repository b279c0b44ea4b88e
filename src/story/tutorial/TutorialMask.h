#pragma once

#include <array>
#include <vector>

#include "engine/Component.h"
#include "engine/Picture.h"

class CanvasGroup;
class Image;

// Where the pieces of a mask lie, in units of the canvas from its lower left corner: the hole's
// picture, then the dark below, left, right and above it.
struct GenericTutorialMaskGenerator {
  static std::array<Rect, 5> CreateMask(Rect targetRect, Vec2 customSprite, Vec2 canvas);
};

// The dark that a tutorial lays over everything but one thing. It comes softly, and goes by itself
// when it is told to.
class MaskOperator : public Component {
  COMPONENT(MaskOperator, Component)

 public:
  void SetMasks(const Rect& hole, Ref<Picture> customSprite);  // in units of the canvas
  void ResetAllAlphas();                                       // it fades, and is gone

 private:
  void OnCreate() override;
  void Fade(float alpha, Action faded = {});

  std::vector<Ref<Image>> maskImages;  // in the order of their pieces
};
