/*
 * Finds audio clips by bare name and remembers them in a map. With loadAllClipsOnInit the map is
 * filled once in Init and lookups only read it; otherwise a lookup that misses tries the Audio
 * folder and keeps what it finds.
 */
#include "sound/ClipsManager.h"

#include <algorithm>
#include <stdexcept>

#include "engine/App.h"
#include "engine/Log.h"

DESCRIBE(ClipsManager, loadAllClipsOnInit)

namespace {

const std::string folder = "Audio";

}  // namespace

void ClipsManager::Init() {
  if (!loadAllClipsOnInit) return;

  const std::string clips = std::string(AudioClip::folder) + "/", ending = ".ogg";
  for (const std::string& file : App::Current().files.List(clips + folder, ending)) {
    // With F for AudioClip::folder, "F/Audio/ui/click.ogg" gives the clip "Audio/ui/click" and the
    // name "click". As the name drops the folders, equal file names in two of them collide, which
    // throws.
    const std::string clip = file.substr(clips.size(), file.size() - clips.size() - ending.size());
    const std::string name = clip.substr(clip.rfind('/') + 1);
    if (!pairs.emplace(name, App::State<Content>().Get<AudioClip>(clip)).second) {
      throw std::runtime_error("Two clips are called " + name);
    }
  }
  if (pairs.empty()) LogWarning("No audio clips in Resources/Audio");
}

Ref<AudioClip> ClipsManager::GetClipFor(const std::string& clipName) {
  const auto known = pairs.find(clipName);
  if (known != pairs.end()) return known->second;

  const std::string clip = folder + "/" + clipName;
  // Once all clips are loaded a miss is final. On demand, the name is a path below Audio, so any
  // subfolder must be part of it.
  if (!loadAllClipsOnInit && AudioClip::Exists(clip)) {
    return pairs[clipName] = App::State<Content>().Get<AudioClip>(clip);
  }
  LogWarning("Can't find sound " + clipName);
  return nullptr;
}

Ref<AudioClip> ClipsManager::GetClipForValue(const std::string& quotedName) {
  // Cuts off the quotes that ToJson puts round the name: "Click" in quotes becomes Click, then
  // click. The clip's own name must therefore be in lower case.
  std::string name = quotedName.substr(1, quotedName.size() - 2);
  std::ranges::transform(name, name.begin(), [](char letter) { return std::tolower(letter); });
  return GetClipFor(name);
}
