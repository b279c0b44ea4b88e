/*
 * Plays music and ambience on a looping source each, and effects on a fixed set of players. A
 * change of music or ambience runs as a routine over several frames, which fades the old clip out
 * and the new one in. An effect is looked up by its key and goes to a free player or, if there is
 * none, to the one that began first. Init reads the player's two switches from the preferences,
 * and each turn of a switch is written back there.
 */
#include "sound/AudioManager.h"

#include <algorithm>
#include <stdexcept>

#include "engine/App.h"
#include "engine/Log.h"
#include "engine/Preferences.h"
#include "engine/Random.h"
#include "engine/Routine.h"
#include "sound/AudioPlayer.h"

DESCRIBE(AudioManager, musicFadeTime, dialogueVolume, musicAudioSource, ambienceAudioSource,
    effectsAudioSources, audioMixer, ambienceAudioClips, musicAudioClips, audioRepository)

namespace {

// The enum's number is the index, so the order of the clips has to follow the enum. A type beyond
// the list gives null: with two ambience clips, AmbientType::None has index 2 and so no clip.
template <class E>
Ref<AudioClip> ClipOf(const std::vector<Ref<AudioClip>>& clips, E type) {
  const auto index = static_cast<size_t>(type);
  return index < clips.size() ? clips[index] : nullptr;
}

}  // namespace

void AudioManager::Init() {
  const Preferences& preferences = App::Current().preferences();
  // Without a stored value, music and sound are on.
  isMusicOn = preferences.GetInt(IS_MUSIC_ON_PREFS, 1) == 1;
  isSoundOn = preferences.GetInt(IS_SOUND_ON_PREFS, 1) == 1;

  musicAudioSource->SetLoop(true);
  ambienceAudioSource->SetLoop(true);
  // Who wants no music is not greeted with it.
  if (!isMusicOn) musicAudioSource->playOnAwake = false;

  for (const AudioConfig& config : audioRepository->configs) {
    // Works on a copy, so the default group below doesn't change the repository. If a key occurs
    // twice, the later entry wins.
    AudioConfig& sound = effectsSoundDictionary[config.key] = config;
    if (!sound.playingGroup) sound.playingGroup = audioMixer->FindGroup("Effects");
  }
}

// ---- Effects

void AudioManager::PlaySound(std::string_view key, bool loop) {
  if (!isSoundOn || App::Current().instant) return;

  const auto sound = effectsSoundDictionary.find(key);
  if (sound == effectsSoundDictionary.end()) {
    return LogError("No such sound Key: " + std::string(key));
  }
  const auto& [name, clip, volume, group, pitchSpread] = sound->second;
  if (!clip) return LogError("No such sound Asset: " + name);
  // Quietly leaves out a third start of the same clip in one frame.
  if (HasStartedTwiceInThisFrame(*clip)) return;

  // The spread lies evenly around 1: 0.2 gives a pitch between 0.9 and 1.1. Without a spread no
  // random number is drawn.
  const float half = pitchSpread / 2;
  const float pitch = half > 0 ? App::State<Random>().Between(1 - half, 1 + half) : 1;
  FreePlayer().Play(clip, volume, group, loop, pitch);
}

void AudioManager::StopSound(std::string_view key) {
  const auto holdsIt = [&](const Ref<AudioPlayer>& player) { return player->HasClip(key); };
  // Only the first player that holds the sound is stopped.
  const auto player = std::ranges::find_if(effectsAudioSources, holdsIt);
  if (player == effectsAudioSources.end()) return;
  (*player)->ResetLooping();
  (*player)->ForceStop();
}

bool AudioManager::HasStartedTwiceInThisFrame(const AudioClip& clip) const {
  const auto hasJustStarted = [&](const Ref<AudioPlayer>& player) {
    // A playing clip whose time is still 0 has only just started.
    return player->GetClip() == Ref(clip) && player->IsPlaying() && player->GetTime() == 0;
  };
  return std::ranges::count_if(playingAudioSourcesQueue, hasJustStarted) >= 2;
}

// When all of them play, the one that began first has to stop.
AudioPlayer& AudioManager::FreePlayer() {
  const auto isFree = [](const Ref<AudioPlayer>& player) { return !player->IsPlaying(); };
  const auto player = std::ranges::find_if(effectsAudioSources, isFree);
  if (player != effectsAudioSources.end()) return **player;

  // Nobody is free here, so the queue is expected to have an entry. Validate demands at least one
  // effects player.
  const Ref<AudioPlayer> oldest = playingAudioSourcesQueue.front();
  oldest->ForceStop();
  return *oldest;
}

// ---- Music and ambience

void AudioManager::PlayProperMusic(MusicType type, bool playAgain, float volume) {
  if (App::Current().instant) return;
  // Stored even if the music stays the same, because a fade-in reads it anew in each frame.
  musicVolume = volume;
  const bool isFading = musicFade && musicFade->IsRunning();
  if (!isFading) musicAudioSource->volume = volume;  // a fade leads there by itself
  // The same music goes on, and only its volume has changed.
  if (type == currentMusicType && !playAgain) return;

  currentMusicType = type;
  ChangeMusic(Afterwards::Play);
}

// Leaves currentMusicType as it is, so starting the same music again takes playAgain.
void AudioManager::StopMusic() { ChangeMusic(Afterwards::Silence); }

void AudioManager::PlayAmbience(AmbientType ambientType, bool playAgain) {
  if (!isSoundOn || (ambientType == currentAmbientType && !playAgain)) return;
  currentAmbientType = ambientType;
  ChangeAmbience(Afterwards::Play);
}

void AudioManager::StopAmbience() { ChangeAmbience(Afterwards::Silence); }

void AudioManager::ChangeMusic(Afterwards afterwards) {
  // Otherwise two routines would change the volume of the same source. The new one goes on from
  // the volume that the old one has reached.
  if (musicFade) musicFade->Stop();
  const Ref<AudioClip> clip = ClipOf(musicAudioClips, currentMusicType);
  musicFade = ChangeClipCO(musicAudioSource, clip, afterwards).Life();
}

void AudioManager::ChangeAmbience(Afterwards afterwards) {
  if (ambienceFade) ambienceFade->Stop();
  const Ref<AudioClip> clip = ClipOf(ambienceAudioClips, currentAmbientType);
  ambienceFade = ChangeClipCO(ambienceAudioSource, clip, afterwards).Life();
}

// Takes its parameters by value, since it runs on after the caller has returned. With a fade time
// of 0.5 and frames of 1/60 second, a step is 1/30: from 0.7 the volume falls by 0.7/30 a frame,
// so silence takes about 30 frames from any volume. Rising back to 0.7 goes by 1/30 a frame and
// takes about 21.
Routine AudioManager::ChangeClipCO(
    Ref<AudioSource> source, Ref<AudioClip> clip, Afterwards afterwards) {
  const float formerVolume = source->volume;
  while (source->volume > 0) {
    co_await NextFrame();
    source->volume = std::max(0.0f, source->volume - formerVolume * FadeStep());
  }
  source->Stop();
  source->clip = clip;

  const bool isMusic = source == musicAudioSource;
  // The clip is already in place by now, so ChangeMusicState has the right one to play when music
  // is switched on later.
  if (afterwards == Afterwards::Silence || (isMusic && !isMusicOn)) co_return;

  source->Play();
  // Asked anew in each frame, so a volume that PlayProperMusic sets during the fade still counts.
  const auto wantedVolume = [&] { return isMusic ? musicVolume : 1; };
  while (source->volume < wantedVolume()) {
    co_await NextFrame();
    source->volume += FadeStep();
  }
  // Takes back what the last step went too far.
  source->volume = wantedVolume();
}

float AudioManager::FadeStep() const {
  // A share of full volume for this frame. Without a fade time it is 1, so one step does it all
  // and nothing is divided by zero.
  return musicFadeTime > 0 ? App::Current().frameTime / musicFadeTime : 1;
}

// ---- The player's switches

void AudioManager::ChangeMusicState() {
  isMusicOn = !isMusicOn;
  App::Current().preferences().SetInt(IS_MUSIC_ON_PREFS, isMusicOn);

  if (!isMusicOn) return musicAudioSource->Pause();
  // Starts at full volume without a fade. musicVolume is set as well, so that a fade still running
  // aims at the same volume.
  musicAudioSource->volume = musicVolume = 1;
  musicAudioSource->Play();
}

void AudioManager::ChangeSoundState() {
  isSoundOn = !isSoundOn;
  App::Current().preferences().SetInt(IS_SOUND_ON_PREFS, isSoundOn);

  // Has to ask for playing again: the type hasn't changed, and PlayAmbience would otherwise return
  // at once.
  if (isSoundOn) return PlayAmbience(currentAmbientType, true);
  // Goes through a copy, so the loop isn't disturbed if stopping a player changes the queue.
  for (const Ref<AudioPlayer>& player : std::vector(playingAudioSourcesQueue)) player->ForceStop();
  StopAmbience();
}

void AudioManager::Validate() const {
  const auto isMissing = [](const auto& reference) { return !reference; };
  // Emptiness has entries of its own, because any_of finds nothing missing in an empty list.
  const std::pair<bool, const char*> faults[] = {
      {!musicAudioSource, "Music audio source is not assigned"},
      {!ambienceAudioSource, "Ambiance audio source is not assigned"},
      {effectsAudioSources.empty(), "There are no effects audio sources"},
      {std::ranges::any_of(effectsAudioSources, isMissing),
          "There is an effects audio source missing in list"},
      {!audioMixer, "There is no audio mixer assigned"},
      {ambienceAudioClips.empty(), "There are no ambiance audio clips"},
      {std::ranges::any_of(ambienceAudioClips, isMissing),
          "There is an ambiance audio clip missing in list"},
      {musicAudioClips.empty(), "There are no music audio clips"},
      {std::ranges::any_of(musicAudioClips, isMissing),
          "There is a music audio clip missing in list"},
      {!audioRepository, "There is no audio repository assigned"},
  };
  // The first fault in the order above is the one reported.
  for (const auto& [isFault, sentence] : faults) {
    if (isFault) throw std::runtime_error(sentence);
  }
}
