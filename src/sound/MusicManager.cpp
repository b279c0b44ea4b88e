/*
 * Fades the music in and out. Play and Stop only set a target volume; Update moves towards it in a
 * straight line and starts or stops the source as the volume leaves or reaches 0.
 */
#include "sound/MusicManager.h"

#include <algorithm>

#include "engine/App.h"
#include "engine/AudioSource.h"

DESCRIBE(MusicManager, maxVolume, volumeChangeDuration)

void MusicManager::Init() {
  source = Owner().Get<AudioSource>();
  source->volume = 0;
  lastTargetVolume = targetVolume = 0;
}

void MusicManager::Play() { RampTo(maxVolume); }
void MusicManager::Stop() { RampTo(0); }
bool MusicManager::IsPlaying() const { return source->IsPlaying(); }

void MusicManager::RampTo(float volume) {
  lastTargetVolume = targetVolume;
  targetVolume = volume;
  volumeChangeStartTime = App::Current().realNow;
}

void MusicManager::Update() {
  // At fraction 1 std::lerp returns the target exactly, so this comparison does come true and the
  // work ends.
  if (!source || source->volume == targetVolume) return;
  const double sinceStart = App::Current().realNow - volumeChangeStartTime;
  const float fraction =
      std::clamp(static_cast<float>(sinceStart / volumeChangeDuration), 0.f, 1.f);
  // With the default values, 1.25 s after a Play from silence the fraction is 0.5 and the volume
  // 0.117.
  source->volume = std::lerp(lastTargetVolume, targetVolume, fraction);

  if (source->volume > 0 && !source->IsPlaying()) source->Play();
  if (source->volume == 0 && source->IsPlaying()) source->Stop();
}
