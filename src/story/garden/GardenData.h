#pragma once

#include <optional>
#include <string>
#include <utility>
#include <vector>

// A thing that stands in a garden, and which of its looks it has.
struct GardenElement {
  std::string id;
  int decorationIndex = 0;
};

struct RuntimeGardenData {
  std::optional<std::string> currentBackground;  // kept for who has written it
  std::vector<GardenElement> gardenElements;
};

// All gardens of the player, in the order in which he came to them. The server keeps them as a
// text, which is the same on every device:
//
//   {"garden1":{"cb":null,"ge":[{"id":"gate","di":2}]}}
class RuntimeGardenDataDictionary {
 public:
  // Nothing, and a line in the log, when nobody can read the text. A single bad element is left
  // out.
  static std::optional<RuntimeGardenDataDictionary> Read(const std::string& text);
  std::string Write() const;

  RuntimeGardenData& operator[](const std::string& id);  // made if there is none

 private:
  std::vector<std::pair<std::string, RuntimeGardenData>> gardens;
};
