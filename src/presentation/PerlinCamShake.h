#pragma once

#include "engine/Routine.h"

// Shakes the camera that it stands on: the more trauma, the harder. Trauma fades by itself; then
// the camera goes back to its rest.
class PerlinCamShake : public Component {
  COMPONENT(PerlinCamShake, Component)

 public:
  float Trauma() const { return _trauma; }
  void SetTrauma(float trauma) { OnNewTrauma(trauma); }  // 0 to 1

 private:
  void OnCreate() override;
  void OnStart() override;
  void OnDisable() override;

  void OnNewTrauma(float value);
  Vec3 Reach() const;  // the farthest that it may leave its rest, in world units
  Vec3 Turn() const;   // and in degrees
  Routine ShakeCO();
  void Shake();
  bool IsAtRest() const;
  void GoTowardsRest();
  void Rest();

  float _frequency = 30;
  float _translationMasterMagnitude = 1;  // world units
  bool _translateAxisX = true, _translateAxisY = true, _translateAxisZ = false;
  float _translateAxisXMultiplier = 1, _translateAxisYMultiplier = 1, _translateAxisZMultiplier = 1;
  float _rotationMasterMagnitude = 15;  // degrees
  bool _rotateAxisX = true, _rotateAxisY = true, _rotateAxisZ = true;
  float _rotateAxisXMultiplier = 1, _rotateAxisYMultiplier = 1, _rotateAxisZMultiplier = 1;
  float _decay = 2;
  float _trauma = 0;

  Vec3 _originalCamPosition{0};
  Quat _originalCamRotation{1, 0, 0, 0};
  bool _shakeJobRunning = false;
  float _sharedSamplingPoint = 0;
};
