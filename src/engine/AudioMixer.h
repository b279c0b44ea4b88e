#pragma once

#include <map>
#include <string>
#include <string_view>

#include "engine/Content.h"

class AudioMixer;

// One group of a mixer. Content writes it "Audio/Mixers/Mixer:Effects".
struct AudioMixerGroup {
  Ref<AudioMixer> mixer;
  std::string name;

  float Gain() const;  // what a sample is multiplied with; 1 for a sound without a group
  explicit operator bool() const { return static_cast<bool>(mixer); }
  friend bool operator==(const AudioMixerGroup&, const AudioMixerGroup&) = default;
};
void Read(Reader&, AudioMixerGroup&);
void Write(Writer&, const AudioMixerGroup&);

// How loud the kinds of sounds are against each other.
class AudioMixer : public Asset {
  COMPONENT(AudioMixer, Asset)

 public:
  // The first whose name holds the text, or an empty one.
  AudioMixerGroup FindGroup(std::string_view text);

  std::map<std::string, float> groups;  // their names and decibels
  float mainVolume = 0;                 // decibels, on top of each group's; -80 is silence
};
