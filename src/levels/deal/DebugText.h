#pragma once

#include <initializer_list>
#include <string>
#include <string_view>

namespace deal {

// Values as they stand in the deal's debug lines.
std::string DebugText(int value);
std::string DebugText(float value);
std::string DebugText(bool value);
inline std::string DebugText(const std::string& value) { return value; }
inline std::string DebugText(const char* value) { return value; }

// Puts the values in the places of {0}, {1} … {9}.
std::string FillIn(std::string_view text, std::initializer_list<std::string> values);

}  // namespace deal
