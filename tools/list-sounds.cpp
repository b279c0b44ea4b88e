// Lists every sound with its length, its peak and how loud its loudest moment is. Ends with an
// error when one is missing or too loud, or when the game asks for a key that has no sound.

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <set>

#include "engine/App.h"
#include "sound/AudioRepository.h"

namespace {

constexpr double highestPeak = -6;  // decibels

struct Loudness {
  double seconds = 0, peak = 0,
         loudest = 0;  // both in decibels; loudest of all twentieths of a second
};

double Decibels(double value) { return 20 * std::log10(std::max(value, 1e-5)); }

Loudness Measure(const std::string& clip) {
  const AudioSamples samples = AudioSamples::Decode(App::Current().files, clip);
  const size_t stretch = samples.rate / 20 * samples.channels;
  double peak = 0, loudest = 0;
  for (size_t start = 0; start < samples.values.size(); start += stretch) {
    double sum = 0;
    for (size_t i = start; i < std::min(start + stretch, samples.values.size()); ++i) {
      const double value = samples.values[i] / 32768.0;
      peak = std::max(peak, std::abs(value));
      sum += value * value;
    }
    loudest = std::max(loudest, std::sqrt(sum / stretch));
  }
  return {static_cast<double>(samples.values.size()) / samples.channels / samples.rate,
      Decibels(peak), Decibels(loudest)};
}

// Keys that code and content write out: PlaySound("game_miss"), or with a number behind it.
void CollectKeys(const Folder& folder, const char* ending, const std::string& call,
    std::set<std::string>& keys) {
  for (const std::string& file : folder.List("", ending)) {
    const std::string text = folder.Read(file).value_or("");
    for (size_t at = text.find(call); at != text.npos; at = text.find(call, at)) {
      at += call.size();
      keys.insert(text.substr(at, text.find_first_of("\")", at) - at));
    }
  }
}

}  // namespace

int main() {
  const Folder content(CONTENT_FOLDER);
  App app(Files(content, {content}));
  int faults = 0;
  const auto report = [&faults](const std::string& fault) {
    std::printf("  ! %s\n", fault.c_str());
    ++faults;
  };

  std::set<std::string> clips;
  for (const std::string& file : content.List("sounds", ".ogg")) {
    clips.insert(file.substr(7, file.size() - 11));
  }

  std::printf("%-40s %7s %8s %8s\n", "", "seconds", "peak", "loudest");
  const auto list = [&](const std::string& name, const std::string& clip) {
    const Loudness sound = Measure(clip);
    std::printf(
        "%-40s %7.2f %5.1f dB %5.1f dB\n", name.c_str(), sound.seconds, sound.peak, sound.loudest);
    if (sound.peak > highestPeak) report("is too loud");
    if (sound.loudest < -60) report("can't be heard");
  };

  std::set<std::string> keys;
  for (const AudioConfig& config :
      App::State<Content>().Get<AudioRepository>("Audio/AudioRepository").configs) {
    list(config.key, config.clip->name);
    keys.insert(config.key);
    clips.erase(config.clip->name);
  }
  std::puts("");
  for (const std::string& clip : clips) list(clip, clip);

  std::set<std::string> wanted;
  CollectKeys(Folder(SOURCE_FOLDER), ".cpp", "PlaySound(\"", wanted);
  CollectKeys(content, ".json", "PlaySound(", wanted);
  CollectKeys(content, ".json", "PlaySoundLooped(", wanted);
  for (const std::string& key : wanted) {
    const auto next = keys.lower_bound(key);
    if (next == keys.end() || !next->starts_with(key)) report("No sound has the key " + key);
  }
  return faults ? EXIT_FAILURE : EXIT_SUCCESS;
}
