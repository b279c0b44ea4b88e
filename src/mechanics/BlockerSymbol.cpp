/*
 * Shows one wanted card as two layered pictures and animates between them. Init must pick the
 * pictures, after which Show and Hide only fire triggers on the Animator.
 */
#include "mechanics/BlockerSymbol.h"

#include <stdexcept>

#include "engine/Animator.h"
#include "engine/Particles.h"
#include "engine/Sprite.h"

DESCRIBE(BlockerSymbol, explosionEffect, symbolEmptyRenderer, symbolFullRenderer, spritesEmpty,
    spritesFull, PlayExplosion)
OPTIONAL(BlockerSymbol, explosionEffect)

void BlockerSymbol::Validate() const {
  // Both lists must be equally long, since Init uses one index for the two of them.
  if (!symbolEmptyRenderer || !symbolFullRenderer || spritesEmpty.size() != spritesFull.size()) {
    throw std::runtime_error("A symbol needs an outline and a filling for each card");
  }
  Get<Animator>().NeedsTriggers({"Show", "Hide"});
}

void BlockerSymbol::Init(const Card& wanted) {
  // A colour takes precedence over a value. A wanted card whose colour is None and whose value has
  // the number 5 gets the sixth picture of each list, and at() throws if there is none.
  const size_t index = wanted.color != CardColor::None ? static_cast<size_t>(wanted.color)
                                                       : static_cast<size_t>(wanted.value);
  symbolEmptyRenderer->picture = spritesEmpty.at(index);
  symbolFullRenderer->picture = spritesFull.at(index);
}

void BlockerSymbol::Show() { Get<Animator>().Trigger("Show"); }
void BlockerSymbol::Hide() { Get<Animator>().Trigger("Hide"); }
void BlockerSymbol::PlayExplosion() {
  if (explosionEffect) explosionEffect->Restart();
}
