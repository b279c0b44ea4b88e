#pragma once

#include <vector>

#include "engine/AudioClip.h"
#include "engine/AudioMixer.h"
#include "engine/Component.h"

// Plays a clip. An object may have several.
//
// Its time is the App's real time, whether somebody hears it or not: the Speakers only follow. So
// two sources that start in the same step are at the same place ever after, and tests need no sound
// device.
class AudioSource : public Component {
  COMPONENT(AudioSource, Component)

 public:
  void Play();  // from the beginning, or on from where it was paused; not while switched off
  void Pause();
  void Stop();

  bool IsPlaying() const;
  float Time() const;  // seconds since the beginning of the clip; 0 when it doesn't play

  void SetLoop(bool on);  // switched off while it plays: the present round is the last

  float Gain() const;  // its volume with all that lies behind it

  Ref<AudioClip> clip;  // another one is heard from the next start on, and so is another pitch
  AudioMixerGroup group;
  float volume = 1;          // 0: silent, 1: as it was recorded
  float pitch = 1;           // 2: twice as fast, an octave higher
  float panStereo = 0;       // -1: left, 1: right. Clips with two channels stay as they are
  bool playOnAwake = false;  // by itself, before its first frame

 private:
  friend class Speakers;
  enum class State { Stopped, Playing, Paused };

  void OnEnable() override;
  void OnStart() override;
  void OnDisable() override;
  double Position() const;  // as if the clip had no end

  bool loop = false;
  State state_ = State::Stopped;
  Ref<AudioClip> playing_;
  int starts_ = 0;       // so far
  int heardStarts_ = 0;  // those that the Speakers have taken up
  double position_ = 0;  // at `since_`, or where it was paused
  double since_ = 0;     // on the App's real clock
  float startedPitch_ = 1;
};

// What hears all sources of an App.
struct AudioListener {
  float volume = 1;
  std::vector<Ref<AudioSource>> sources;  // those that are switched on
};
