/*
 * Reads and writes map entries with a stated outcome for keys that are present or missing.
 */
#pragma once

#include <utility>

// For maps of any kind.
class DictionaryExtensions {
 public:
  // False, and the stored value stays, when the key is there already.
  template <class Map>
  static bool AddIfNotExists(
      Map& map, const typename Map::key_type& key, typename Map::mapped_type value) {
    return map.try_emplace(key, std::move(value)).second;
  }

  // Overwrites an existing value, unlike AddIfNotExists.
  template <class Map>
  static void AddOrReplace(
      Map& map, const typename Map::key_type& key, typename Map::mapped_type value) {
    map.insert_or_assign(key, std::move(value));
  }

  // A missing number starts at 0, so adding 5 to it stores 5.
  template <class Map>
  static void AddToValueOrCreate(Map& map, const typename Map::key_type& key, int amount) {
    map[key] += amount;
  }

  template <class Map>
  static typename Map::mapped_type GetValue(const Map& map, const typename Map::key_type& key,
      typename Map::mapped_type defaultValue = {}) {
    // Uses find because [] would insert a missing key and can't be called on a const map.
    const auto found = map.find(key);
    return found == map.end() ? std::move(defaultValue) : found->second;
  }
};
