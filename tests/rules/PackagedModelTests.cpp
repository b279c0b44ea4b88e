#include <doctest/doctest.h>

#include <filesystem>
#include <fstream>
#include <map>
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
  for (std::string name;
      !(name = model.GetString("level.order.number." + std::to_string(number))).empty(); ++number) {
    CHECK_MESSAGE(names.insert(name).second, name);
    // The order may run ahead of the levels that are drawn, but then the game ends there.
    const bool wasDrawn = std::exchange(
        isDrawn, std::filesystem::exists(PROJECT_FOLDER "/content/levels/" + name + ".json"));
    CHECK_MESSAGE((wasDrawn || !isDrawn), "The level before ", name, " is missing");
  }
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
    CHECK(nextPrice <= price * 3 / 2);
    CHECK(rules::GetAmountAtTier(model, rules::wateringReward, progress) >= price);

    for (const char* booster : {"UNDO", "ADDITIONAL_CARDS", "WILD_CARD", "SCISSORS", "SHOVEL"}) {
      CAPTURE(booster);
      const int boosterPrice = rules::BoosterPrice(model, booster, progress, 0);
      CHECK(boosterPrice > 0);
      CHECK(boosterPrice == rules::GetActualPrice(model, booster, progress));  // a round one
      CHECK(rules::BoosterPrice(model, booster, progress + 1, 0) >= boosterPrice);
      CHECK(rules::BoosterPrice(model, booster, progress, 1) > boosterPrice);
    }
  }
}

TEST_CASE("the packaged texts can be read, and none stands twice") {
  const rules::Json texts =
      rules::ParseJson(ReadContent("texts/en.json"), rules::DoubleKeys::Refuse);
  for (const rules::Json& text : texts.members) CHECK_MESSAGE(!text.text.empty(), text.key);
}
