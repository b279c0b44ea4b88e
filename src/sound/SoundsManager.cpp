/*
 * Plays widget sounds on a pool of audio sources that sit on one object. PlaySound takes an unused
 * source, or adds one if none is left, and FixedUpdate returns those that have fallen silent. The
 * switch for all sound is the listener's volume, which Init restores from the preferences.
 */
#include "sound/SoundsManager.h"

#include <algorithm>

#include "engine/App.h"
#include "engine/Log.h"
#include "engine/Preferences.h"
#include "engine/Random.h"
#include "sound/Sound.h"

DESCRIBE(SoundsManager, mixer, masterMixerGroup)

void SoundsQueue::InitializeWith(SceneObject& newParent) {
  parent = newParent;
  for (const auto& component : newParent.Components()) {
    if (auto* source = dynamic_cast<AudioSource*>(component.get())) Free(*source);
  }
}

// Only adds to the unused ones; taking the source out of playingSources is the caller's part.
void SoundsQueue::Free(AudioSource& source) {
  source.SetEnabled(false);
  unusedSources.push_back(source);
}

AudioSource& SoundsQueue::RegisterNewSourceToPlay() {
  if (unusedSources.empty()) unusedSources.push_back(parent->Add<AudioSource>());
  // Copied, not referenced, since pop_back destroys the entry in the vector.
  const Ref<AudioSource> source = unusedSources.back();
  unusedSources.pop_back();
  source->SetEnabled(true);
  playingSources.push_back(source);
  return *source;
}

void SoundsQueue::UnregisterNonPlayingSources() {
  std::erase_if(playingSources, [this](const Ref<AudioSource>& source) {
    if (source->IsPlaying()) return false;
    // Free changes unusedSources alone, so the vector being erased from is left undisturbed.
    Free(*source);
    return true;
  });
}

bool SoundsQueue::IsPlayingClip(const AudioClip& clip) const {
  // Goes by the list, not by the source's state: a sound that has just ended still counts until
  // the next FixedUpdate.
  return std::ranges::any_of(playingSources,
      [&clip](const Ref<AudioSource>& source) { return source->clip.Get() == &clip; });
}

void SoundsManager::Init() {
  if (!mixer || !masterMixerGroup) {
    LogError("No mixer or master mixer group set in SoundsManagerBehaviour!");
  }
  soundsQueue.InitializeWith(Owner());
  // The 1 stands in until a choice has been stored, so sound starts switched on.
  const bool enabled = App::Current().preferences().GetInt(KEY_SOUND_ENABLED, 1) == 1;
  App::State<AudioListener>().volume = enabled;
}

void SoundsManager::FixedUpdate() { soundsQueue.UnregisterNonPlayingSources(); }

void SoundsManager::PlaySound(const Sound& config) {
  if (!config.clip) return;
  const float spread = config.randomizePitch;

  AudioSource& source = soundsQueue.RegisterNewSourceToPlay();
  source.clip = config.clip;
  source.panStereo = config.panStereo;
  source.group = config.mixerGroup;
  source.volume = config.volume;
  // Spreads the pitch evenly to both sides: pitch 1 with a spread of 0.2 gives 0.9 to 1.1, and a
  // spread of 0 leaves it as it is.
  source.pitch = config.pitch - spread / 2 + App::State<Random>().Between(0, spread);
  source.Play();
}

bool SoundsManager::soundEnabled() const { return App::State<AudioListener>().volume > 0; }

void SoundsManager::SetSoundEnabled(bool enabled) {
  // The bool becomes a volume of 1 or 0, which soundEnabled reads back as above 0 or not.
  App::State<AudioListener>().volume = enabled;
  Preferences& preferences = App::Current().preferences();
  preferences.SetInt(KEY_SOUND_ENABLED, enabled);
  preferences.Save();
}
