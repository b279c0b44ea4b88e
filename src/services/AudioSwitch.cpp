/*
 * Ties a button's two looks to the sound or music setting of AudioManager: enabling reads the
 * setting, and a click changes it and swaps the look.
 */
#include "services/AudioSwitch.h"

#include "engine/Button.h"
#include "screens/ButtonExtension.h"
#include "sound/AudioManager.h"

DESCRIBE(AudioSwitch, switches)

void AudioSwitch::OnCreate() {
  ButtonExtension::AddClickListener(Get<Button>(), Do(&AudioSwitch::OnClick), true);
}

void AudioSwitch::OnEnable() {
  // Without a manager the look stays as it is.
  const AudioManager* audio = Manager::Get<AudioManager>();
  if (audio) Enable(switches == Switches::Sound ? audio->isSoundOn : audio->isMusicOn);
}

void AudioSwitch::OnClick() {
  AudioManager& audio = *Manager::Get<AudioManager>();
  switches == Switches::Sound ? audio.ChangeSoundState() : audio.ChangeMusicState();
  Swap();
}
