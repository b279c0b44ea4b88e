/*
 * Offsets the camera from its stored rest by Perlin noise scaled with the trauma. SetTrauma starts
 * ShakeCO, or just changes the value that a running one reads. Once the trauma is spent, the
 * routine leads the camera back and sets the exact rest.
 */
#include "presentation/PerlinCamShake.h"

#include <algorithm>
#include <cmath>
#include <glm/gtc/noise.hpp>

#include "engine/Random.h"

DESCRIBE(PerlinCamShake, _frequency, _translationMasterMagnitude, _translateAxisX, _translateAxisY,
    _translateAxisZ, _translateAxisXMultiplier, _translateAxisYMultiplier,
    _translateAxisZMultiplier, _rotationMasterMagnitude, _rotateAxisX, _rotateAxisY, _rotateAxisZ,
    _rotateAxisXMultiplier, _rotateAxisYMultiplier, _rotateAxisZMultiplier, _decay, _trauma)

void PerlinCamShake::OnCreate() {
  _originalCamPosition = Owner().position;
  _originalCamRotation = Owner().rotation;
}

void PerlinCamShake::OnStart() { OnNewTrauma(_trauma); }

void PerlinCamShake::OnDisable() {
  // Rest also clears the running flag, without which later trauma could not start a new shake.
  if (_shakeJobRunning) Rest();
}

void PerlinCamShake::OnNewTrauma(float value) {
  _trauma = std::clamp(value, 0.0f, 1.0f);
  const bool canShake = Reach() != Vec3(0) || Turn() != Vec3(0);
  if (_trauma > 0 && !_shakeJobRunning && canShake) ShakeCO();
}

// A negative multiplier counts as 0, like an axis that is off.
static float Amount(bool isOn, float multiplier) { return isOn ? std::max(multiplier, 0.0f) : 0; }

Vec3 PerlinCamShake::Reach() const {
  return std::max(_translationMasterMagnitude, 0.0f) *
         Vec3(Amount(_translateAxisX, _translateAxisXMultiplier),
             Amount(_translateAxisY, _translateAxisYMultiplier),
             Amount(_translateAxisZ, _translateAxisZMultiplier));
}

Vec3 PerlinCamShake::Turn() const {
  return std::max(_rotationMasterMagnitude, 0.0f) *
         Vec3(Amount(_rotateAxisX, _rotateAxisXMultiplier),
             Amount(_rotateAxisY, _rotateAxisYMultiplier),
             Amount(_rotateAxisZ, _rotateAxisZMultiplier));
}

Routine PerlinCamShake::ShakeCO() {
  _shakeJobRunning = true;
  // A random start on the noise makes one shake differ from the next.
  _sharedSamplingPoint = App::State<Random>().Between(0, 1000);
  constexpr float calm = 1e-4f;
  while (_trauma > calm || !IsAtRest()) {
    if (_trauma > calm) {
      Shake();
    } else {
      GoTowardsRest();
    }
    co_await NextFrame();
  }
  Rest();
}

void PerlinCamShake::Shake() {
  const float seconds = App::Current().frameTime;
  // Weaker trauma also shakes more slowly: at a frequency of 30 the point moves 30 a second at
  // trauma 1, about 24 at 0.5.
  _sharedSamplingPoint += seconds * std::pow(_trauma, 0.3f) * _frequency;
  // Each axis walks over a part of the noise of its own.
  const auto noise = [this](float x, float y, float z) {
    return Vec3(glm::perlin(Vec2(x, _sharedSamplingPoint)),
        glm::perlin(Vec2(y, _sharedSamplingPoint)), glm::perlin(Vec2(z, _sharedSamplingPoint)));
  };
  // Place and turn are reckoned from the rest, not from the last frame, so offsets don't add up.
  Owner().position = _originalCamPosition + Reach() * noise(100, 200, 300) * _trauma;
  Owner().rotation = FromEuler(Turn() * noise(400, 500, 600) * _trauma) * _originalCamRotation;
  // The added 0.3 keeps the fall from dying out near 0: at a decay of 2 trauma falls by 2.6 a
  // second at 1, and still by 0.6 close to 0.
  _trauma = std::clamp(_trauma - seconds * _decay * (_trauma + 0.3f), 0.0f, 1.0f);
}

bool PerlinCamShake::IsAtRest() const {
  const Vec3 distance = glm::abs(Owner().position - _originalCamPosition);
  // Goes by the position alone; what is left of the turn is set by Rest when the loop ends.
  return std::max({distance.x, distance.y, distance.z}) <= 0.001f;
}

void PerlinCamShake::GoTowardsRest() {
  const float seconds = App::Current().frameTime;
  const Vec3 way = _originalCamPosition - Owner().position;
  const float reach = _translationMasterMagnitude * seconds;
  // ShakeCO comes here only while the camera is off its place, so the length is above 0. The limit
  // of 1 prevents overshooting.
  Owner().position += way * std::min(1.0f, reach / glm::length(way));

  // A quaternion and its negative are the same turn, hence the absolute value. Rounding may lift
  // it above 1, where acos has no result.
  const float closeness = std::abs(glm::dot(Owner().rotation, _originalCamRotation));
  const float turn = glm::degrees(2 * std::acos(std::min(closeness, 1.0f)));
  const float part = turn > 0 ? std::min(1.0f, _rotationMasterMagnitude * seconds / turn) : 1;
  Owner().rotation = glm::slerp(Owner().rotation, _originalCamRotation, part);
}

void PerlinCamShake::Rest() {
  Owner().position = _originalCamPosition;
  Owner().rotation = _originalCamRotation;
  _shakeJobRunning = false;
}
