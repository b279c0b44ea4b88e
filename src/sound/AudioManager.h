#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/AudioSource.h"
#include "framework/Manager.h"
#include "sound/AudioRepository.h"

class AudioPlayer;
class Routine;
class RoutineLife;

enum class MusicType { LoadingScreen, MainHub, Minigame, Daily_Reward, Win, Garden_Finished };
NAMES(MusicType, LoadingScreen, MainHub, Minigame, Daily_Reward, Win, Garden_Finished)

enum class AmbientType { MainHub, Minigame, None };
NAMES(AmbientType, MainHub, Minigame, None)

// The game's music, its ambience and its sound effects. Effects have keys, which the
// AudioRepository turns into clips; a fixed number of players takes turns with them. While the bot
// plays a level, the level makes no sound and changes no music.
class AudioManager : public Manager {
  COMPONENT(AudioManager, Manager)

 public:
  static constexpr const char* IS_MUSIC_ON_PREFS = "Music.is.on";
  static constexpr const char* IS_SOUND_ON_PREFS = "Sound.is.on";
  static constexpr float BASIC_VOLUME = 0.7f;  // of the music behind a screen

  void Init() override;
  void Validate() const override;

  // ---- Effects. The same one starts at most twice in a frame.
  void PlaySound(std::string_view key, bool loop = false);
  void StopSound(std::string_view key);

  // ---- Music and ambience. What plays already goes on, unless it is to begin again.
  void PlayProperMusic(MusicType type, bool playAgain = false, float volume = BASIC_VOLUME);
  void StopMusic();
  void PlayAmbience(AmbientType ambientType, bool playAgain = false);
  void StopAmbience();

  // ---- The player's switches
  void ChangeMusicState();
  void ChangeSoundState();
  bool isMusicOn = true, isSoundOn = true;  // to be read only

  float dialogueVolume = 0.5f;  // of the music behind a dialogue

 private:
  friend class AudioPlayer;
  enum class Afterwards { Play, Silence };

  // Fade out, take the present type's clip, and fade in. Each takes the place of the one before.
  void ChangeMusic(Afterwards afterwards);
  void ChangeAmbience(Afterwards afterwards);
  Routine ChangeClipCO(Ref<AudioSource> source, Ref<AudioClip> clip, Afterwards afterwards);
  float FadeStep() const;

  bool HasStartedTwiceInThisFrame(const AudioClip& clip) const;
  AudioPlayer& FreePlayer();

  float musicFadeTime = 0.5f;  // seconds from full volume to silence
  Ref<AudioSource> musicAudioSource, ambienceAudioSource;
  std::vector<Ref<AudioPlayer>> effectsAudioSources;
  Ref<AudioMixer> audioMixer;
  std::vector<Ref<AudioClip>> ambienceAudioClips;  // by AmbientType
  std::vector<Ref<AudioClip>> musicAudioClips;     // by MusicType
  Ref<AudioRepository> audioRepository;

  std::map<std::string, AudioConfig, std::less<>> effectsSoundDictionary;  // by key
  std::vector<Ref<AudioPlayer>> playingAudioSourcesQueue;  // the one that began first is in front
  MusicType currentMusicType = MusicType::LoadingScreen;
  AmbientType currentAmbientType = AmbientType::None;
  float musicVolume = BASIC_VOLUME;  // asked for last
  std::shared_ptr<RoutineLife> musicFade, ambienceFade;
};
