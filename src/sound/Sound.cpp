/*
 * Plays one configured sound, first working out volume and stereo position from the parent's place
 * relative to the main camera where the record asks for it. The results overwrite the record's own
 * fields, which then go to the SoundsManager.
 */
#include "sound/Sound.h"

#include <algorithm>

#include "engine/App.h"
#include "engine/Camera.h"
#include "engine/Log.h"
#include "engine/Screen.h"
#include "sound/SoundsManager.h"

DESCRIBE_RECORD(Sound, clip, mixerGroup, volumeFrom, volume, maxDistance, panStereoFrom, panStereo,
    pitch, randomizePitch)

namespace {

// Null, and a warning, when there is none.
const Camera* MainCameraFor(const char* value) {
  const SceneObject* object = FindTagged("MainCamera");
  const Camera* camera = object ? object->Find<Camera>() : nullptr;
  if (!camera) {
    LogWarning("There's no main camera - we can't calculate " + std::string(value) +
               " from worldPosition");
  }
  return camera;
}

}  // namespace

void Sound::Play(SceneObject* parent) {
  if (parent && volumeFrom == EVolumeFrom::POSITION) volume = VolumeAt(*parent);
  if (parent && panStereoFrom == EPanStereoFrom::POSITION) panStereo = PanStereoAt(*parent);
  if (SoundsManager* manager = Manager::Get<SoundsManager>()) manager->PlaySound(*this);
}

float Sound::VolumeAt(const SceneObject& parent) const {
  const Camera* camera = MainCameraFor("volume");
  // Without a camera the volume stays as it was, be it from content or from an earlier playback.
  if (!camera) return volume;
  const float distance = glm::distance(parent.WorldPosition(), camera->Owner().WorldPosition());
  // With a maxDistance of 150, a parent 30 away sounds at 0.8, and one at 150 or beyond at 0.
  return std::clamp((maxDistance - distance) / maxDistance, 0.0f, 1.0f);
}

float Sound::PanStereoAt(const SceneObject& parent) const {
  const Camera* camera = MainCameraFor("pan stereo");
  if (!camera) return panStereo;
  const float x = camera->WorldToScreen(parent.WorldPosition()).x;
  const float width = App::State<Screen>().size.x;
  // Maps the screen's width to -1..1 and then halves it: on a width of 1000, x = 750 gives 0.25,
  // and the edges give -0.5 and 0.5. Places beyond the edges give larger values.
  return (x / width - 0.5f) * 2 * PAN_STEREO_FROM_POSITION_FACTOR;
}
