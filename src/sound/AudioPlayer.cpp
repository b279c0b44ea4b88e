/*
 * Plays one sound effect at a time on the audio source beside it and keeps the manager's queue of
 * playing voices in step. Play enters the queue, and a routine looks at the source every frame
 * until it falls silent, then leaves the queue and drops the clip.
 */
#include "sound/AudioPlayer.h"

#include "engine/Routine.h"
#include "sound/AudioManager.h"

DESCRIBE(AudioPlayer)

void AudioPlayer::OnCreate() {
  audioSource = Get<AudioSource>();
  audioManager = Manager::Get<AudioManager>();
  ResetLooping();
}

void AudioPlayer::Play(
    Ref<AudioClip> sound, float volume, AudioMixerGroup audioMixerGroup, bool loop, float pitch) {
  // The watch of the previous sound would otherwise run on beside the new one, both polling the
  // same source.
  if (watch) watch->Stop();
  // Leaving first keeps this voice in the queue just once and moves it to the back, so the queue
  // runs from the oldest start to the latest.
  LeaveQueue();
  audioManager->playingAudioSourcesQueue.push_back(this);

  audioSource->SetLoop(loop);
  audioSource->clip = sound;
  audioSource->volume = volume;
  audioSource->pitch = pitch;
  audioSource->group = std::move(audioMixerGroup);
  audioSource->Play();
  watch = WaitForEndCO().Life();
}

Routine AudioPlayer::WaitForEndCO() {
  while (audioSource->IsPlaying()) co_await NextFrame();
  LeaveQueue();
  // After ForceStop the clip goes here too, when the watch next wakes; leaving the queue a second
  // time removes nothing.
  audioSource->clip = nullptr;
}

void AudioPlayer::ForceStop() {
  audioSource->Stop();
  LeaveQueue();
}

void AudioPlayer::LeaveQueue() {
  std::erase(audioManager->playingAudioSourcesQueue, Ref<AudioPlayer>(this));
}

void AudioPlayer::ResetLooping() { audioSource->SetLoop(false); }
bool AudioPlayer::IsPlaying() const { return audioSource->IsPlaying(); }
Ref<AudioClip> AudioPlayer::GetClip() const { return audioSource->clip; }
float AudioPlayer::GetTime() const { return audioSource->Time(); }

bool AudioPlayer::HasClip(std::string_view key) const {
  const auto& sounds = audioManager->effectsSoundDictionary;
  const auto sound = sounds.find(key);
  return GetClip() && sound != sounds.end() && sound->second.clip == GetClip();
}
