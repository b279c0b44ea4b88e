/*
 * Builds one protobuf message from a JSON object whose keys are numbers of won levels, merging
 * every part the player has reached.
 */
#include "protocol/DealSettings.h"

#include <google/protobuf/util/json_util.h>

#include <charconv>
#include <nlohmann/json.hpp>
#include <stdexcept>

messages::AdHocConfig ReadDealSettings(const std::string& text, int levelsWon) {
  messages::AdHocConfig settings;
  // The ordered type keeps the parts as the text has them, and comments are allowed in it.
  const auto parts = nlohmann::ordered_json::parse(text, nullptr, true, true);
  for (const auto& [from, part] : parts.items()) {
    int least = 0;
    if (std::from_chars(from.data(), from.data() + from.size(), least).ec != std::errc())
      throw std::runtime_error("deal.json: \"" + from + "\" is no number of won levels");
    if (levelsWon < least) continue;
    messages::AdHocConfig added;
    const auto status = google::protobuf::util::JsonStringToMessage(part.dump(), &added);
    if (!status.ok())
      throw std::runtime_error("deal.json, from " + from + ": " + status.ToString());
    // A later part overrides single values of earlier ones and appends to repeated fields.
    settings.MergeFrom(added);
  }
  return settings;
}
