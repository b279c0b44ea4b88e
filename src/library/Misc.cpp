/*
 * Converts time stamps, colour codes and names, and loads pictures by path. The whole-second time
 * functions go through the fractional ones, so both share one calculation.
 */
#include "library/Misc.h"

#include <cmath>
#include <ctime>
#include <regex>

#include "library/ImageFileLoader.h"
#include "library/StringExtensions.h"

double Misc::GetTimeStampDouble() {
  const auto sinceEpoch = std::chrono::system_clock::now().time_since_epoch();
  return std::chrono::duration<double>(sinceEpoch).count();
}

int Misc::GetTimeStamp() { return static_cast<int>(GetTimeStampDouble()); }

Misc::LocalTime Misc::UnixTimeStampToDateTime(int seconds) {
  return UnixTimeStampToDateTimeDouble(seconds);
}

Misc::LocalTime Misc::UnixTimeStampToDateTimeDouble(double seconds) {
  const std::chrono::milliseconds sinceEpoch(std::llround(seconds * 1000));
  // Rounds down, not towards zero, so that times before 1970 work: -500 ms belongs to second -1.
  const std::time_t second = std::chrono::floor<std::chrono::seconds>(sinceEpoch).count();
  std::tm local{};
  localtime_r(&second, &local);
  // The offset is the one valid at that moment, daylight saving included. At two hours ahead,
  // 12:00 UTC becomes 14:00.
  return LocalTime(sinceEpoch + std::chrono::seconds(local.tm_gmtoff));
}

Color Misc::HexToColor(std::string hex) {
  if (hex.size() < 6) return {1, 0, 1};
  std::erase(hex, '#');
  const auto part = [&](size_t place) {
    const std::string pair = hex.substr(place, 2);
    if (pair.size() < 2 || pair.find_first_not_of("0123456789ABCDEFabcdef ") != pair.npos) {
      throw std::invalid_argument("This is no colour: " + hex);
    }
    // Maps 00 to FF onto 0 to 1: 80 is 128 / 255, about 0.5.
    return std::stoi(pair, nullptr, 16) / 255.0f;
  };
  // Alpha is read only when exactly eight characters remain without the #; otherwise the colour is
  // opaque.
  return {part(0), part(2), part(4), hex.size() == 8 ? part(6) : 1};
}

std::string Misc::CustomNameToKey(const std::string& name) {
  return std::regex_replace(StringExtensions::ToLower(name), std::regex("\\s+"), ".");
}

std::shared_ptr<Texture> Misc::LoadPNG(const std::filesystem::path& filePath) {
  // Only a missing file gets the warning below; one that is no picture just gives null.
  if (std::filesystem::exists(filePath)) return ImageFileLoader::LoadTexture(filePath);
  LogWarning("File don't exist : " + filePath.string());
  return nullptr;
}
