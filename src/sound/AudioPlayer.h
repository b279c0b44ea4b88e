/*
 * A component that plays one sound effect at a time and answers for the clip that its source
 * holds.
 */
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/AudioSource.h"

class AudioManager;
class Routine;
class RoutineLife;

// One voice of the AudioManager's sound effects, beside the source that it plays on.
class AudioPlayer : public Component {
  COMPONENT(AudioPlayer, Component)

 public:
  void Play(Ref<AudioClip> sound, float volume, AudioMixerGroup audioMixerGroup, bool loop,
      float pitch = 1);
  void ForceStop();
  void ResetLooping();

  bool IsPlaying() const;
  bool HasClip(std::string_view key) const;
  Ref<AudioClip> GetClip() const;
  float GetTime() const;

 private:
  void OnCreate() override;
  Routine WaitForEndCO();
  void LeaveQueue();

  Ref<AudioSource> audioSource;
  Ref<AudioManager> audioManager;
  // Waits for the end of the current sound. Null until the first Play, and kept when the routine
  // is over, so Play may stop one that has already finished.
  std::shared_ptr<RoutineLife> watch;
};
