/*
 * Turns the decibels of mixer groups into factors for samples, and reads and writes a group as the
 * text "mixer:group".
 */
#include "engine/AudioMixer.h"

#include <cmath>

#include "engine/App.h"

DESCRIBE(AudioMixer, groups, mainVolume)

float AudioMixerGroup::Gain() const {
  if (!mixer) return 1;
  const auto group = mixer->groups.find(name);
  const float decibels = mixer->mainVolume + (group == mixer->groups.end() ? 0 : group->second);
  // Every 20 decibels are a factor of ten: a main volume of 0 and a group at -20 give 0.1.
  return decibels <= -80 ? 0 : std::pow(10.0f, decibels / 20);
}

void Read(Reader& reader, AudioMixerGroup& group) {
  const std::string text = ReadText(reader);
  const size_t colon = text.find(':');
  if (colon == text.npos) Fail(reader, "needs a mixer and its group, like \"Mixer:Effects\"");
  group = {App::State<Content>().Get<AudioMixer>(text.substr(0, colon)), text.substr(colon + 1)};
  // Checked while reading, since Gain would quietly count an unknown group as 0 decibels.
  if (!group.mixer->groups.contains(group.name)) {
    Fail(reader, group.mixer->name + " has no group '" + group.name + "'");
  }
}

void Write(Writer& writer, const AudioMixerGroup& group) {
  Write(writer, group ? group.mixer->name + ":" + group.name : std::string());
}

AudioMixerGroup AudioMixer::FindGroup(std::string_view text) {
  // The map is sorted, so the first match is the first by name.
  for (const auto& [name, decibels] : groups) {
    if (name.find(text) != name.npos) return {*this, name};
  }
  return {};
}
