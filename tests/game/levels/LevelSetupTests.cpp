/*
 * Checks the data of a level: reading it from JSON, linking its elements, asking for cards,
 * changing the talon, copying and finding faults. Most levels here are put together from short
 * element texts and read by LevelSetup::FromJson. Elements name each other by id;
 * AssignNodesFromIds turns these ids into references, which the tests of weeds, clams and copies
 * need before they look. An element's id is meant to equal its place in levelNodes, so the ids in
 * these texts count up from 0.
 */
#include "levels/LevelSetup.h"

#include "TestApp.h"
#include "game/BoardItem.h"

namespace {

LevelSetup Read(const std::string& elements) {
  // "level" is the name that the reader puts in front of its error messages.
  return LevelSetup::FromJson(R"({ "levelNodes": [)" + elements + "] }", "level");
}

// A card with an id, and what else its file says.
std::string CardText(
    int id, const std::string& more = "", const std::string& kind = "CardElement") {
  // The type is written with a module after a comma, as in "CardElement, Any.Module", and the
  // reader must find the kind by the part before it. With more given, the result is for example {
  // "$type": "CardElement, Any.Module", "id": 3, "state": 2}.
  return R"({ "$type": ")" + kind + R"(, Any.Module", "id": )" + std::to_string(id) +
         (more.empty() ? "" : ", " + more) + "}";
}

std::vector<int> IdsOf(const auto& elements) {
  std::vector<int> ids;
  for (const auto& element : elements) ids.push_back(element->id);
  return ids;
}

using Ids = std::vector<int>;

}  // namespace

TEST_CASE("what a level file leaves out has its default, and unknown keys are skipped") {
  // A null for "card" is accepted like a missing key, and the unknown key has a list and an object
  // inside, which must be skipped as a whole.
  const LevelSetup level = Read(CardText(0, R"("nobodyKnows": [1, { "x": null }], "card": null)") +
                                "," + CardText(1, "", "RopeElement"));
  CHECK(level.lowestValue == CardValue::Two);
  CHECK(level.highestValue == CardValue::Ace);
  const CardElement& card = *level.GetElementOfType<CardElement>().at(0);
  CHECK(card.color == CardColor::Hearts);
  CHECK(card.forcedSuit == CardColor::None);
  CHECK(card.spawnPosition == CardSpawnPosition::Up);
  CHECK(card.blanketIndex == -1);
  CHECK(card.state == LevelElementState::Revealed);
  const RopeElement& rope = *level.GetElementOfType<RopeElement>().at(0);
  CHECK(rope.name == "Rope Item");
  CHECK(rope.colorHex == "#ff0000");
}

TEST_CASE("a level that was written reads the same again") {
  const std::string text =
      R"({"$type":"LevelSetup, Levels","levelNodes":[)"
      R"({"$type":"ChangingCardElement, Levels","normalCardVariationType":2,"color":4,"value":13,)"
      R"("forcedSuit":4,"spawnPosition":6,"card":"Card Changing","isCardSet":false,)"
      R"("isUnderVine":true,"amount":0,"isRevealedAtStart":false,"isCardSetManually":false,)"
      R"("isBlocked":false,"layer":0,"blanketIndex":-1,"position":{"x":-1.45,"y":2.1,"z":0.3},)"
      R"("rotationEuler":{"x":0.0,"y":0.0,"z":345.5},"scale":{"x":1.0,"y":1.0,"z":1.0},"id":0,)"
      R"("state":1,"type":"ChangingCardElement","nodesAboveIds":[],"nodesBelowIds":[],)"
      R"("isColorForced":false},)"
      R"({"$type":"BlockerElement, Levels","cards":[{"$type":"Card, Levels","value":4,"color":4,)"
      R"("cardId":null}],"blockedElementsIDs":[0],"blocker":"Cookie","position":)"
      R"({"x":0.0,"y":0.0,"z":0.0},"rotationEuler":{"x":0.0,"y":0.0,"z":0.0},)"
      R"("scale":{"x":0.0,"y":0.0,"z":0.0},"id":1,"state":1,"type":"BlockerElement",)"
      R"("nodesAboveIds":[],"nodesBelowIds":[]}],)"
      R"("boardGenerated":true,"continousSet":false,"lowestValue":12,"highestValue":0})";
  // The text is compared letter by letter, so the order of keys, the nulls and the form of numbers
  // matter: -1.45 must not come back with more digits, nor 0.0 as 0.
  CHECK(LevelSetup::FromJson(text, "level").ToJson() == text);
}

TEST_CASE("what is no level is refused with the place of the fault") {
  // Elements are counted from 0. In the third-level case the empty first element is accepted, and
  // the fault is told for element 1. The id 3000000000 is refused because it is beyond the largest
  // 32-bit int, 2147483647.
  const std::pair<std::string, std::string> cases[] = {
      {"", "level: "},
      {"[]", "level: needs a level"},
      {R"({ "levelNodes": null })", "level: needs a list of elements"},
      {R"({ "levelNodes": [{}, { "position": { "x": 1, "y": 2 } }] })",
          "level, element 1: \"position\" needs the numbers x, y and z"},
      {R"({ "levelNodes": [{ "$type": "CardElement", "value": 14 }] })",
          "level, element 0: \"value\" needs a number from 0 to 13"},
      {R"({ "levelNodes": [{ "id": 3000000000 }] })", "level, element 0: \"id\" needs"},
      {R"({ "levelNodes": [{ "nodesAboveIds": null }] })",
          "level, element 0: \"nodesAboveIds\" needs a list"},
      {R"({ "levelNodes": [{ "$type": "SpaceshipElement" }] })",
          "level, element 0: \"$type\" names no kind of element: SpaceshipElement"},
  };
  for (const auto& [text, message] : cases) {
    CAPTURE(text);
    try {
      LevelSetup::FromJson(text, "level");
      // FAIL_CHECK notes the failure without throwing, so the catch below doesn't see it and the
      // remaining cases still run.
      FAIL_CHECK("it was read");
    } catch (const std::exception& error) {
      // Only the beginning is compared. For the empty text that is just the name of the level, and
      // the rest of the message is left open.
      CHECK(std::string(error.what()).substr(0, message.size()) == message);
    }
  }
}

TEST_CASE("the talon's cards are only among the cards when they are asked for") {
  const LevelSetup level = Read(CardText(0) + "," + CardText(1, "", "WildCardElement") + "," +
                                CardText(2, "", "TalonCardElement") + "," +
                                CardText(3, R"("state": 2)") + "," + R"({ "id": 4 })");
  // A wild card is found as a card too, but a talon card is not, and neither is element 4, which
  // has no type. Card 3 is among the cards, yet its state 2 keeps it out of the spawned ones.
  CHECK(IdsOf(level.GetElementOfType<CardElement>()) == Ids{0, 1, 3});
  CHECK(IdsOf(level.GetElementOfType<TalonCardElement>()) == Ids{2});
  CHECK(IdsOf(level.GetSpawnedCards()) == Ids{0, 1});
}

TEST_CASE("cards of a weed wait for it, wherever it stands in the list") {
  LevelSetup level =
      Read(CardText(0) + "," + CardText(1, R"("weededCardIds": [2, 0])", "WeedElement") + "," +
           CardText(2));
  // The ids must become references before the states are set, because the weed's cards are to be
  // held back by the weed that names them.
  level.AssignNodesFromIds();
  level.SetElementStates();
  CHECK(IdsOf(level.GetSpawnedCards()) == Ids{1});
  // The weed names 2 before 0, but its cards come out in the order of the level's list. One stands
  // before the weed and one after it.
  CHECK(IdsOf(level.GetElementOfType<WeedElement>()[0]->weededCards) == Ids{0, 2});
}

TEST_CASE("a clam holds the cards that name it, whatever it says itself") {
  LevelSetup level = Read(CardText(0, R"("nodesAboveIds": [2])") + "," + CardText(1) + "," +
                          CardText(2, R"("nodesBelowIds": [1])", "ClamCrackerElement"));
  level.AssignNodesFromIds();
  // Card 0 names the clam as lying above it and is held. Card 1 is named by the clam's own
  // nodesBelowIds, which doesn't count.
  CHECK(IdsOf(level.GetElementOfType<ClamCrackerElement>()[0]->blockedElements) == Ids{0});
}

TEST_CASE("a card lies as deep as there are covered cards on the way up, counted for each way") {
  // 0 is free, 1 lies under it; 2 under two free ones; 3 under the covered 1; 4 under 1 twice
  // removed.
  const LevelSetup level = Read(CardText(0) + "," + CardText(1, R"("nodesAboveIds": [0])") + "," +
                                CardText(2, R"("nodesAboveIds": [0, 5])") + "," +
                                CardText(3, R"("nodesAboveIds": [1])") + "," +
                                CardText(4, R"("nodesAboveIds": [1, 3])") + "," + CardText(5));
  // These numbers are 0 for a free card and otherwise one more than the sum of the depths directly
  // above. Card 2 has 1 + 0 + 0 = 1, card 3 has 1 + 1 = 2, and card 4 has 1 + 1 + 2 = 4, with card
  // 1 counted on both ways.
  const int depths[] = {0, 1, 1, 2, 4, 0};
  for (int id = 0; id < 6; ++id) {
    CAPTURE(id);
    CHECK(ExtraCardElement::GetCardDepth(*level.GetElementFromId(id), level, 0) == depths[id]);
  }
}

TEST_CASE("a talon can grow and shrink, and the other cards keep their ids") {
  TestApp app;
  LevelSetup level =
      Read(CardText(0) + "," + CardText(1, R"("nodesAboveIds": [0])") + "," +
           CardText(2, "", "TalonCardElement") + "," + CardText(3, "", "TalonCardElement"));
  level.AddNewNodeAtRuntime(std::make_unique<TalonCardElement>());
  // The new element goes to the end and takes the next free id, 4, so that ids and places still
  // agree.
  CHECK(IdsOf(level.levelNodes) == Ids{0, 1, 2, 3, 4});
  CHECK(level.levelNodes[1]->nodesAboveIds == Ids{0});
  CHECK(level.levelNodes[4]->name == "TalonCardElement 4");

  // Three removals take all the talon cards, 2, 3 and 4, so the result is the same whichever is
  // drawn first.
  for (int i = 0; i < 3; ++i) level.RemoveRandomNodeOfType<TalonCardElement>();
  CHECK(IdsOf(level.levelNodes) == Ids{0, 1});
}

TEST_CASE("a copy of a level refers to its own cards") {
  LevelSetup level = Read(CardText(0) + "," + CardText(1, R"("nodesAboveIds": [0])"));
  level.AssignNodesFromIds();
  const LevelSetup copy = level;
  // Copied pointers would still lead to the elements of the first level and dangle once it is
  // gone, so a copy has to link its own elements anew.
  CHECK(copy.levelNodes[1]->nodesAbove.at(0) == copy.levelNodes[0].get());
}

TEST_CASE("a level that would break a game is found out") {
  // The talon card has id 1 and so belongs at place 1, behind a card with id 0.
  const std::string talon = CardText(1, "", "TalonCardElement");
  // A sound level gives no problem, which is compared as an empty text. In the loop, 0 lies under
  // 2 and 2 under 0. In the last case place 2 is the rope itself, so its secondCardId 2 names no
  // card.
  const std::pair<std::string, std::string> cases[] = {
      {CardText(0) + "," + talon, ""},
      {"", "it has no elements"},
      {CardText(0), "its talon is empty"},
      {CardText(0, R"("state": 2)") + "," + talon, "no card lies on its board"},
      {CardText(1) + "," + talon, "CardElement 1 stands at place 0"},
      {CardText(0, R"("nodesAboveIds": [7])") + "," + talon,
          "CardElement 0 lies under an element that isn't there"},
      {CardText(0, R"("nodesAboveIds": [2])") + "," + talon + "," +
              CardText(2, R"("nodesAboveIds": [0])"),
          "CardElement 0 lies above itself"},
      {CardText(0, R"("blanketIndex": 0)") + "," + talon,
          "CardElement 0 lies on a blanket that isn't there"},
      {CardText(0) + "," + talon + "," + CardText(2, "", "BlockerElement"),
          "BlockerElement 2 has no symbols"},
      {CardText(0) + "," + talon + "," + CardText(2, R"("secondCardId": 2)", "RopeElement"),
          "RopeElement 2 names a card that isn't there"},
  };
  for (const auto& [elements, problem] : cases) {
    CAPTURE(elements);
    const std::vector<std::string> problems = Read(elements).FindProblems();
    // A level can have several problems; the first one is compared.
    CHECK((problems.empty() ? "" : problems[0]) == problem);
  }
}

TEST_CASE("each kind that levels can name has an id of its own") {
  TestApp app;
  app.Add("assets/rope", R"({ "BoardItem": { "id": "rope" } })");
  app.Add("assets/copy", R"({ "BoardItem": { "id": "rope" } })");
  app.Add("assets/all", R"({ "BoardItemsList": { "items": ["rope", "copy"] } })");
  // The list is checked when it is first asked for. The message names the list, the later kind by
  // its file and the earlier one.
  CHECK_THROWS_WITH(
      App::State<Content>().Get<BoardItemsList>("all"), "assets/all: copy has the same id as rope");
}
