/*
 * Parses JSON and writes it again with one entry a line, going down recursively with the depth as
 * indentation.
 */
#include "library/JSONHelper.h"

#include <nlohmann/json.hpp>

namespace {

void AddLines(std::string& text, const nlohmann::ordered_json& value, int intendation) {
  if (!value.is_structured()) {
    text += value.dump();
    return;
  }
  text += value.is_object() ? '{' : '[';
  bool isFirst = true;
  for (const auto& [key, part] : value.items()) {
    text += isFirst ? "\n" : ",\n";
    isFirst = false;
    JSONHelper::Intend(text, intendation + 1);
    // Dumping the key escapes its quotes and backslashes. In arrays the key is merely the index
    // and is left out.
    if (value.is_object()) text += nlohmann::json(key).dump() + " : ";
    AddLines(text, part, intendation + 1);
  }
  text += '\n';
  JSONHelper::Intend(text, intendation);
  text += value.is_object() ? '}' : ']';
}

}  // namespace

std::string JSONHelper::InLines(const std::string& json, int intendation) {
  std::string text;
  // The ordered type keeps the fields' order; plain json would sort them by name.
  AddLines(text, nlohmann::ordered_json::parse(json), intendation);
  return text;
}
