#pragma once

#include "engine/AudioClip.h"
#include "engine/AudioMixer.h"

class SceneObject;

enum class EVolumeFrom { POSITION, MANUAL };
NAMES(EVolumeFrom, POSITION, MANUAL)

enum class EPanStereoFrom { POSITION, MANUAL };
NAMES(EPanStereoFrom, POSITION, MANUAL)

// One playback, as content describes it: for widgets that make a sound of their own.
struct Sound {
  RECORD(Sound)

  static constexpr float PAN_STEREO_FROM_POSITION_FACTOR = 0.5f;  // at the edge of the screen

  // Through the SoundsManager. What is taken from the parent's position stays in this record.
  void Play(SceneObject* parent = nullptr);

  Ref<AudioClip> clip;
  AudioMixerGroup mixerGroup;
  EVolumeFrom volumeFrom = EVolumeFrom::MANUAL;
  float volume = 1;
  float maxDistance = 150;  // from the main camera, where nothing is heard any more
  EPanStereoFrom panStereoFrom = EPanStereoFrom::MANUAL;
  float panStereo = 0.5f;  // -1: left, 1: right
  float pitch = 1;
  float randomizePitch = 0;  // how wide the pitches of several playbacks are spread

 private:
  float VolumeAt(const SceneObject& parent) const;
  float PanStereoAt(const SceneObject& parent) const;
};
