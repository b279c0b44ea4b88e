#include "presentation/AnimationUtils.h"

#include "engine/SceneObject.h"
#include "sound/AudioManager.h"

DESCRIBE(AnimationUtils, Disable, DisableParent, PlaySound, PlaySoundLooped)

void AnimationUtils::Disable() { Owner().Destroy(); }
void AnimationUtils::DisableParent() { Owner().Parent()->Destroy(); }
void AnimationUtils::PlaySound(std::string_view key) {
  Manager::Get<AudioManager>()->PlaySound(key);
}
void AnimationUtils::PlaySoundLooped(std::string_view key) {
  Manager::Get<AudioManager>()->PlaySound(key, true);
}
