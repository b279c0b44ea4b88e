#pragma once

#include <span>
#include <vector>

#include "engine/Curve.h"
#include "engine/Graphic.h"
#include "engine/Random.h"

// One number, or two between which chance decides: 3 or [2, 4].
struct Range {
  float low = 0, high = 0;
};
void Read(Reader&, Range&);
void Write(Writer&, const Range&);

struct Particle {
  Vec3 position{0};  // in the world
  Vec3 velocity{0};
  Vec3 angles{0};               // degrees
  Vec3 spin{0};                 // degrees a second
  float size = 0;               // world units; at its birth
  Color color;                  // at its birth
  float age = 0, lifetime = 0;  // seconds
  int picture = 0;              // which one of the pictures it shows

  bool IsAlive() const { return age < lifetime; }
};

// Petals, sparks, drops. A particle keeps its slot as long as it lives, and a new one takes the
// first free slot: two of the same kind with equal seeds have equal particles in equal slots. All
// lengths and speeds are in the object's own units; what lives flies free in the world.
class Particles : public Graphic {
  COMPONENT(Particles, Graphic)

 public:
  void Draw(DrawList& list) override;

  void Play();                  // begins to emit, or goes on
  void Stop();                  // emits no more; what lives lives on
  void Clear();                 // nothing lives
  void Restart();               // all of it again from the start, with the same seed if one is set
  void Advance(float seconds);  // by hand

  bool IsPlaying() const { return playing_; }   // it emits
  int SeedInUse() const { return seedInUse_; }  // for others that are to emit the same
  bool HasLiving() const;

  // All slots, also the empty ones. What is written here counts: positions, angles, colours.
  std::span<Particle> Slots() { return slots_; }
  std::span<const Particle> Slots() const { return slots_; }

  // How a particle looks now.
  float SizeOf(const Particle& particle) const;
  Color ColorOf(const Particle& particle) const;

  std::vector<Ref<Picture>> pictures;  // one of them by chance

  float duration = 1;  // seconds of emission, of each round when it loops
  bool loop = false;
  int seed = 0;              // for the next start; 0: another one each time
  bool playsAtStart = true;  // whenever its object is switched on
  bool realTime = false;     // goes on while game time stands still
  int maximum = 100;         // living at the same time

  float rate = 0;            // particles a second
  std::vector<Vec2> bursts;  // [second, particles]

  // Where they begin, about the object: in a box or an ellipsoid of this size, or all on its pivot.
  enum class Shape { Ellipsoid, Box };
  bool shapeOn = true;
  Shape shape = Shape::Ellipsoid;
  Vec3 shapeScale{0};

  Range lifetime{1, 1};
  Range speed{1, 1};     // units a second
  float direction = 90;  // degrees about z, seen from the object; 90: up
  float spread = 30;     // degrees to both sides; 180: every way
  Range size{0.2f, 0.2f};
  Range angle, spin;                  // degrees, degrees a second, about z
  bool tumbles = false;               // turns about x and y as well, like paper
  std::vector<Color> colors;          // one of them by chance; white without any
  Vec3 gravity{0};                    // units per second squared
  float drag = 0;                     // the part of its speed that is lost in a second
  Curve sizeOverLife, alphaOverLife;  // factors, over 0 to 1; without keys: 1

 private:
  void OnCreate() override;
  void OnEnable() override;
  void LateUpdate() override;

  void Simulate(float seconds);
  void Emit(float seconds);
  void Add(int count);
  void Begin(Particle& particle);

  int seedInUse_ = 1;
  Random random_{1};
  std::vector<Particle> slots_;
  float time_ = 0;    // seconds since the start of this round
  float unborn_ = 0;  // what the rate has left over
  bool playing_ = false;
};
NAMES(Particles::Shape, Ellipsoid, Box)
