/*
 * Keeps a pool of particles that fly in the world and draws the living ones as billboards.
 * LateUpdate cuts the frame's time into short steps. In each, Simulate moves the living, and then,
 * while playing, Emit works out how many are due and fills free slots through Add and Begin.
 * Chance comes from one generator that Play seeds, so a seed other than 0 starts the same sequence
 * again.
 */
#include "engine/Particles.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

#include "engine/App.h"
#include "engine/DrawList.h"

DESCRIBE(Particles, seed, pictures, duration, loop, playsAtStart, realTime, maximum, rate, bursts,
    shapeOn, shape, shapeScale, lifetime, speed, direction, spread, size, angle, spin, tumbles,
    colors, gravity, drag, sizeOverLife, alphaOverLife, Play, Stop, Clear, Restart)

void Read(Reader& reader, Range& range) {
  const auto number = [](Reader& item, void* to) { Read(item, *static_cast<float*>(to)); };
  if (!IsList(reader)) {
    Read(reader, range.low);
    range.high = range.low;
    return;
  }
  if (ListSize(reader) != 2) Fail(reader, "needs a number or [least, most]");
  ReadItem(reader, 0, &range.low, number);
  ReadItem(reader, 1, &range.high, number);
}

void Write(Writer& writer, const Range& range) { Write(writer, Vec2(range.low, range.high)); }

// ---- What others call

void Particles::Play() {
  if (playing_) return;
  playing_ = true;
  time_ = unborn_ = 0;
  seedInUse_ = seed;
  if (seed == 0) seedInUse_ = 1 + App::State<Random>().Below(std::numeric_limits<int>::max());
  random_ = Random(static_cast<uint64_t>(seedInUse_));
}

// Ends only the births: the living fly on, since Advance simulates them whether or not it plays.
void Particles::Stop() { playing_ = false; }

void Particles::Clear() { slots_.assign(maximum, {}); }

void Particles::Restart() {
  Stop();
  Clear();
  Play();
}

bool Particles::HasLiving() const { return std::ranges::any_of(slots_, &Particle::IsAlive); }

float Particles::SizeOf(const Particle& particle) const {
  if (sizeOverLife.IsEmpty()) return particle.size;
  // The curve is read at the share of life that has passed: an age of 0.5 in a lifetime of 2 reads
  // it at 0.25.
  return particle.size * sizeOverLife.At(particle.age / particle.lifetime);
}

Color Particles::ColorOf(const Particle& particle) const {
  Color now = particle.color;
  if (!alphaOverLife.IsEmpty()) now.a *= alphaOverLife.At(particle.age / particle.lifetime);
  return now;
}

// ---- Their life

void Particles::OnCreate() { slots_.resize(maximum); }

void Particles::OnEnable() {
  if (playsAtStart) Restart();
}

void Particles::LateUpdate() {
  const App& app = App::Current();
  Advance(realTime ? app.realFrameTime : app.frameTime);
}

void Particles::Advance(float seconds) {
  constexpr float longestStep = 0.05f;
  // 0.12 seconds become steps of 0.05, 0.05 and 0.02. Births come after the moving, so new
  // particles are first drawn where they began if no further step follows.
  for (; seconds > 0; seconds -= longestStep) {
    const float step = std::min(seconds, longestStep);
    Simulate(step);
    if (playing_) Emit(step);
  }
}

void Particles::Simulate(float seconds) {
  const Vec3 fall = gravity * Owner().WorldScale() * seconds;
  // Drag is the share of speed lost in a second, however finely it is cut: with 0.2, twenty steps
  // of 0.05 leave 0.8. From 1 on, nothing is kept.
  const float kept = std::pow(std::max(1 - drag, 0.0f), seconds);
  for (Particle& particle : slots_) {
    if (!particle.IsAlive()) continue;
    particle.age += seconds;
    particle.velocity = (particle.velocity + fall) * kept;
    particle.position += particle.velocity * seconds;
    particle.angles += particle.spin * seconds;
  }
}

void Particles::Emit(float seconds) {
  const float before = time_;
  time_ += seconds;
  for (const Vec2& burst : bursts) {
    // A step reaches from before up to, but not including, time_, so no burst falls into two steps
    // of a round. Those set earlier than 0 come with the first step.
    const bool isDue = burst.x < time_ && (burst.x >= before || (before == 0 && burst.x <= 0));
    if (isDue && burst.x <= duration) Add(static_cast<int>(burst.y));
  }
  // Only time within the duration counts, and the fraction is carried on: a rate of 30 gives 1.5
  // in 0.05 seconds, so one is born now and two in the next step.
  unborn_ += rate * std::min(seconds, std::max(duration - before, 0.0f));
  const float born = std::floor(unborn_);
  unborn_ -= born;
  Add(static_cast<int>(born));

  if (time_ < duration) return;
  // Exactly 0 and not what the step had left over, so that bursts at 0 are due again in the next
  // round.
  time_ = 0;
  if (!loop) Stop();
}

void Particles::Add(int count) {
  // Follows a maximum that has changed; a smaller one cuts off the last slots. When no slot is
  // free, the rest of the count is dropped.
  slots_.resize(maximum);
  for (Particle& slot : slots_) {
    if (count <= 0) return;
    if (slot.IsAlive()) continue;
    Begin(slot);
    --count;
  }
}

void Particles::Begin(Particle& particle) {
  const auto any = [this](Range range) { return random_.Between(range.low, range.high); };
  const auto anySide = [this] { return random_.Between(-1, 1); };
  const SceneObject& object = Owner();
  const Vec3 objectScale = object.WorldScale();
  const Quat objectRotation = object.WorldRotation();

  Vec3 place(anySide(), anySide(), anySide());
  if (shape == Shape::Ellipsoid && place != Vec3(0)) {
    // From the cube to the ball: each shell of the one becomes a shell of the other.
    const Vec3 sides = glm::abs(place);
    place *= std::max({sides.x, sides.y, sides.z}) / glm::length(place);
  }
  const float way = glm::radians(direction + spread * anySide());

  particle = {};
  // The sides run from -1 to 1, so with the half, shapeScale gives full widths.
  particle.position = object.ToWorld(shapeOn ? place * shapeScale * 0.5f : Vec3(0));
  particle.velocity =
      objectRotation * (Vec3(std::cos(way), std::sin(way), 0) * any(speed) * objectScale);
  particle.angles = {0, 0, any(angle)};
  particle.spin = {0, 0, any(spin)};
  if (tumbles) {
    particle.angles.x = random_.Between(0, 360);
    particle.angles.y = random_.Between(0, 360);
    particle.spin.x = any(spin);
    particle.spin.y = any(spin);
  }
  particle.size = any(size) * std::abs(objectScale.x);
  particle.lifetime = any(lifetime);
  if (!colors.empty()) particle.color = colors[random_.Below(static_cast<int>(colors.size()))];
  if (!pictures.empty()) particle.picture = random_.Below(static_cast<int>(pictures.size()));
}

// ---- Their looks

void Particles::Draw(DrawList& list) {
  if (pictures.empty()) return;
  const Mat4 objectMatrix = std::exchange(list.matrix, Mat4(1));  // they fly in the world
  for (const Particle& particle : slots_) {
    if (!particle.IsAlive()) continue;
    const Picture& picture = *pictures[particle.picture];
    const Vec2 page = picture.Size();
    // The longer side gets the particle's size: a picture of 200 by 100 with size 1 becomes 1 by
    // 0.5.
    const Vec2 size = page * (SizeOf(particle) / std::max(page.x, page.y));
    list.AddBillboard(picture, {particle.position, size, particle.angles, ColorOf(particle)});
  }
  list.matrix = objectMatrix;
}
