#pragma once

#include "engine/Content.h"

// Pauses between cards that move one after the other, in seconds.
class TweenIntervalsConfig : public Asset {
  COMPONENT(TweenIntervalsConfig, Asset)

 public:
  float taloonStartInterval = 0.05f;  // talon cards that fly out
  float boardStartInterval = 0.05f;   // board cards that fly in
  float rewardInterval = 0.1f;
  // They grow shorter from card to card: most, least, and by how much.
  float talonEndMaxInterval = 0.4f, talonEndMinInterval = 0.12f, talonEndDeltaInterval = 0.04f;
  float scissorsMaxInterval = 0.4f, scissorsMinInterval = 0.12f, scissorsDeltaInterval = 0.04f;
};
