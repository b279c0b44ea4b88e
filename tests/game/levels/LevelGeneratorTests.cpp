/*
 * Checks how a named level becomes a laid board or a reported failure. Level files are handed to
 * Garden as text, some written by LevelSetup and some spelled out, and are asked for by name
 * without folder or ending. Where LevelGenerator is called directly, the name is assigned first,
 * since LoadLevel itself takes none.
 */
#include "levels/LevelGenerator.h"

#include "engine/Canvas.h"
#include "engine/Image.h"
#include "engine/Scenes.h"
#include "game/BoardCard.h"
#include "game/Garden.h"
#include "levels/LevelSetup.h"
#include "screens/CanvasManager.h"
#include "solo/HastyPlayer.h"

namespace {

// A level with cards at these places, and a talon of one.
std::string LevelWithCardsAt(std::initializer_list<Vec2> places) {
  LevelSetup level;
  for (const Vec2 place : places) {
    auto card = std::make_unique<CardElement>();
    card->card = "Card Normal";
    card->position = Vec3(place, 1);
    level.AddNewNode(std::move(card));
  }
  // A level with an empty talon counts as broken, so one card is needed here. Added last, it
  // leaves the ids from 0 up to the board's cards.
  auto talonCard = std::make_unique<TalonCardElement>();
  talonCard->card = "Card Normal";
  level.AddNewNode(std::move(talonCard));
  return level.ToJson();
}

}  // namespace

TEST_CASE("cards are laid from the bottom up, each row from the left") {
  Garden garden({{"levels/three_noCheater.json", LevelWithCardsAt({{3, 1}, {5, 0}, {2, 0}})}});
  const HastyPlayer player(garden.app, "three_noCheater");
  std::vector<int> ids;
  for (const auto& card : player.game.boardCards) ids.push_back(card->GetElementId());
  // Ids follow the order of adding. The two cards at y 0 come first, x 2 (id 2) before x 5 (id 1),
  // and then id 0 at y 1.
  CHECK(ids == std::vector{2, 1, 0});
  CHECK(Vec2(player.game.boardCards[0]->Owner().WorldPosition()) == Vec2(2, 0));
}

TEST_CASE("no card is laid after one that lies outside the board") {
  Garden garden({{"levels/outside_noCheater.json", LevelWithCardsAt({{0, 0}, {20, 1}, {0, 2}})}});
  const HastyPlayer player(garden.app, "outside_noCheater");
  CHECK(garden.app.logger->TakeErrors() ==
        std::vector<std::string>{"THERE IS A CARD OUTSIDE THE LEVEL!!!!!!"});
  // The card at x 20 is itself laid and counted; the one at y 2, which comes after it, is not.
  CHECK(player.game.boardCards.size() == 2);
}

TEST_CASE("a level that can't be played is not loaded, and who asked for it is told") {
  Garden garden({
      {"levels/empty.json", ""},
      {"levels/damaged.json", R"({ "levelNodes": [)"},
      {"levels/unfit.json", R"({ "levelNodes": [] })"},
      {"levels/strange.json", R"({ "levelNodes": [{ "$type": "CardElement", "card": "Card Moon" },
          { "$type": "TalonCardElement", "id": 1, "card": "Card Normal" }] })"},
  });
  MinigameManager& game = TheLevel();
  for (const std::string name : {"missing", "empty", "damaged", "unfit", "strange"}) {
    CAPTURE(name);
    int loaded = 0, failed = 0;
    LevelGenerator::AssignLevelName(name);
    // Both counters are read without a frame in between, so the failure has to be told before
    // LoadLevel returns.
    LevelGenerator::LoadLevel(game.Do([&] { ++loaded; }), 0, game.Do([&] { ++failed; }));
    CHECK(loaded == 0);
    CHECK(failed == 1);
    CHECK(garden.app.logger->TakeErrors().back() == "LEVEL COULD NOT BE LOADED!");
  }
}

TEST_CASE("without a name, the next level of the player's progress is loaded") {
  Garden garden;
  TheLevel().levelProgress = 1;
  LevelGenerator::AssignLevelName("");
  LevelGenerator::LoadLevel({}, 0);
  CHECK(LevelGenerator::levelName() == "t1_b20");
}
