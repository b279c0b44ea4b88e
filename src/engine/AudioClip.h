#pragma once

#include <cstdint>
#include <vector>

#include "engine/Content.h"

class Files;

// A recording in content/sounds, by its name there without ".ogg": "effects/game_miss".
class AudioClip : public Asset {
  COMPONENT(AudioClip, Asset)

 public:
  static constexpr std::string_view folder = "sounds";
  static std::unique_ptr<AudioClip> Load(const std::string& name);  // throws when there is none
  static bool Exists(const std::string& name);

  float Length() const;  // in seconds; 0, and an error in the log, when the file is damaged

 private:
  mutable float length_ = -1;  // the file is opened when somebody asks
};

// A decoded recording.
struct AudioSamples {
  int channels = 0;             // 1 or 2
  int rate = 0;                 // a second
  std::vector<int16_t> values;  // left and right in turn

  // Throws a sentence when the file is missing or damaged. Any thread may call it.
  static AudioSamples Decode(const Files& files, const std::string& clipName);
};
