#pragma once

#include "library/behaviours/Reactors.h"
#include "sound/Sound.h"

// Plays a sound where its object is.
class PlaySoundReactor : public AbstractReactor {
  COMPONENT(PlaySoundReactor, AbstractReactor)

 public:
  void React() override { soundConfig.Play(&Owner()); }

 private:
  Sound soundConfig;
};
