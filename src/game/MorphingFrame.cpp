/*
 * Dresses the frame to suit the way its card changes, or destroys it when the card has no such
 * variation. Init only switches arrows on, never off, so it counts on them being hidden
 * beforehand.
 */
#include "game/MorphingFrame.h"

#include "engine/Sprite.h"
#include "game/BoardCard.h"
#include "presentation/ScrollingTextureMaterialController.h"

DESCRIBE(MorphingFrame, changerSprite, morpherSprite, redArrowSprite, blackArrowSprite, frame,
    morphArrowUp, morphArrowDown, morphArrowBlack, morphArrowRed, scrollController)

void MorphingFrame::Init(const BoardCard& boardCard) {
  Owner().SetActive(true);
  const auto showArrow = [&](Sprite& arrow) {
    arrow.Owner().SetActive(true);
    // Relies on the order of CardColor: the red suits come first and end with Diamonds.
    arrow.picture =
        boardCard.cardValues.color <= CardColor::Diamonds ? redArrowSprite : blackArrowSprite;
    frame->picture = changerSprite;
  };
  switch (boardCard.normalCardVariation) {
    // The whole object is destroyed, not hidden, so it can't be set up again afterwards.
    case NormalCardVariationType::None: return Disable();
    case NormalCardVariationType::ChangingCharger: return showArrow(*morphArrowUp);
    case NormalCardVariationType::ChangingDischarger: return showArrow(*morphArrowDown);
    case NormalCardVariationType::Morphing:
      morphArrowBlack->SetActive(true);
      morphArrowRed->SetActive(true);
      frame->picture = morpherSprite;
  }
}

void MorphingFrame::ScrollBlend() { scrollController->ScrollTexture(); }
void MorphingFrame::Disable() { Owner().Destroy(); }
