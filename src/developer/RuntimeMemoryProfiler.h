#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "engine/Content.h"

// How much memory the game's objects take, by type: components of the world and assets that were
// read. Pictures count with their pixels. For developers: players' builds answer -1 and nothing.
class RuntimeMemoryProfiler {
 public:
  // An object as it was measured. It may be gone by now.
  struct MemorySnapObject {
    int64_t size = 0;  // bytes
    Ref<Object> object;
    const Type* type = nullptr;

    bool isValid() const { return bool(object); }
    std::string name() const { return isValid() ? object->Name() : "unknown"; }
    std::string AsText() const;
  };
  using Filter = std::function<bool(const Object&)>;

  static std::vector<MemorySnapObject> GetAllActiveObjectsSnap(const Type& type);
  static std::vector<MemorySnapObject> GetAllObjectsSnap(const Type& type);

  // The sum of all that pass. With `log`, that gets a line for each.
  static int64_t GetAllActiveObjectsSize(const Type& type, const Filter& filter = {},
      std::string* log = nullptr, bool useShort = true);
  static int64_t GetAllObjectsSize(const Type& type, const Filter& filter = {},
      std::string* log = nullptr, bool useShort = true);
  static std::string GetFullLogObject(const Type& type);

  // "1.5 KB", or with all units "1.5 KB, 1536 B".
  static std::string GetFormatedSize(int64_t size, bool useShort);
};
