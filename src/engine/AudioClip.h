#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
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

// Decodes a recording piece by piece, for those that are too long to lie in memory as a whole. Any
// thread may use one. Throws a sentence when the file is missing or damaged.
class AudioReader {
 public:
  AudioReader(const Files& files, const std::string& clipName);
  ~AudioReader();

  void GoTo(double seconds);
  size_t Read(std::span<int16_t> values);  // how many there were; 0 at the end
  double Length();                         // in seconds

  int channels = 0;  // 1 or 2; their values come in turn
  int rate = 0;      // a second

 private:
  struct Vorbis;
  std::unique_ptr<Vorbis> vorbis_;
};

// A decoded recording.
struct AudioSamples {
  int channels = 0;             // 1 or 2
  int rate = 0;                 // a second
  std::vector<int16_t> values;  // left and right in turn

  // Throws a sentence when the file is missing or damaged. Any thread may call it.
  static AudioSamples Decode(const Files& files, const std::string& clipName);
};
