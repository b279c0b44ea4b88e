/*
 * Turns sets of player inputs into lists of names and back, and keeps the locks on them. A set is
 * a bit mask, so several names or locks combine by OR. The list of locks holds weak references;
 * the Hold that Take returns keeps a lock alive, and Taken and TakenBy pass over those that have
 * ended.
 */
#include "screens/BlockInputType.h"

#include <algorithm>

static constexpr struct {
  std::string_view name;
  BlockInputType type;
} inputTypes[] = {{"None", BlockInputType::None}, {"Talon", BlockInputType::Talon},
    {"Board", BlockInputType::Board}, {"Booster", BlockInputType::Booster},
    {"Undo", BlockInputType::Undo}, {"All", BlockInputType::All}};

void Read(Reader& reader, BlockInputType& value) {
  std::vector<std::string> names;
  Read(reader, names);
  int bits = 0;
  for (const std::string& name : names) {
    const auto type = std::ranges::find(inputTypes, name, [](const auto& row) { return row.name; });
    if (type == std::end(inputTypes)) Fail(reader, "'" + name + "' is no kind of input");
    bits |= static_cast<int>(type->type);
  }
  value = static_cast<BlockInputType>(bits);
}

void Write(Writer& writer, BlockInputType value) {
  std::vector<std::string> names;
  for (const auto& [name, type] : inputTypes) {
    // All would repeat the single inputs, and None has no bit. So 15 is written as four names,
    // which read back as 15, and 0 as an empty list.
    const bool isOne = type != BlockInputType::None && type != BlockInputType::All;
    if (isOne && (static_cast<int>(value) & static_cast<int>(type))) names.emplace_back(name);
  }
  Write(writer, names);
}

static bool Overlap(BlockInputType a, BlockInputType b) {
  return (static_cast<int>(a) & static_cast<int>(b)) != 0;
}

Hold InputLocks::Take(BlockInputType inputs, std::source_location by) {
  const std::string_view file = by.file_name();
  // Without a slash rfind gives npos, and adding 1 wraps to 0, so the whole name stays.
  return Take(
      inputs, std::string(file.substr(file.rfind('/') + 1)) + ":" + std::to_string(by.line()));
}

Hold InputLocks::Take(BlockInputType inputs, std::string by) {
  // Ended locks are cleared out on each Take, so the list doesn't grow with every lock ever taken.
  std::erase_if(locks, [](const auto& lock) { return lock.expired(); });
  const auto taken = std::make_shared<const Lock>(inputs, std::move(by));
  locks.push_back(taken);
  return taken;
}

BlockInputType InputLocks::Taken() const {
  int taken = 0;
  for (const auto& each : locks) {
    if (const auto lock = each.lock()) taken |= static_cast<int>(lock->inputs);
  }
  return static_cast<BlockInputType>(taken);
}

std::string InputLocks::TakenBy(BlockInputType inputs) const {
  std::string takers;
  for (const auto& each : locks) {
    const auto lock = each.lock();
    if (lock && Overlap(lock->inputs, inputs)) takers += (takers.empty() ? "" : ", ") + lock->by;
  }
  return takers;
}
