#pragma once

#include <string>
#include <string_view>

#include "engine/Math.h"

class EngineExtensions {
 public:
  // As texts are written to files: UTF-8 behind a byte-order mark. An empty text gives no bytes.
  static std::string EngineStringToBytes(std::string_view text) {
    return text.empty() ? "" : std::string(byteOrderMark).append(text);
  }
  static std::string EngineBytesToString(std::string_view bytes) {
    if (bytes.starts_with(byteOrderMark)) bytes.remove_prefix(byteOrderMark.size());
    return std::string(bytes);
  }

  static Color WithAlpha(Color color, float alpha) {
    color.a = alpha;
    return color;
  }

 private:
  static constexpr std::string_view byteOrderMark = "\xEF\xBB\xBF";
};
