#include "LevelDrawing.h"

#include <doctest/doctest.h>

#include "LevelPlan.h"
#include "Stacking.h"
#include "TestApp.h"
#include "levels/LevelSetup.h"

namespace {

template <class Kind>
Kind& Only(const LevelSetup& level) {
  const auto found = level.GetElementOfType<Kind>();
  REQUIRE(found.size() == 1);
  return *found[0];
}

}  // namespace

TEST_CASE("a drawing tells cards by their number in the line and pieces by their place") {
  TestApp app;
  const LevelSetup level = ReadDrawing(R"(
      talon 1
      stack 3 -4 0 to -4 1.5 coin 1 vine 2 3 open 2
      row 2 0 0.5 to 2 0.5 falling
      blanket -1 -0.6 to 3 1.6 green
      row 1 1 0.5 weed
      later row 2 4 2 to 6 2 extra 2 brings 5
      cookie -4 1.5 wants 10 A
      clam 5 -0.5 wants 4
      later both row 1 -6 2.5)");

  const auto cards = level.GetElementOfType<CardElement>();
  REQUIRE(cards.size() == 10);
  CHECK(cards[0]->card == "Card SC");
  CHECK(Only<ExtraCardElement>(level).amount == 5);
  CHECK(cards[1]->isUnderVine);
  CHECK(cards[1]->isRevealedAtStart);
  CHECK_FALSE(cards[2]->isRevealedAtStart);
  CHECK(cards[2]->card == "Card Normal");
  CHECK(cards[3]->ItemName() == "Card Changing");
  CHECK(level.GetElementOfType<ChangingCardElement>().size() == 2);

  const auto& cookie = Only<BlockerElement>(level);
  CHECK(cookie.cards == std::vector{Card{.value = CardValue::Ten}, Card{.value = CardValue::Ace}});
  CHECK(cookie.blockedElementsIDs == std::vector{2});

  const auto& weed = Only<WeedElement>(level);
  CHECK(weed.blanketIndex == 0);
  CHECK(weed.weededCards == std::vector{cards[6], cards[7]});
  CHECK(Only<BlanketElement>(level).nodesBelow == std::vector<LevelElement*>{cards[3], cards[4]});
  CHECK(Only<ClamCrackerElement>(level).cardsInside == std::vector{cards[8], cards[9]});
}

TEST_CASE("a drawing says which values the deck has") {
  TestApp app;
  const LevelSetup level = ReadDrawing("deck 7 to A continuous\nrow 1 0 0");
  CHECK(level.lowestValue == CardValue::Seven);
  CHECK(level.highestValue == CardValue::Ace);
  CHECK(level.continousSet);
  CHECK(ReadDrawing("row 1 0 0").lowestValue == CardValue::Two);
}

TEST_CASE("a line that makes no sense is refused with its number") {
  TestApp app;
  const std::pair<const char*, const char*> cases[] = {
      {"deck 7 to B", "a value like 10 or K is needed, not B"},
      {"deck A to 5", "a deck goes up, and its aces are the highest"},
      {"row 0 0 3", "it needs a number of cards, like 4"},
      {"blanket -1 0 pink", "a blanket goes from corner to corner"},
      {"cookie 0 0", "it doesn't say what the piece wants"},
      {"cookie 0 0 wants H", "a value like 10 or K is needed, not H"},
      {"butterfly 0 0 wants 5", "a suit like H is needed, not 5"},
      {"rope 0 0 to 0.2 0", "both ends of the rope are on the same card"},
      {"rope 0 0 to 3 0", "no rope can hold coin, wind and extra cards: they go by themselves"},
      {"rope 0 0 to 6 0", "there is no card for an end of the rope"},  // it comes later
      {"row 1 0 3 wind vine", "no vine can hold coin, wind and extra cards: they go by themselves"},
  };
  for (const auto& [line, problem] : cases) {
    CAPTURE(std::string(line));
    const std::string cards = "row 2 0 0 to 3 0 coin 2\nrow 1 -3 0 weed\nlater row 1 6 0\n";
    CHECK_THROWS_WITH(ReadDrawing(cards + line), ("line 4: " + std::string(problem)).c_str());
  }
}

TEST_CASE("cards with which a player gets stuck are found") {
  TestApp app;
  CHECK(FindStuckCards(ReadDrawing("talon 1\nstack 2 0 0 to 0 1\nrow 1 3 0\nrope 0 1 to 3 0"))
            .empty());
  // Each waits for the other.
  CHECK(FindStuckCards(ReadDrawing("talon 1\nstack 2 0 0 to 0 1\nrope 0 -0.5 to 0 1")).size() == 2);
  // The clam holds the only card that it could count.
  CHECK(
      FindStuckCards(ReadDrawing("talon 1\nrow 1 0 0\nclam 0 0 wants 1\nlater row 1 3 0")).size() ==
      2);
  // Each butterfly may get one card, and neither the second.
  const std::string butterflies = "\nboth butterfly 4 0 wants H S";
  CHECK(FindStuckCards(ReadDrawing("talon 1\nboth row 1 4 0\nrow 3 -1.5 0 to 1.5 0" + butterflies))
            .empty());
  CHECK(FindStuckCards(ReadDrawing("talon 1\nboth row 1 4 0\nrow 2 -1 0 to 1 0" + butterflies))
            .size() == 4);
  // Each would set the card free from the other.
  CHECK(
      FindStuckCards(ReadDrawing("talon 1\nrow 3 -3 0 to 3 0\nrope 0 0 to 3 0\ncookie 0 0 wants 5"))
          .size() == 1);
  // A chain of two ropes holds, a third one isn't followed.
  const std::string chain = "talon 1\nrow 4 -3 0 to 3 0\nrope -3 0 to -1 0\nrope -1 0 to 1 0";
  CHECK(FindStuckCards(ReadDrawing(chain)).empty());
  CHECK(FindStuckCards(ReadDrawing(chain + "\nrope 1 0 to 3 0")).size() == 1);
  // A wind that lies free takes cards away before the first is played.
  CHECK(FindStuckCards(ReadDrawing("talon 1\nrow 2 0 0 to 3 0 wind 1")).size() == 1);
  CHECK(FindStuckCards(ReadDrawing("talon 1\nrow 2 0 0 to 3 0 wind 1\nrow 1 0 1")).empty());
  // Without a card on it, a blanket is never unrolled.
  const std::string covered = "talon 1\nrow 2 0 0 to 3 0\nblanket -1 -1 to 4 1";
  CHECK(FindStuckCards(ReadDrawing(covered)).size() == 1);
  CHECK(FindStuckCards(ReadDrawing(covered + "\nrow 1 0 0")).empty());
  // Wild cards don't fit on each other. One that lies on another card goes first; below it, a coin
  // goes by itself.
  const std::pair<const char*, bool> wildCards[] = {
      {"row 2 0 0 to 3 0 wild", true},
      {"row 2 0 0 to 3 0 wild 2\nrow 1 0 1 wild", false},
      {"row 2 0 0 to 3 0 wild 2 coin 1\nrow 1 0 1 wild", true},
  };
  for (const auto& [cards, isStuck] : wildCards) {
    CAPTURE(std::string(cards));
    CHECK(FindStuckCards(ReadDrawing("talon 1\n" + std::string(cards))).empty() != isStuck);
  }
}

TEST_CASE("a plan shows cards of which neither is on top") {
  TestApp app;
  const std::string plan = DrawPlan(ReadDrawing("both row 1 -0.4 1"));
  constexpr const char* red = "#E2483D";
  CHECK(plan.find(red) != plan.rfind(red));
}

TEST_CASE("cards follow a curve, which may be closed") {
  TestApp app;
  const struct {
    const char* line;
    std::vector<Vec2> places;
    float turn;  // of the second card
  } cases[] = {
      {"row 3 0 0 curve 0 4 4 4 4 0 forward", {{0, 0}, {2, 3}, {4, 0}}, 90},
      {"row 2 0 0 curve 0 2 4 2 4 0 4 -2 0 -2 0 0", {{0, 0}, {4, 0}}, 0},
  };
  for (const auto& [line, places, turn] : cases) {
    CAPTURE(std::string(line));
    const LevelSetup level = ReadDrawing(line);
    const auto cards = level.GetElementOfType<CardElement>();
    REQUIRE(cards.size() == places.size());
    for (size_t i = 0; i < places.size(); ++i) CHECK(Vec2(cards[i]->position) == places[i]);
    CHECK(cards[1]->rotationEuler.z == turn);
  }
  CHECK_THROWS_WITH(ReadDrawing("row 3 0 0 curve 0 4 4 4"),
      "line 1: a curve needs three places for each bend: two to bend it, and its end");
}
