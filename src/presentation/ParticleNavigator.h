#pragma once

#include <vector>

#include "engine/Component.h"
#include "engine/Routine.h"

class Animator;
class Particles;

// Leads particles to a place, whenever it is switched on. They fly freely at first; then each turns
// onto a curve of its own, and is gone where that ends.
class ParticleNavigator : public Component {
  COMPONENT(ParticleNavigator, Component)

 public:
  void ChangeAnimationSpeed(float factor) { speedFactor = factor; }  // of what flies now

  Vec3 destination{0};
  Vec3 middle2{0};         // the curves pass near it
  Vec3 targetRotation{0};  // with which they arrive, in degrees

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
    Quat startRotation{1, 0, 0, 0};
  };

  void Validate() const override;
  void OnEnable() override;
  Routine SteerCO();
  void Steer(Particles& particles, std::vector<Way>& ways, float time) const;
  void FollowTheFirst() const;
  float Elapsed() const;

  // The first is led. The others, which are like it but for their looks, lie on it.
  std::vector<Ref<Particles>> particleSystems;
  std::vector<Ref<ParticleNavigator>> others;  // end together with this one
  Ref<Animator> animator;                      // is told "Idle" when they have
  bool isFinished = true;
  float speedFactor = 1;
};
