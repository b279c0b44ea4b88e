/*
 * Steers the particles of the first system onto Bezier curves and copies their places to the other
 * systems. Enabling it starts SteerCO, which waits out the free flight, then calls Steer and
 * FollowTheFirst once a frame. The destination and middle2 are read anew each time, so they may
 * change during the flight.
 */
#include "presentation/ParticleNavigator.h"

#include <algorithm>
#include <stdexcept>

#include "engine/Animator.h"
#include "engine/App.h"
#include "engine/Particles.h"
#include "engine/Random.h"
#include "engine/Tween.h"

DESCRIBE(ParticleNavigator, delay, maxDelay, minTransformTime, maxTransformTime, minChangeTime,
    maxChangeTime, smoothFactor, spreadFactor, targetRotation, others, particleSystems, animator)

void ParticleNavigator::Validate() const {
  if (particleSystems.empty()) throw std::runtime_error("There are no particles to lead");
  if (animator) animator->NeedsTriggers({"Idle"});
}

void ParticleNavigator::OnEnable() {
  StopRoutines();
  // With the seed of the first system the followers make like particles in like slots, which lets
  // FollowTheFirst pair them by index.
  for (const Ref<Particles>& follower : std::span(particleSystems).subspan(1)) {
    follower->seed = particleSystems[0]->SeedInUse();
    follower->Restart();
  }
  SteerCO();
}

// A factor of 2 lets the delays and the curves pass in half the time.
float ParticleNavigator::Elapsed() const { return App::Current().frameTime * speedFactor; }

Routine ParticleNavigator::SteerCO() {
  Particles& particles = *particleSystems[0];
  Random& random = App::State<Random>();
  std::vector<Way> ways(particles.maximum);
  for (Way& way : ways) {
    way.delay = random.Between(0, maxDelay);
    way.transformTime = random.Between(minTransformTime, maxTransformTime);
    way.changeTime = random.Between(minChangeTime, maxChangeTime);
  }
  isFinished = false;
  speedFactor = 1;

  for (float time = 0; time < delay; time += Elapsed()) {
    FollowTheFirst();
    co_await NextFrame();
  }
  // No way has a longer delay or curve than these two maxima, so the slowest particle has its full
  // time.
  for (float time = 0; time < maxDelay + maxTransformTime; time += Elapsed()) {
    Steer(particles, ways, time);
    FollowTheFirst();
    co_await NextFrame();
  }
  isFinished = true;
  while (!std::ranges::all_of(others, &ParticleNavigator::isFinished)) co_await NextFrame();
  if (animator) animator->Trigger("Idle");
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
      // The control point lies on the line of free flight, so the curve leaves without a kink: at
      // a smoothFactor of 30 it is half a second ahead.
      way.startControl = particle.position + particle.velocity * (smoothFactor / 60);
      way.startRotation = FromEuler(particle.angles);
    }
    const float onWay = time - way.delay;
    if (onWay >= way.transformTime) {
      particle.age = particle.lifetime;  // it has arrived
      continue;
    }
    const float part = onWay / way.transformTime;
    // With a changeTime of 0.5, a particle 0.25 seconds on its way is moved half of the distance
    // to its curve. A changeTime of 0 puts it there at once and avoids the division.
    const float change = way.changeTime > 0 ? std::min(1.0f, onWay / way.changeTime) : 1;
    // Starts that differ in x keep apart: from x 3 to a destination at x 1 the control point lies
    // 2 beside middle2, at a spreadFactor of 1.
    const Vec3 endControl = middle2 + Vec3((way.start.x - destination.x) * spreadFactor, 0, 0);
    const Bezier path{way.start, way.startControl, endControl, destination};
    particle.position = glm::mix(particle.position, path.At(part), change);
    particle.velocity *= 1 - change;
    const Quat turned = glm::slerp(way.startRotation, FromEuler(targetRotation), part);
    particle.angles = ToEuler(glm::slerp(FromEuler(particle.angles), turned, change));
  }
}

void ParticleNavigator::FollowTheFirst() const {
  const std::span<const Particle> led = std::as_const(*particleSystems[0]).Slots();
  for (const Ref<Particles>& follower : std::span(particleSystems).subspan(1)) {
    const std::span<Particle> slots = follower->Slots();
    for (size_t i = 0; i < std::min(led.size(), slots.size()); ++i) {
      slots[i].position = led[i].position;
      if (!led[i].IsAlive()) slots[i].age = slots[i].lifetime;
    }
  }
}
