#pragma once

#include "engine/AudioMixer.h"
#include "framework/Manager.h"

class SoundsManager;

// The main volume, and the group in which the common widgets sound.
class MixersManager : public Manager {
  COMPONENT(MixersManager, Manager)

 public:
  void Init() override;

  float mainVolume() const;  // in decibels; 0 is as loud as it was mixed
  void SetMainVolume(float decibels);
  bool mainMuted() const { return mainVolume() != 0; }
  void SetMainMuted(bool muted) { SetMainVolume(muted ? -80 : 0); }
  void MuteMain() { SetMainMuted(true); }
  void UnmuteMain() { SetMainMuted(false); }

  AudioMixerGroup uiMixerGroup;

 private:
  Ref<SoundsManager> manager;
};
