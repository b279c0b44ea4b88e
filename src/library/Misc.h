#pragma once

#include <chrono>
#include <filesystem>
#include <memory>
#include <ranges>
#include <string>
#include <string_view>
#include <vector>

#include "engine/App.h"
#include "engine/Content.h"
#include "engine/Log.h"
#include "engine/Random.h"

class Texture;

// Small helpers that belong to nobody else.
class Misc {
 public:
  // Seconds since 1970-01-01 00:00 UTC by the device's clock.
  static int GetTimeStamp();  // without the fraction
  static double GetTimeStampDouble();

  // What such a time stamp is on the player's clock.
  using LocalTime = std::chrono::local_time<std::chrono::milliseconds>;
  static LocalTime UnixTimeStampToDateTime(int seconds);
  static LocalTime UnixTimeStampToDateTimeDouble(double seconds);

  // "#FF8000", or with its alpha "#FF800080". Less than six letters give magenta, which is hard to
  // overlook.
  static Color HexToColor(std::string hex);

  static std::string CustomNameToKey(const std::string& name);  // "Big  Red box": "big.red.box"

  // From anywhere on the disc. Null, and a warning, when there is none.
  static std::shared_ptr<Texture> LoadPNG(const std::filesystem::path& filePath);

  // One of them. Without any, a warning and an empty value.
  template <std::ranges::forward_range Sequence>
  static auto Random(const Sequence& sequence) -> std::ranges::range_value_t<Sequence> {
    const int count = static_cast<int>(std::ranges::distance(sequence));
    if (count > 0) {
      return *std::ranges::next(sequence.begin(), App::State<::Random>().Below(count));
    }
    LogWarning("Array is null or empty");
    return {};
  }

  // A record or asset whose fields have the values under their names.
  template <class T, class Dictionary>
  static T ConvertDictionaryTo(const Dictionary& dictionary) {
    T record;
    FromJson(ToJson(dictionary), "The dictionary", record);
    return record;
  }

  static void ContextIndependendDestroy(SceneObject& object) { object.Destroy(); }

  // Those of active objects: below one, or below each of several.
  template <class T>
  static std::vector<Ref<T>> GetObjectsOfType(const SceneObject& scene) {
    return scene.FindAllBelow<T>();
  }
  template <class T, std::ranges::input_range Roots>
  static std::vector<Ref<T>> GetObjectsOfType(const Roots& rootObjects) {
    std::vector<Ref<T>> found;
    for (const Ref<SceneObject>& root : rootObjects) {
      for (const Ref<T>& one : root->FindAllBelow<T>()) found.push_back(one);
    }
    return found;
  }
};
