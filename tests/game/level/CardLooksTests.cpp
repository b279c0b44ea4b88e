/*
 * Checks what cards show while they change, are cut, are taken or are offered for choice. Most
 * tests lay out a tiny table from text and act on single cards; one plays a real level instead, to
 * see colours that come from the deal. Results are read from the scene objects themselves: which
 * children are active, the names of their pictures, their drawing order and their world positions.
 */
#include <set>

#include "engine/Image.h"
#include "engine/Sprite.h"
#include "engine/TestFinger.h"
#include "game/CardPromptButton.h"
#include "game/CutCard.h"
#include "game/Game.h"
#include "game/LoadLevelState.h"
#include "game/MinigameState.h"
#include "game/MorphingFrame.h"
#include "levels/AdhocMinigameController.h"

TEST_CASE("the frame of a changing card tells how it changes") {
  using Variation = NormalCardVariationType;
  const struct {
    std::string face;
    // The rows share one table, so the 3D is given three variations in turn, and each pass sets up
    // a fresh frame for it.
    Variation variation;
    std::string arrows, picture;
  } cases[] = {{"3S", Variation::ChangingCharger, "Up", "cards/arrow_black"},
      {"3D", Variation::ChangingDischarger, "Down", "cards/arrow_red"},
      {"3D", Variation::Morphing, "Black Red", ""}, {"3D", Variation::None, "gone", ""}};
  Game game({.board = "3S, 3D", .talon = "KD 6H"});
  for (const auto& [face, variation, arrows, picture] : cases) {
    CAPTURE(arrows);
    BoardCard& card = game.Card(face);
    card.normalCardVariation = variation;
    const Ref<SceneObject> frame =
        App::State<Content>().Get<Template>("cards/MorphingFrame").Instantiate(&card.Owner());
    // Init may remove the frame: for a card without a variation the reference is expected to be
    // empty afterwards, so the code below tests it before use.
    frame->Get<MorphingFrame>().Init(card);

    std::string seen;
    for (const char* arrow : {"Up", "Down", "Black", "Red"}) {
      const Ref object = frame ? frame->At(std::string("Body/") + arrow) : nullptr;
      if (!object || !object->IsActive()) continue;
      // Active arrows are collected in the fixed order of the loop, so a morphing card gives
      // "Black Red" and never the reverse.
      seen += (seen.empty() ? "" : " ") + std::string(arrow);
      if (!picture.empty()) CHECK(object->Get<Sprite>().picture->name == picture);
    }
    CHECK((frame ? seen : "gone") == arrows);
  }
}

TEST_CASE("the arrow of a changing card has the colour that the deal gives the card") {
  Garden garden;
  garden.app.Play(1);
  // A fixed seed gives the same deal on each run. It has to be set before the level is started.
  TheLevel().adhocMinigameController().debugSeed = 1;
  LoadLevelState::Play("t111_b36_chan", 111);
  garden.app.Play(8);
  std::set<std::string> seen;
  for (const Ref<MorphingFrame>& frame : FindAllInWorld<MorphingFrame>()) {
    // Relies on the order of the suits in the enum: those up to Diamonds count as red.
    const bool isRed = frame->FindAbove<BoardCard>()->cardValues.color <= CardColor::Diamonds;
    const std::string arrow = frame->Owner().At("Body/Down")->Get<Sprite>().picture->name;
    CHECK(arrow == (isRed ? "cards/arrow_red" : "cards/arrow_black"));
    seen.insert(arrow);
  }
  // Both colours must have turned up; otherwise a deal without frames, or with one colour only,
  // would pass the loop unchecked.
  CHECK(seen.size() == 2);
}

TEST_CASE("a card that is cut falls apart, the later one above the earlier") {
  Game game({.board = "8C under 7D, 9S", .talon = "KD 6H"});
  int lowest = 0;
  for (const char* face : {"7D", "9S"}) {
    CAPTURE(face);
    const float x = game.Card(face).Owner().WorldPosition().x;
    // The cut runs straight up through the card, so the halves part to the left and right.
    game.Card(face).CutCard({0, 0, 0}, {0, 1, 0});
    SceneObject& halves = FindInWorld<CutCard>()->Owner();
    const Ref<SceneObject> left = halves.At("Left"), right = halves.At("Right");
    CHECK(left->At("Front")->Get<Sprite>().order >= lowest);
    CHECK(right->At("Front")->Get<Sprite>().order > left->At("Front")->Get<Sprite>().order);
    // If the right half is drawn at 5, the next card's left half must be at 6 or higher, so the
    // pairs don't interleave.
    lowest = right->At("Front")->Get<Sprite>().order + 1;

    game.Wait(0.3);
    CHECK(left->WorldPosition().x < x);
    CHECK(right->WorldPosition().x > x);
    game.Wait(1);
    // The halves must be gone by now, also because the next round finds its own by searching the
    // world.
    CHECK_FALSE(FindInWorld<CutCard>());
  }
  // Cutting the 7D has to uncover the card below, just as taking it would.
  CHECK_FALSE(game.IsFaceDown("8C"));
}

TEST_CASE("the coins of a taken card rise below its middle, however it has leaned") {
  Game game({.board = "7D, 3D", .talon = "KD 6H"});
  SceneObject& card = game.Card("7D").Owner();
  card.SetWorldAngles({0, 0, 40});
  // Taken before the tap, since the card leaves its place afterwards. If the coins' offset turned
  // with the 40 degrees of the card, x would differ.
  const Vec3 place = card.WorldPosition();
  const Ref<SceneObject> coins = game.Card("7D").currencyAnimation;
  game.Tap("7D");
  CHECK(coins->WorldPosition().x == doctest::Approx(place.x));
  CHECK(coins->WorldPosition().y < place.y - 0.5f);
}

TEST_CASE("a player can choose from a row of cards, which is used again") {
  Game game({.board = "3S, 3D", .talon = "KD 6H"});
  int chosen = 0;
  const Action choose(game.manager(), [&chosen] { ++chosen; });
  MinigameState& screen = *game.manager().minigameState;
  const Card queen{CardColor::Hearts, CardValue::Queen, "card.normal"};
  screen.ShowCardsPrompt({queen, {CardColor::Spades, CardValue::None, ""}, queen}, choose);
  // The second row is shorter than the first: a button left over from the three cards would make
  // the count below 3.
  screen.ShowCardsPrompt({{CardColor::Spades, CardValue::None, ""}, queen}, choose);
  game.Wait(1);

  const auto buttons = FindAllInWorld<CardPromptButton>();
  REQUIRE(buttons.size() == 2);
  // A card without a value shows just its suit, one with a value its full face.
  CHECK(buttons[0]->Get<Image>().picture->name == "cards/suit_s");
  CHECK(buttons[1]->Get<Image>().picture->name == "cards/hQ");
  TestFinger{game.app}.Tap(buttons[1]->Owner());
  // The action was handed over with both rows, but one tap may run it only once.
  CHECK(chosen == 1);
}
