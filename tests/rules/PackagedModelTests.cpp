/*
 * Checks the content that ships with the game rather than the code that reads it: the model's
 * documents, the order of the levels, the prices and the texts of all languages. The files are
 * read from the project folder, and the model cases put them through the same parser and price
 * rules that the other tests use. A failure here therefore usually calls for a change in the
 * content.
 */
#include <doctest/doctest.h>

#include <filesystem>
#include <fstream>
#include <map>
#include <regex>
#include <set>
#include <sstream>
#include <utility>

#include "rules/BoosterPrice.h"
#include "rules/Json.h"
#include "rules/ModelDocuments.h"
#include "rules/Tiers.h"

namespace {

std::string ReadContent(const std::string& name) {
  std::ifstream file(PROJECT_FOLDER "/content/" + name);
  REQUIRE_MESSAGE(file, name);
  return (std::stringstream() << file.rdbuf()).str();
}

rules::ModelDocuments PackagedDocuments() {
  rules::ModelDocuments documents;
  // The documents have to stand in the order of their names, because the index is what ties a text
  // to its name.
  for (size_t i = 0; i < documents.size(); ++i) {
    documents[i] = ReadContent("model/" + std::string(rules::modelDocumentNames[i]) + ".json");
  }
  return documents;
}

}  // namespace

TEST_CASE("each value of the game's model stands in one document") {
  std::map<std::string, std::string> places;
  const rules::ModelDocuments documents = PackagedDocuments();
  for (size_t i = 0; i < documents.size(); ++i) {
    for (const rules::Json& value :
        rules::ParseJson(documents[i], rules::DoubleKeys::Refuse).members) {
      // emplace leaves an existing entry alone, so on a repeated key place still names the
      // document that had it first.
      const auto [place, isNew] = places.emplace(value.key, rules::modelDocumentNames[i]);
      CHECK_MESSAGE(isNew, value.key, " stands in ", place->second, ", too");
    }
  }
}

TEST_CASE("the levels have an order without gaps and repetitions") {
  const rules::Settings model = rules::ReadModel(PackagedDocuments());
  CHECK(model.GetString("level.order.number.1") == "tut0_noCheater");

  std::set<std::string> names;
  int number = 1;
  bool isDrawn = true;
  // The first number without a name ends the loop, because a missing string reads as empty.
  for (std::string name;
       !(name = model.GetString("level.order.number." + std::to_string(number))).empty();
       ++number) {
    CHECK_MESSAGE(names.insert(name).second, name);
    // The order may run ahead of the levels that are drawn, but then the game ends there.
    const bool wasDrawn = std::exchange(
        isDrawn, std::filesystem::exists(PROJECT_FOLDER "/content/levels/" + name + ".json"));
    CHECK_MESSAGE((wasDrawn || !isDrawn), "The level before ", name, " is missing");
  }
  // Finds gaps: if number 5 were missing and 6 present, the loop would stop with four names, but
  // more keys would match.
  CHECK(model.GetStringsMatching("level.order.number.").size() == names.size());
}

TEST_CASE("prices rise gently, and who waters the garden can always play") {
  const rules::Settings model = rules::ReadModel(PackagedDocuments());
  for (int progress = 0; progress < 300; ++progress) {
    CAPTURE(progress);
    const int price = rules::GetAmountAtTier(model, rules::entryCost, progress);
    const int nextPrice = rules::GetAmountAtTier(model, rules::entryCost, progress + 1);
    CHECK(price > 0);
    CHECK(nextPrice >= price);
    // The division drops the remainder, so a price of 15 may rise to 22 at most, and a price of 1
    // may not rise at all.
    CHECK(nextPrice <= price * 3 / 2);
    CHECK(rules::GetAmountAtTier(model, rules::wateringReward, progress) >= price);

    for (const char* booster : {"UNDO", "ADDITIONAL_CARDS", "WILD_CARD", "SCISSORS", "SHOVEL"}) {
      CAPTURE(booster);
      // The last argument is the number of uses so far: none gives the base price, and one must
      // already cost more.
      const int boosterPrice = rules::BoosterPrice(model, booster, progress, 0);
      CHECK(boosterPrice > 0);
      CHECK(boosterPrice == rules::GetActualPrice(model, booster, progress));  // a round one
      CHECK(rules::BoosterPrice(model, booster, progress + 1, 0) >= boosterPrice);
      CHECK(rules::BoosterPrice(model, booster, progress, 1) > boosterPrice);
    }
  }
}

TEST_CASE("every language has all texts, with the same gaps to fill in") {
  const auto read = [](const std::string& file) {
    std::map<std::string, std::set<std::string>> gaps;  // "{0}" and the like, by key
    for (const rules::Json& text :
        rules::ParseJson(ReadContent(file), rules::DoubleKeys::Refuse).members) {
      CHECK_MESSAGE(!text.text.empty(), text.key);
      const std::regex gap(R"(\{\w*\})");
      // Gaps are kept as a set, so a translation may reorder or repeat them but not drop or add
      // one.
      gaps[text.key] = {std::sregex_token_iterator(text.text.begin(), text.text.end(), gap), {}};
    }
    return gaps;
  };
  const auto english = read("texts/en.json");
  for (const auto& file : std::filesystem::directory_iterator(PROJECT_FOLDER "/content/texts")) {
    CAPTURE(file.path());
    const auto language = read("texts/" + file.path().filename().string());
    for (const auto& [key, gaps] : english) {
      CHECK_MESSAGE(language.contains(key), key);
      // The check above goes on after a failure, and at() would throw for a missing key.
      if (language.contains(key)) CHECK_MESSAGE(language.at(key) == gaps, key);
    }
    // The other direction finds keys that the English texts no longer have.
    for (const auto& [key, gaps] : language) CHECK_MESSAGE(english.contains(key), key);
  }
}
