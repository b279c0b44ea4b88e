#pragma once

#include <map>
#include <string>

#include "engine/AudioClip.h"
#include "framework/Manager.h"

// Finds the clips in content/sounds/Audio by name, for widgets that know no more than that.
class ClipsManager : public Manager {
  COMPONENT(ClipsManager, Manager)

 public:
  void Init() override;

  // Null, and a warning, when there is none.
  Ref<AudioClip> GetClipFor(const std::string& clipName);
  template <NamedEnum E>
  Ref<AudioClip> GetClipFor(E clipName) {  // by the value's name, in lower case
    return GetClipForValue(ToJson(clipName));
  }

  bool loadAllClipsOnInit = true;  // else each when it is first asked for

 private:
  Ref<AudioClip> GetClipForValue(const std::string& quotedName);

  std::map<std::string, Ref<AudioClip>> pairs;  // by clip name
};
