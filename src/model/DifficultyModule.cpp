/*
 * Finds the difficulty type for a progress in a numbered list of settings entries.
 */
#include "model/DifficultyModule.h"

#include <charconv>

std::string DifficultyModule::GetDifficultySelectionTypeBasedOnProgress(int progress) const {
  for (int number = 0; number < 100; ++number) {
    const std::string entry = GetDifficultySelectionType(number);
    const size_t separator = entry.find('@');
    int upToProgress = 0;
    const auto [end, error] =
        std::from_chars(entry.data(), entry.data() + entry.size(), upToProgress);
    // An entry that can't be read ends the list like a missing one.
    if (error != std::errc() || end != entry.data() + separator) return "custom";
    // The first limit that reaches the progress wins, so the entries must ascend.
    if (upToProgress >= progress) {
      // "20@hard@x" gives "hard": 7 - 2 - 1 = 4 characters. Without a second '@' the rest is
      // taken.
      return entry.substr(separator + 1, entry.find('@', separator + 1) - separator - 1);
    }
  }
  return GetDifficultySelectionType();
}
