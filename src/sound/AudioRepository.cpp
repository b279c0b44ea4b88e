/*
 * Checks the sound effects one by one and throws at the first that lacks a key or a clip or
 * repeats an earlier key, naming its index, counted from 0.
 */
#include "sound/AudioRepository.h"

#include <set>
#include <stdexcept>

DESCRIBE_RECORD(AudioConfig, key, clip, volume, playingGroup, randomizePitch)
DESCRIBE(AudioRepository, configs)

void AudioRepository::Validate() const {
  if (configs.empty()) throw std::runtime_error("There are no configs");

  // The views point into the strings of configs, which outlive this set.
  std::set<std::string_view> keys;
  for (size_t i = 0; i < configs.size(); ++i) {
    const std::string& key = configs[i].key;
    const std::string place = " in config at index " + std::to_string(i);
    if (key.empty()) throw std::runtime_error("There is no key" + place);
    if (!configs[i].clip) throw std::runtime_error("There is no clip" + place);
    if (!keys.insert(key).second) throw std::runtime_error("The key " + key + " is back" + place);
  }
}
