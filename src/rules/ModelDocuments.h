#pragma once

#include <array>
#include <string>

#include "rules/Settings.h"

namespace rules {

// The model (prices, rewards, difficulty, switches) comes in twelve JSON documents, named like the
// fields of the message that carries them. A key means the same in each. Where several have it, the
// last one of this order counts.
inline constexpr std::array<const char*, 12> modelDocumentNames = {"boosters", "difficulty",
    "level", "levelsInfo", "other", "streak", "tasks", "talon", "shop", "rodo", "seeds",
    "powerUpAnimation"};

using ModelDocuments = std::array<std::string, modelDocumentNames.size()>;  // in the same order

// Throws std::runtime_error that names the document when one is no JSON object, or has a key twice.
Settings ReadModel(const ModelDocuments& documents);

}  // namespace rules
