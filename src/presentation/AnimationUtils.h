#pragma once

#include <string_view>

#include "engine/Component.h"

// What has served its time goes when a clip says so: "events": [[0.5, "Disable"]].
class DestroyOnAnimation : public Component {
  COMPONENT(DestroyOnAnimation, Component)

 public:
  void Disable();        // destroys its object
  void DisableParent();  // destroys the object above it
};

// The same, and the sounds of a clip: "events": [[0.5, "PlaySound(game_win_texts)"]].
class AnimationUtils : public DestroyOnAnimation {
  COMPONENT(AnimationUtils, DestroyOnAnimation)

 public:
  void PlaySound(std::string_view key);
  void PlaySoundLooped(std::string_view key);  // until AudioManager::StopSound
};
