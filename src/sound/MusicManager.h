#pragma once

#include "framework/Manager.h"

class AudioSource;

// Lets the music beside it swell and fade away. Each ramp starts from the last target, not from the
// volume of the moment.
class MusicManager : public Manager {
  COMPONENT(MusicManager, Manager)

 public:
  void Init() override;

  void Play();
  void Stop();
  bool IsPlaying() const;

 private:
  void Update() override;
  void RampTo(float volume);

  float maxVolume = 0.234f;
  float volumeChangeDuration = 2.5f;  // seconds
  Ref<AudioSource> source;
  double volumeChangeStartTime = 0;
  float lastTargetVolume = 0, targetVolume = 0;
};
