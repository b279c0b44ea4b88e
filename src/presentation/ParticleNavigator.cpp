#include "presentation/ParticleNavigator.h"

#include <algorithm>

#include "engine/App.h"
#include "engine/Particles.h"
#include "engine/Random.h"
#include "engine/Tween.h"

DESCRIBE(ParticleNavigator, delay, maxDelay, minTransformTime, maxTransformTime, minChangeTime,
    maxChangeTime, smoothFactor, spreadFactor)

void ParticleNavigator::OnEnable() {
  StopRoutines();
  SteerCO();
}

Routine ParticleNavigator::SteerCO() {
  const Ref<Particles> particles = Get<Particles>();
  Random& random = App::State<Random>();
  std::vector<Way> ways(particles->maximum);
  for (Way& way : ways) {
    way.delay = random.Between(0, maxDelay);
    way.transformTime = random.Between(minTransformTime, maxTransformTime);
    way.changeTime = random.Between(minChangeTime, maxChangeTime);
  }

  co_await Seconds(delay);
  for (float time = 0; time < maxDelay + maxTransformTime; time += App::Current().frameTime) {
    Steer(*particles, ways, time);
    co_await NextFrame();
  }
}

void ParticleNavigator::Steer(Particles& particles, std::vector<Way>& ways, float time) const {
  const std::span<Particle> slots = particles.Slots();
  for (size_t i = 0; i < std::min(slots.size(), ways.size()); ++i) {
    Particle& particle = slots[i];
    Way& way = ways[i];
    if (!particle.IsAlive() || time < way.delay) continue;
    if (!way.hasBegun) {
      way.hasBegun = true;
      way.start = particle.position;
      way.startControl = particle.position + particle.velocity * (smoothFactor / 60);
    }
    const float onWay = time - way.delay;
    if (onWay >= way.transformTime) {
      particle.age = particle.lifetime;  // it has arrived
      continue;
    }
    const Vec3 endControl = middle2 + Vec3((way.start.x - destination.x) * spreadFactor, 0, 0);
    const Bezier path{way.start, way.startControl, endControl, destination};
    const float change = way.changeTime > 0 ? std::min(1.0f, onWay / way.changeTime) : 1;
    particle.position = glm::mix(particle.position, path.At(onWay / way.transformTime), change);
    particle.velocity *= 1 - change;
  }
}
