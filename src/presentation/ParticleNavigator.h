#pragma once

#include <vector>

#include "engine/Component.h"
#include "engine/Routine.h"

class Particles;

// Leads the particles beside it to a place, whenever it is switched on. They fly freely at first;
// then each turns onto a curve of its own, and is gone where that ends.
class ParticleNavigator : public Component {
  COMPONENT(ParticleNavigator, Component)

 public:
  Vec3 destination{0};
  Vec3 middle2{0};  // the curves pass near it

  // Seconds
  float delay = 1;                                   // for which all fly freely
  float maxDelay = 1;                                // and some up to that much longer
  float minTransformTime = 1, maxTransformTime = 2;  // on the curve
  float minChangeTime = 0, maxChangeTime = 1;        // until a particle is wholly on its curve

  float smoothFactor = 30;  // how far the first way goes on
  float spreadFactor = 1;   // how far the curves lie apart

 private:
  // What chance has given a particle, and where it began to turn.
  struct Way {
    float delay, transformTime, changeTime;
    bool hasBegun = false;
    Vec3 start{0}, startControl{0};
  };

  void OnEnable() override;
  Routine SteerCO();
  void Steer(Particles& particles, std::vector<Way>& ways, float time) const;
};
