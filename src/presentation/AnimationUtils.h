#pragma once

#include <string_view>

#include "engine/Component.h"

// What clips call beside their animator: "events": [[0.5, "PlaySound(game_win_texts)"]].
class AnimationUtils : public Component {
  COMPONENT(AnimationUtils, Component)

 public:
  void Disable();        // destroys its object
  void DisableParent();  // destroys the object above it
  void PlaySound(std::string_view key);
  void PlaySoundLooped(std::string_view key);  // until AudioManager::StopSound
};
