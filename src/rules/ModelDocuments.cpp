/*
 * Merges the model's documents into one JSON object and reads settings from it. ReadDocument stops
 * at the first document that is broken or no object; the merged object then goes through
 * JSONToSettings like a single document.
 */
#include "rules/ModelDocuments.h"

#include <stdexcept>

#include "rules/JSONToSettings.h"
#include "rules/Json.h"

namespace rules {

namespace {

Json ReadDocument(const std::string& name, const std::string& text) {
  try {
    Json document = ParseJson(text, DoubleKeys::Refuse);
    if (document.kind == Json::Kind::Object) return document;
  } catch (const std::runtime_error& error) {
    throw std::runtime_error(
        "The model's document \"" + name + "\" can't be read: " + error.what());
  }
  // Outside the `try`, so that this message isn't wrapped in the other one.
  throw std::runtime_error("The model's document \"" + name + "\" is no JSON object");
}

}  // namespace

Settings ReadModel(const ModelDocuments& documents) {
  SettingsTable<Json> merged;
  for (size_t i = 0; i < documents.size(); ++i) {
    Json document = ReadDocument(modelDocumentNames[i], documents[i]);
    for (Json& value : document.members) {
      // A copy, because `value` is moved away while the key is still needed.
      const std::string key = value.key;
      // A later value replaces an earlier one, but a null doesn't: 5 and then null leaves 5, null
      // and then 5 gives 5.
      if (value.kind != Json::Kind::Null || !merged.Find(key)) merged.Set(key, std::move(value));
    }
  }
  Json model = {.kind = Json::Kind::Object, .text = "object"};
  for (const auto& [key, value] : merged) model.members.push_back(value);
  return JSONToSettings::ParseTwoStepsSettings(model);
}

}  // namespace rules
