/*
 * Collects numbered texts by asking Translate for index 0, 1, 2 and so on until one comes back
 * empty. The list is made from the map, whose ascending keys keep the texts in order.
 */
#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "model/TranslationsManager.h"

// Texts that are numbered from 0 without a gap, like "tip.0", "tip.1":
//
//   TranslationsHelper::GetAllTranslationsWithKey([](int i) { return fmt::format("tip.{}", i); });
class TranslationsHelper {
 public:
  using KeyMaker = std::function<std::string(int index)>;

  static std::map<int, std::string> GetAllTranslationsAndIndicesWithKey(const KeyMaker& key) {
    std::map<int, std::string> texts;
    for (int i = 0;; ++i) {
      const std::string text = Translate(key(i));
      // With texts at 0, 1 and 3, the gap at 2 ends the search and 3 is left out.
      if (text.empty()) return texts;
      texts[i] = text;
    }
  }

  static std::vector<std::string> GetAllTranslationsWithKey(const KeyMaker& key) {
    std::vector<std::string> texts;
    for (const auto& [index, text] : GetAllTranslationsAndIndicesWithKey(key)) {
      texts.push_back(text);
    }
    return texts;
  }
};
