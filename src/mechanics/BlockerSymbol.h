#pragma once

#include "engine/Component.h"
#include "engine/Picture.h"
#include "levels/deal/Card.h"

class Particles;
class Sprite;

// A card that a blocker waits for: an outline, which is filled when it has come.
class BlockerSymbol : public Component {
  COMPONENT(BlockerSymbol, Component)

 public:
  void Init(const Card& wanted);  // its suit, or without one its value
  void Show();                    // it has come
  void Hide();                    // it was taken back
  void PlayExplosion();           // called by the clip

 private:
  void Validate() const override;

  Ref<Particles> explosionEffect;
  Ref<Sprite> symbolEmptyRenderer, symbolFullRenderer;
  std::vector<Ref<Picture>> spritesEmpty, spritesFull;  // by suit, or by value
};
