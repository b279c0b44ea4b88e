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
    const bool isOne = type != BlockInputType::None && type != BlockInputType::All;
    if (isOne && (static_cast<int>(value) & static_cast<int>(type))) names.emplace_back(name);
  }
  Write(writer, names);
}

Hold InputLocks::Take(BlockInputType inputs) {
  std::vector<Hold> taken;
  for (int bit = 0; bit < 4; ++bit) {
    if (static_cast<int>(inputs) & (1 << bit)) taken.push_back(locks[bit].Take());
  }
  return std::make_shared<std::vector<Hold>>(std::move(taken));
}

BlockInputType InputLocks::Taken() const {
  int blocked = 0;
  for (int bit = 0; bit < 4; ++bit) {
    if (!locks[bit].IsFree()) blocked |= 1 << bit;
  }
  return static_cast<BlockInputType>(blocked);
}
