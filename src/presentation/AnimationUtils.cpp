/*
 * Lets animation clips call methods by name, to destroy objects or to pass a sound's key to the
 * AudioManager.
 */
#include "presentation/AnimationUtils.h"

#include "engine/SceneObject.h"
#include "sound/AudioManager.h"

DESCRIBE(DestroyOnAnimation, Disable, DisableParent)
DESCRIBE(AnimationUtils, PlaySound, PlaySoundLooped)

void DestroyOnAnimation::Disable() { Owner().Destroy(); }
// This object goes too, being a child of the destroyed one.
void DestroyOnAnimation::DisableParent() { Owner().Parent()->Destroy(); }

void AnimationUtils::PlaySound(std::string_view key) {
  Manager::Get<AudioManager>()->PlaySound(key);
}
void AnimationUtils::PlaySoundLooped(std::string_view key) {
  Manager::Get<AudioManager>()->PlaySound(key, true);
}
