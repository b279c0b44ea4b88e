/*
 * Keeps pairs or a set in a form that can be written and read as lists. The dictionary is a vector
 * searched from the front, so keys need equality but neither a hash nor an order, and a lookup
 * takes longer the more there are. Add, AddIfCan and Set keep the keys unique. Write splits the
 * pairs into two lists with matching positions, and Read joins them again through Set.
 */
#pragma once

#include <algorithm>
#include <set>
#include <stdexcept>
#include <utility>
#include <vector>

#include "engine/Describe.h"

// Keys of any kind with their values, in the order in which they came, as a described field. It is
// written as two lists: { "keysItems": [3, 7], "valueItems": ["frog", "newt"] }
template <class Key, class Value>
class SerializableDictionary {
 public:
  using Dictionary = std::vector<std::pair<Key, Value>>;

  // Const, since a pair pushed from outside could repeat a key.
  const Dictionary& GetDict() const { return dictionary; }
  bool Contains(const Key& key) const { return Find(key) != dictionary.end(); }

  void Add(const Key& key, const Value& value) {
    if (!AddIfCan(key, value)) throw std::invalid_argument("The dictionary has this key already");
  }
  bool AddIfCan(const Key& key, const Value& value) {
    if (Contains(key)) return false;
    dictionary.emplace_back(key, value);
    return true;
  }

  void Set(const Key& key, const Value& value) {
    // A key that is there keeps its place. Find gives a const iterator, so its distance from the
    // start serves as the index for writing.
    if (!AddIfCan(key, value)) dictionary[Find(key) - dictionary.begin()].second = value;
  }
  const Value& operator[](const Key& key) const {
    // A missing key throws, where std::map would insert one.
    if (!Contains(key)) throw std::out_of_range("The dictionary has no such key");
    return Find(key)->second;
  }

 private:
  auto Find(const Key& key) const { return std::ranges::find(dictionary, key, &Pair::first); }

  using Pair = std::pair<Key, Value>;
  Dictionary dictionary;
};

// A set in the same way: { "setItems": [3, 7] }
template <class T>
class SerializableSet {
 public:
  std::set<T>& GetSet() { return hashSet; }

  // Sorted and without repeats: reading 7, 3, 7 and writing it again gives [3, 7].
  std::set<T> hashSet;
};

template <class T>
void WriteListMember(Writer& writer, const std::string& key, const std::vector<T>& list) {
  WriteMember(writer, key, &list, describe::kindOf<std::vector<T>>.write);
}
template <class T>
std::vector<T> ReadListMember(Reader& reader, const std::string& key) {
  std::vector<T> list;
  // A list that is left out counts as empty.
  if (std::ranges::count(Keys(reader), key)) {
    ReadMember(reader, key, &list, describe::kindOf<std::vector<T>>.read);
  }
  return list;
}

template <class Key, class Value>
void Write(Writer& writer, const SerializableDictionary<Key, Value>& dictionary) {
  std::vector<Key> keys;
  std::vector<Value> values;
  for (const auto& [key, value] : dictionary.GetDict()) {
    keys.push_back(key);
    values.push_back(value);
  }
  WriteListMember(writer, "keysItems", keys);
  WriteListMember(writer, "valueItems", values);
}

// It ends at a key that refers to nothing. Of equal keys the last one counts.
template <class Key, class Value>
void Read(Reader& reader, SerializableDictionary<Key, Value>& dictionary) {
  dictionary = {};
  const auto keys = ReadListMember<Key>(reader, "keysItems");
  const auto values = ReadListMember<Value>(reader, "valueItems");
  // The shorter list decides: 3 keys and 2 values give 2 pairs.
  for (size_t i = 0; i < std::min(keys.size(), values.size()); ++i) {
    // Only references are tested, or else an int key of 0 would end the reading.
    if constexpr (std::derived_from<Key, AnyRef>) {
      if (!keys[i]) return;
    }
    dictionary.Set(keys[i], values[i]);
  }
}

template <class T>
void Write(Writer& writer, const SerializableSet<T>& set) {
  WriteListMember(writer, "setItems", std::vector<T>(set.hashSet.begin(), set.hashSet.end()));
}
template <class T>
void Read(Reader& reader, SerializableSet<T>& set) {
  const std::vector<T> items = ReadListMember<T>(reader, "setItems");
  set.hashSet = {items.begin(), items.end()};
}
