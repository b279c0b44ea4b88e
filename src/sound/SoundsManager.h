#pragma once

#include <vector>

#include "engine/AudioSource.h"
#include "framework/Manager.h"

struct Sound;

// Audio sources on one object, used again and again. There are as many as ever played at once.
class SoundsQueue {
 public:
  void InitializeWith(SceneObject& parent);  // takes the sources that it has already
  AudioSource& RegisterNewSourceToPlay();    // switched on; the caller starts it at once
  void UnregisterNonPlayingSources();
  bool IsPlayingClip(const AudioClip& clip) const;

 private:
  void Free(AudioSource& source);

  Ref<SceneObject> parent;
  std::vector<Ref<AudioSource>> unusedSources;  // the one freed last is taken next
  std::vector<Ref<AudioSource>> playingSources;
};

// Plays the sounds of the common widgets. It has a switch of its own, which silences everything.
class SoundsManager : public Manager {
  COMPONENT(SoundsManager, Manager)

 public:
  static constexpr const char* KEY_SOUND_ENABLED = "settings.sounds.enabled";

  void Init() override;

  void PlaySound(const Sound& config);
  bool IsPlayingClip(const AudioClip& clip) const { return soundsQueue.IsPlayingClip(clip); }

  bool soundEnabled() const;
  void SetSoundEnabled(bool enabled);  // also for the next start of the game

  Ref<AudioMixer> mixer;
  AudioMixerGroup masterMixerGroup;

 private:
  void FixedUpdate() override;

  SoundsQueue soundsQueue;
};
