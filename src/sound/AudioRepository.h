#pragma once

#include <string>
#include <vector>

#include "engine/AudioClip.h"
#include "engine/AudioMixer.h"

// What a sound's key stands for.
struct AudioConfig {
  RECORD(AudioConfig)

  std::string key;
  Ref<AudioClip> clip;
  float volume = 1;
  AudioMixerGroup playingGroup;  // empty: the effects' own
  float randomizePitch = 0;      // how wide its pitches are spread: no two cards sound quite alike
};

// All sound effects that AudioManager::PlaySound knows.
class AudioRepository : public Asset {
  COMPONENT(AudioRepository, Asset)

 public:
  void Validate() const override;

  std::vector<AudioConfig> configs;
};
