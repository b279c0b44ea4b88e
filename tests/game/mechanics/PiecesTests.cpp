// What lies on the board beside normal cards, and how it goes.

#include <algorithm>

#include "engine/CanvasGroup.h"
#include "engine/RigidBody.h"
#include "engine/Sprite.h"
#include "engine/WorldText.h"
#include "framework/PositionVariables.h"
#include "game/Game.h"
#include "game/LoadLevelState.h"
#include "game/Pile.h"
#include "game/Talon.h"
#include "levels/deal/LevelScenarioController.h"
#include "mechanics/Blanket.h"
#include "mechanics/CardBlocker.h"
#include "mechanics/CardMechanicsController.h"
#include "mechanics/ClamCracker.h"
#include "mechanics/Rope.h"
#include "mechanics/StreakManager.h"
#include "player/Purse.h"

namespace {

// Nothing locked, nothing in the air.
void CheckRest(Game& game) {
  CHECK(game.manager().inputBlock() == BlockInputType::None);
  CHECK(game.manager().cardsMovingToPile.IsFree());
  CHECK(game.manager().cardsToCome.IsFree());
}

std::string Wanted(const CardSymbolBlocker& blocker) {
  std::string wanted;
  for (const Card& card : blocker.cards) {
    // A cookie's cards have a value; a butterfly's have only a suit, which is written instead. The
    // order is that of the blocker's list, with a space after each: "Five Five Jack ".
    wanted += card.value != CardValue::None ? ToString(card.value) : ToString(card.color);
    wanted += " ";
  }
  return wanted;
}

}  // namespace

TEST_CASE("a vine takes the pile's top card, then its own card is free") {
  // In a talon's text the last card opens the pile and the one before it is drawn first; Pile()
  // lists from the bottom up. Here the Six opens, the Eight is drawn, and the Seven fits on it:
  // the vine takes the Eight away, and the Seven stays on the board. The cut counts for the streak
  // although no card has come to the pile.
  Game game({.board = "~7D, 2S", .talon = "KD 8C 6H", .undos = 9});
  StreakManager& streaks = *Manager::Get<StreakManager>();
  game.Draw().Wait(1).Tap("7D").Wait(2);
  CHECK(game.Pile() == "6H");
  CHECK_FALSE(game.Card("7D").IsUnderVine());
  CHECK(streaks.currentStreakValue == 1);
  game.Undo().Wait(2);
  CHECK(game.Pile() == "6H 8C");
  CHECK(game.Card("7D").IsUnderVine());
  CHECK(streaks.currentStreakValue == 0);

  game.Tap("7D").Wait(2).Tap("7D").Wait(1);
  CHECK(game.Pile() == "6H 7D");
  CheckRest(game);
}

TEST_CASE("a card can cut a vine while it still comes from the talon") {
  Game game({.board = "~7D, 2S", .talon = "KD 8C 4H", .undos = 9});
  // No wait between the two: the Eight is still flying. The Seven wouldn't fit on the Four, so
  // only the flying card can have cut the vine.
  game.Draw().Tap("7D").Wait(2);
  CHECK(game.Pile() == "4H");
  CHECK_FALSE(game.Card("7D").IsUnderVine());
  game.Undo().Wait(2);
  CHECK(game.Pile() == "4H 8C");
  CheckRest(game);
}

TEST_CASE("a vine that is cut with the only card on the pile draws the next one") {
  Game game({.board = "~7D, 2S", .talon = "KD 8C 6H", .undos = 9});
  StreakManager& streaks = *Manager::Get<StreakManager>();
  // The vine takes the Six, the only card on the pile, so the Eight is drawn within the same move.
  game.Wait(1).Tap("7D").Wait(2);
  CHECK(game.Pile() == "8C");
  CHECK_FALSE(game.Card("7D").IsUnderVine());
  CHECK(streaks.currentStreakValue == 1);

  // One undo reverts the cut and its draw together, and nothing is left to undo.
  game.Undo().Wait(2);
  CHECK(game.Pile() == "6H");
  CHECK(game.Talon() == "KD 8C");
  CHECK(game.Card("7D").IsUnderVine());
  CHECK(streaks.currentStreakValue == 0);
  CHECK_FALSE(game.CanUndo());
  CheckRest(game);
}

TEST_CASE("a card that has cut a vine lies on the pile again as if it had never left") {
  Game game({.board = "7D, 8C, 9H, 10S, ~JD", .talon = "KD 6H", .undos = 9});
  const auto cardsSeen = [&game] {
    return std::ranges::count_if(game.manager().pile()->pilledCards,
        [](const Ref<BoardCard>& card) { return card->IsVisible(); });
  };
  Manager::Get<StreakManager>()->areStreaksEnebled = false;  // they may blow the vine away
  for (const char* card : {"7D", "8C", "9H", "10S"}) game.Tap(card).Wait(1);
  const auto seenBefore = cardsSeen();
  game.Tap("JD").Wait(2).Undo().Wait(2);
  CHECK(game.Pile() == "6H 7D 8C 9H 10S");
  CHECK(cardsSeen() == seenBefore);
}

TEST_CASE("a vine lets cards change when it is cut, and not while it can't be") {
  Game game({.board = "~7D, ^8S, 2S", .talon = "KD 8C 6H", .undos = 9});
  BoardCard& rising = game.Card("9S");  // by the card that opens the pile
  game.Wait(1);
  {
    // With just the Six on the pile a cut needs a draw, and a locked talon refuses that. The tap
    // must then change nothing, not even the card that would rise. The braces release the lock
    // before the next tap.
    const Hold lock = game.manager().LockInput(BlockInputType::Talon);
    game.Tap("7D");
  }
  CHECK(rising.cardValues.value == CardValue::Nine);

  game.Tap("7D").Wait(2);  // the cut, and the draw that it needs
  // Two steps up, Nine to Ten to Jack, and one undo takes back both.
  CHECK(rising.cardValues.value == CardValue::Jack);
  game.Undo().Wait(2);
  CHECK(rising.cardValues.value == CardValue::Nine);
  game.Tap("7D").Wait(2);
  CHECK(rising.cardValues.value == CardValue::Jack);
}

TEST_CASE("a cookie goes when all its cards have come, and undo brings back symbols alone") {
  Game game({.board = "9C under 8C, 5H, 6S, 5D, 6C, JS",
      .talon = "KD 10C 4H",
      .undos = 9,
      .pieces = {"cookie 8C 5 5 J"}});
  const Ref<CardSymbolBlocker> cookie = FindInWorld<CardSymbolBlocker>();
  CHECK(Wanted(*cookie) == "Five Five Jack ");
  game.Tap("5H").Wait(1).Undo().Wait(1);
  // The Five that undo returns goes to the end of the list, so the order differs from the start.
  CHECK(Wanted(*cookie) == "Five Jack Five ");
  game.Tap("5H").Wait(1).Tap("6S").Wait(1).Tap("5D").Wait(1);
  CHECK(Wanted(*cookie) == "Jack ");
  game.Tap("8C");
  CHECK_FALSE(game.IsOpen("8C"));

  game.Wait(2).manager().EnableCardChecking(false);  // whatever the streak has put on the talon
  game.Tap("JS").Wait(2);
  CHECK(Wanted(*cookie) == "");
  CHECK(game.IsOpen("8C"));
  // The Jack's move is taken back, but a cookie that has gone stays away, and the Eight stays
  // open.
  game.Undo().Wait(1);
  CHECK(game.IsOpen("8C"));
  CheckRest(game);
}

TEST_CASE("a butterfly waits for suits, in any order") {
  Game game({.board = "8C, 7D, 6S", .talon = "KD 8H", .pieces = {"butterfly 8C S D"}});
  game.Tap("7D").Wait(1);
  CHECK_FALSE(game.IsOpen("8C"));
  game.Tap("6S").Wait(2);
  CHECK(game.IsOpen("8C"));
}

TEST_CASE("a clam counts cards in a row, and each undo gives back what its move has changed") {
  Game game({.board = "2S, 7D, 8C, 6S",
      .talon = "KD 5H 6H",
      .undos = 9,
      .pieces = {"clam 2S 3 10D 10S"}});
  const Ref<ClamCracker> clam = FindInWorld<ClamCracker>();
  CHECK(clam->GetStreakLeftToOpen() == 3);
  const auto check = [&](int left) { CHECK(clam->GetStreakLeftToOpen() == left); };
  // Left to open: 3 at first, then 2 and 1 by the two cards, 3 again by the draw, 2 by the Six.
  // The undos go back through the same numbers; that of the draw has to bring back 1, not 3. The
  // comma lets the wait end before the count is read.
  game.Tap("7D").Wait(1), check(2);
  game.Tap("8C").Wait(1), check(1);
  game.Draw().Wait(1), check(3);
  game.Tap("6S").Wait(1), check(2);
  game.Undo().Wait(1), check(3);
  game.Undo().Wait(1), check(1);
  game.Undo().Wait(1), check(2);
  game.Undo().Wait(1), check(3);
  CheckRest(game);
}

TEST_CASE("an open clam brings its cards and frees those below, and undo closes it with them") {
  Game game(
      {.board = "2S, 7D, 8C", .talon = "KD 5H 6H", .undos = 9, .pieces = {"clam 2S 2 9D 10S"}});
  const Ref<ClamCracker> clam = FindInWorld<ClamCracker>();
  // The second round shows that an undone clam opens again in the same way.
  for (int round = 0; round < 2; ++round) {
    CAPTURE(round);
    CHECK_FALSE(game.IsOpen("2S"));
    game.Tap("7D").Wait(0.5).Tap("8C").Wait(0.3);
    CHECK_FALSE(game.CanUndo());  // before all of it has happened
    game.Wait(3);
    CHECK(game.IsOpen("2S"));
    CHECK(game.IsOpen("9D"));
    CHECK(game.IsOpen("10S"));
    CHECK(game.manager().boardCards.size() == 3);
    CheckRest(game);

    // Undo takes back the Eight and the clam's cards with it, which leaves the Two and the Eight
    // on the board and one card to go. Another undo, at the end of the round, returns the Seven
    // for the next one.
    game.Undo().Wait(3);
    CHECK(game.manager().boardCards.size() == 2);
    CHECK(clam->GetStreakLeftToOpen() == 1);
    CHECK(game.Card("2S").backRenderer->color.r < 1);  // what is held is darker
    CheckRest(game);
    game.Undo().Wait(1);
  }
  game.Tap("7D").Wait(0.5).Tap("8C").Wait(3).Tap("9D").Wait(3).Tap("10S").Wait(1);
  CHECK(game.Pile() == "6H 7D 8C 9D 10S");
}

TEST_CASE("a card that flies out of a clam covers none on its way") {
  Game game({.board = "2S, 7D, 8C", .talon = "KD 9H", .pieces = {"clam 7D 1 5D"}});
  game.Tap("8C");
  BoardCard& passed = game.Card("2S");
  bool wasCovered = false;
  // Five seconds of frames. The cover is worked out anew in each one, and a single frame in which
  // the Two is covered is remembered.
  for (int frame = 0; frame < 300; ++frame) {
    game.Wait(1 / 60.0);
    passed.DetectOverlay();
    wasCovered |= !passed.IsTop();
  }
  CHECK_FALSE(wasCovered);
  CHECK(game.IsOpen("5D"));
}

TEST_CASE("all that an open clam sets free is one step of the deal, however slow the frames are") {
  for (const double frameSeconds : {1 / 60.0, 0.05}) {
    CAPTURE(frameSeconds);
    Garden garden;
    garden.app.Play(1);
    LoadLevelState::Play("t91_b17_clam", 91);
    garden.app.Play(10);
    const Ref<ClamCracker> clam = FindInWorld<ClamCracker>();
    // A reference, so that it shows the deal as it goes on; `before` keeps the old value.
    const int& steps = TheLevel().levelScenarioController().scenario.currentMove;
    const int before = steps;
    while (clam->GetStreakLeftToOpen() > 0) clam->OnCardTaken();
    // The clam was counted down by direct calls, with no card taken, so the one step is that of
    // the cards it brings and frees.
    garden.app.Play(3, frameSeconds);
    CHECK(steps == before + 1);
    for (const Ref<BoardCard>& card : TheLevel().revealedBoardCards) {
      CHECK(card->cardValues.CheckIfCardIsSet());
    }
  }
}

TEST_CASE("cards in a clam keep a level from being won with the card that opens it") {
  Game game({.board = "7D, 8C", .talon = "KD 6H", .pieces = {"clam 8C 1 9D"}});
  game.Tap("7D").Wait(3);
  CHECK_FALSE(game.manager().gameFinished());
  game.Tap("8C").Wait(0.2).Tap("9D").Wait(1);
  CHECK(game.manager().gameFinished());
}

TEST_CASE("who takes a roped card gets the other, and one undo returns both with the rope") {
  Game game({.board = "7D, 2S, 9C", .talon = "KD 6H", .undos = 9, .pieces = {"rope 7D 2S"}});
  const Ref<Rope> rope = FindInWorld<Rope>();
  for (int round = 0; round < 2; ++round) {
    CAPTURE(round);
    // The Seven fits on the Six and pulls the Two along, though a Two doesn't fit on a Seven.
    game.Tap("7D").Wait(1.5);
    CHECK(game.Pile() == "6H 7D 2S");
    CHECK_FALSE(rope->IsActive());
    game.Undo().Wait(1);
    CHECK(game.Pile() == "6H");
    CHECK(game.IsOpen("7D"));
    CHECK(game.IsOpen("2S"));
    CHECK(rope->IsActive());
    // The rope must be drawn in front of its card again, not just be active.
    CHECK(rope->FindBelow<Sprite>()->order > game.Card("7D").GetSpriteSortingOrder());
    CheckRest(game);
  }
}

TEST_CASE("a rope holds together, however soon its cards are taken back") {
  Game game(
      {.board = "7D, 2S, 9C, 5H, 8C", .talon = "KD 6H", .undos = 99, .pieces = {"rope 7D 8C"}});
  Manager::Get<StreakManager>()->areStreaksEnebled = false;
  const auto links = FindInWorld<Rope>()->Owner().FindAllBelow<RigidBody>();
  // The undo comes 0 to 0.7 seconds after the tap, so that it catches the cards at different
  // points of their way.
  for (int tenths = 0; tenths < 8; ++tenths) {
    CAPTURE(tenths);
    game.Tap("7D").Wait(tenths * 0.1).Undo().Wait(3);
    float widest = 0;
    for (size_t i = 1; i < links.size(); ++i) {
      const Vec3 way = links[i]->Owner().WorldPosition() - links[i - 1]->Owner().WorldPosition();
      widest = std::max(widest, glm::length(Vec2(way)));
    }
    CHECK(widest < 0.12f);  // they are 0.1 long
  }
}

TEST_CASE("a draw between two roped cards is taken back with the second one") {
  Game game({.board = "7D, 2S, 9C", .talon = "KD 10H 6H", .undos = 9, .pieces = {"rope 7D 2S"}});
  // The Ten is drawn while the Two still follows the Seven, and lands between them. The Two and
  // the Ten then count as one step: the first undo takes back both, the second the Seven with the
  // rope.
  game.Tap("7D").Wait(0.1).Draw().Wait(2);
  CHECK(game.Pile() == "6H 7D 10H 2S");
  game.Undo().Wait(1);
  CHECK(game.Pile() == "6H 7D");
  CHECK(game.IsOpen("2S"));
  game.Undo().Wait(1);
  CHECK(game.Pile() == "6H");
  CHECK(game.IsOpen("2S"));
  CHECK(FindInWorld<Rope>()->IsActive());
}

TEST_CASE("ropes hold their cards while one at either end is covered") {
  Game game({.board = "7D, 5S, 9C under 7H, KS",
      .talon = "KD 6H",
      .pieces = {"rope 7D 5S", "rope 5S 9C"}});
  // Both would fit on the Six. The Nine at the far end is under 7H, and through the Five its rope
  // holds the Seven too, so neither tap moves anything.
  game.Tap("7D").Wait(1).Tap("5S").Wait(1);
  CHECK(game.Pile() == "6H");
  game.Tap("7H").Wait(1);
  CHECK(game.IsOpen("7D"));
  CHECK(game.IsOpen("5S"));
  game.Tap("7D").Wait(3);
  CHECK(game.Pile() == "6H 7H");  // a Seven doesn't fit on a Seven
}

TEST_CASE("a chain of roped cards goes to the pile one after the other") {
  Game game({.board = "7D, 2S, 9C, KS",
      .talon = "KD 6H",
      .undos = 9,
      .pieces = {"rope 7D 2S", "rope 2S 9C"}});
  game.Tap("7D").Wait(3);
  CHECK(game.Pile() == "6H 7D 2S 9C");
  game.Undo().Wait(2);
  CHECK(game.Pile() == "6H");
  for (const char* face : {"7D", "2S", "9C"}) CHECK(game.IsOpen(face));
  CheckRest(game);
}

TEST_CASE("a blanket holds its cards until all on it have gone, however they went") {
  Game game({.board = "9S under +2, 10D under 7D, 5C",
      .talon = "KD 6H",
      .undos = 9,
      .pieces = {"blanket 7D"}});
  const Ref<Blanket> blanket = FindInWorld<Blanket>();
  CHECK(blanket->cardsUnderBlanket.size() == 1);
  CHECK_FALSE(game.IsOpen("10D"));
  game.Tap("7D").Wait(1);
  CHECK(game.IsOpen("10D"));
  // Undo puts the Seven back on the blanket, so the Ten is held again and turned face down; the
  // second tap has to free it once more.
  game.Undo().Wait(1);
  CHECK(game.IsFaceDown("10D"));
  game.Tap("7D").Wait(1);
  CHECK(game.IsOpen("10D"));
}

TEST_CASE("a blanket holds no card beside its cloth") {
  Game game({.board = "8C under 7D, 5S", .talon = "KD 6H", .pieces = {"blanket 7D"}});
  FindInWorld<Blanket>()->Owner().scale.x *= 1.7f;  // it ends just before the Five
  BoardCard& beside = game.Card("5S");
  beside.DetectOverlay();
  CHECK(beside.IsTop());
}

TEST_CASE("what lies below two blankets is free when both have gone") {
  Game game({.board = "8C under 7D, 5S under 4S",
      .talon = "KD 3H 6H",
      .pieces = {"blanket 7D", "blanket 4S"}});
  FindAllInWorld<Blanket>()[1]->Owner().scale *= 10;  // so that it covers the Eight, too
  // The first blanket goes with its Seven, but the stretched one still covers the Eight. The Three
  // is then drawn because the Four fits on it.
  game.Tap("7D").Wait(3);
  CHECK(game.IsFaceDown("8C"));
  game.Draw().Wait(1).Tap("4S").Wait(3);
  CHECK(game.IsOpen("8C"));
}

TEST_CASE("a card that comes later below a blanket is free when that has gone") {
  Game game(
      {.board = "8C under 7D, 9S, 5H", .talon = "6S 6H", .pieces = {"blanket 7D", "clam 9S 1 2C"}});
  // The Five opens the clam, and the cloth has to be stretched before the Two lands, so that it
  // finds the blanket on arrival. The Six of spades is drawn later to let the Seven go.
  game.Tap("5H").Wait(0.1);
  FindInWorld<Blanket>()->Owner().scale *= 10;  // so that it lies where the card comes
  game.Wait(5);
  CHECK(game.IsFaceDown("2C"));
  game.Draw().Wait(1).Tap("7D").Wait(3);
  CHECK(game.IsOpen("2C"));
}

TEST_CASE("a weed lets a card grow with each draw until its own card goes") {
  Game game(
      {.board = "%7D, 2S", .talon = "KD 9C 10C JC 6H", .undos = 9, .pieces = {"weed 7D 4D 4S"}});
  game.Draw().Wait(2);
  CHECK(game.IsOpen("4D"));
  CheckRest(game);
  game.Undo().Wait(2);
  CHECK(game.manager().boardCards.size() == 2);
  // Three draws, but the weed has only 4D and 4S to give: with 7D and 2S these make 4.
  game.Draw().Wait(2).Draw().Wait(2).Draw().Wait(2);
  CHECK(game.manager().boardCards.size() == 4);  // both, and no third
  CHECK(game.IsOpen("4S"));
  CheckRest(game);
}

TEST_CASE("a card that changes becomes the same again after an undo") {
  Game game({.board = "^KD, ?7H, 2S", .talon = "KD 9C 10C 6H", .undos = 9});
  // Finds a card by its id, since its face changes. The id must belong to a card on the board,
  // because the search's result is dereferenced at once.
  const auto cardWithId = [&game](int id) {
    return *std::ranges::find(game.manager().boardCards, id, &BoardCard::GetElementId);
  };
  const Ref<BoardCard> rising = cardWithId(0), morphing = cardWithId(1);
  CHECK(rising->cardValues.value == CardValue::Ace);  // by the card that opened the pile
  const Card before = morphing->cardValues;
  game.Draw().Wait(1);
  CHECK(rising->cardValues.value == CardValue::Two);
  const Card after = morphing->cardValues;
  CHECK(after.value != before.value);
  CHECK(after.color != before.color);
  game.Undo().Wait(1);
  CHECK(rising->cardValues.value == CardValue::Ace);
  CHECK(morphing->cardValues.ToString() == before.ToString());
  // The same draw must lead to the same face, so the change isn't chosen afresh after an undo.
  game.Draw().Wait(1);
  CHECK(morphing->cardValues.ToString() == after.ToString());
}

TEST_CASE("the wind of a lost level takes the pieces along with the cards") {
  Game game(
      {.board = "8C under 7D, 9S", .talon = "KD 6H", .pieces = {"blanket 7D", "cookie 9S 5"}});
  game.manager().GameOver();
  game.Wait(2);
  CHECK(FindInWorld<CardSymbolBlocker>()->Get<CanvasGroup>().alpha == 0);
  CHECK(FindInWorld<Blanket>()->Get<CanvasGroup>().alpha == 0);
}

TEST_CASE("a wild card that is covered again can't be taken") {
  Game game({.board = "wild under 7D, 2S", .talon = "KD 6H"});
  const auto& cards = game.manager().boardCards;
  // The id is 0 for the first card in the text. The Ref is a copy, so it doesn't depend on how the
  // moves change the list.
  const auto wild = *std::ranges::find(cards, 0, &BoardCard::GetElementId);
  game.Tap("7D").Wait(1);
  CHECK(wild->currentState == CardState::OnBoardRevealed);
  game.Undo().Wait(1);
  CHECK(wild->currentState == CardState::OnBoardHidden);
}

TEST_CASE("extra and coin cards act as soon as nothing lies on them, also at the start") {
  Game game({.board = "+3, coins, 9S under +2 under 7D, 2S", .talon = "KD 6H"});
  game.Wait(4);
  CHECK(game.Pile() == "6H");
  // The King and three more; the Six has opened the pile. The +2 still waits under 7D and makes it
  // 6 later.
  CHECK(game.manager().talon()->talonCards.size() == 4);
  const int coins = FindInWorld<Purse>()->collectedItems;
  CHECK(coins > 0);
  game.Tap("7D").Wait(4);
  CHECK(game.manager().talon()->talonCards.size() == 6);
  CHECK(game.IsOpen("9S"));
  CHECK(game.manager().boardCards.size() == 2);
  CheckRest(game);
}

TEST_CASE("a lesson points at a special card that still lies there, however quick the player is") {
  Game game({.board = "coins under 7D, coins under 8H", .talon = "KD 6H"});
  // The Seven uncovers one coin card, which acts and leaves. The other still lies under the Eight
  // and is then the first on the board, and the shown position has to be its own.
  game.Wait(1).Tap("7D").Wait(4);
  const BoardCard& left = *game.manager().boardCards.at(0);
  const auto& shown = App::State<Content>().Get<Vector3Variable>("positions/Special");
  CHECK(shown.value == left.Owner().WorldPosition());
}

// They leave before their clips have quite ended, and went on with them when they were dealt again.
TEST_CASE("cards that have given what they bring are seen again in the next level") {
  Game game({.board = "+3, coins, 9S under +2 under 7D, 2S", .talon = "KD 6H"});
  game.app.Play(5, 0.02);
  game.Start().Wait(1);
  for (const auto& cards : {game.manager().boardCards, game.manager().talon()->talonCards}) {
    for (const Ref<BoardCard>& card : cards) CHECK(card->IsVisible());
  }
}
