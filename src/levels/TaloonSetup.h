#pragma once

#include "engine/Content.h"

// How the cards of the talon lie.
class TaloonSetup : public Asset {
  COMPONENT(TaloonSetup, Asset)

 public:
  Vec3 offset{0};  // from a card to the one above it
};
