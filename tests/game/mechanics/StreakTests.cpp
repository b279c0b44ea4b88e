/*
 * Plays streaks from the tap that completes one to the coins or cards it pays, and back again by
 * undo. StreakGame makes the reward known in advance, so that a test can say what has to come. A
 * reward isn't paid in the moment of the tap: tests wait until the manager has stopped paying, or
 * pick their moment to act in between. The last two tests ask the rules alone for lengths and
 * rewards.
 */
#include <algorithm>
#include <set>
#include <vector>

#include "engine/Sprite.h"
#include "engine/TestFinger.h"
#include "game/Game.h"
#include "game/MinigameState.h"
#include "game/Pile.h"
#include "game/Talon.h"
#include "game/WinGameState.h"
#include "levels/AdhocMinigameController.h"
#include "levels/deal/DeterministicRNG.h"
#include "mechanics/Booster.h"
#include "mechanics/CardRewards.h"
#include "mechanics/StreakManager.h"
#include "mechanics/StreakRules.h"
#include "player/CurrencyManager.h"
#include "screens/StateMachineManager.h"

namespace {

// A game whose streaks all pay the same.
struct StreakGame : Game {
  explicit StreakGame(const LevelText& level, const char* reward = "streaks/Coins")
      : Game(level), streaks(*Manager::Get<StreakManager>()) {
    // The rewards are replaced before GenerateRewards(), so that what it prepares comes from this
    // one alone.
    streaks.rewards = {App::State<Content>().Get<Reward>(reward)};
    streaks.GenerateRewards();
  }

  void WaitForReward() {
    WaitUntil([this] { return !streaks.IsPaying(); });
  }

  StreakManager& streaks;
};

}  // namespace

TEST_CASE(
    "a full streak pays once, and the next one is longer unless all its cards had one colour") {
  const struct {
    const char* board;
    std::vector<const char*> taken;
    int nextStreak;
  } cases[] = {
      {"7D, 8C, 9H, 2S", {"7D", "8C", "9H"}, 4},
      {"7D, 8H, 9H, 2S", {"7D", "8H", "9H"}, 3},
      {"7C, 8S, 9S, 2S", {"7C", "8S", "9S"}, 3},
      {"7C, 8S, 9H, 2S", {"7C", "8S", "9H"}, 4},
  };
  // The first streak has 3 cards. Clubs with spades, or hearts with diamonds, keep the next one at
  // 3; a card of the other colour makes it 4.
  for (const auto& [board, taken, nextStreak] : cases) {
    CAPTURE(board);
    StreakGame game({.board = board, .talon = "KD 6H"});
    const int coins = Coins();
    for (const char* face : taken) {
      // Checked before each tap, so also with two of the three cards taken: nothing is paid early.
      CHECK(Coins() == coins);
      game.Tap(face).Wait(0.2);
    }
    game.WaitForReward();
    CHECK(game.streaks.streakCoinsRewardSum > 0);
    CHECK(Coins() == coins + game.streaks.streakCoinsRewardSum);
    CHECK(game.streaks.currentMaxStreak == nextStreak);
    CHECK(game.streaks.currentStreakValue == 0);
  }
}

TEST_CASE("a talon card ends the streak") {
  StreakGame game({.board = "7D, 8C, 9H, 2S, 3S", .talon = "4D 8D 6H"});
  game.Tap("7D").Wait(0.5).Draw().Wait(1);
  CHECK(game.streaks.currentStreakValue == 0);
  // Two cards after the draw. Had the Seven still counted, they would have made 3 and paid; as it
  // is, they are one short.
  game.Tap("9H").Wait(0.5).Tap("8C").Wait(3);
  CHECK(game.streaks.streakCoinsRewardSum == 0);
  CHECK(game.streaks.IsStreakAlmostCompleted());
}

// The reward comes half a second after its card: the bar shows it first.
TEST_CASE(
    "undo takes a streak's reward back, whether it has come or not, and the same one comes again") {
  for (const char* reward :
      {"streaks/Coins", "streaks/OneCard", "streaks/TwoCards", "streaks/WildCard"}) {
    // Before the reward comes, just after it has begun to come, and with all of it landed.
    for (const double seconds : {0.1, 0.6, 4.0}) {
      CAPTURE(reward);
      CAPTURE(seconds);
      StreakGame game({.board = "7D, 8C, 9H, 2S", .talon = "KD 4D 6H", .undos = 5}, reward);
      game.Tap("7D").Wait(1).Tap("8C").Wait(1);
      const int coins = Coins();
      const size_t talon = game.manager().talon()->talonCards.size();

      game.Tap("9H").Wait(seconds).Undo().Wait(3);
      if (game.Pile() != "6H 7D 8C") game.Undo().Wait(3);  // cards were flying to the talon
      CHECK(game.Pile() == "6H 7D 8C");
      CHECK(Coins() == coins);
      CHECK(game.streaks.streakCoinsRewardSum == 0);  // the end of the level shows it
      CHECK(game.manager().talon()->talonCards.size() == talon);
      CHECK(game.streaks.currentStreakValue == 2);
      CHECK(game.streaks.currentMaxStreak == 3);

      game.Tap("9H").Wait(4);
      // Just one of the two grows: the coins by the first reward, the talon by the others.
      CHECK((Coins() > coins) != (game.manager().talon()->talonCards.size() > talon));
      CHECK(game.manager().state() == GameState::Playing);
    }
  }
}

TEST_CASE("a streak's coins can pay for its own undo, and the purse is empty then") {
  StreakGame game({.board = "7D, 8C, 9H, 2S", .talon = "KD 6H", .undos = 0});
  const Booster& undo = *game.manager().minigameState->connector()->boosters[0];
  const int price = Manager::Get<BoosterManager>()->GetPrice(undo);
  // The streak pays 100, which makes up the price to the coin.
  OwnCoins(price - 100);
  game.Tap("7D").Wait(1).Tap("8C").Wait(1).Tap("9H").Wait(3);
  CHECK(Coins() == price);
  game.Undo();
  // The undo costs the whole price and also reverts the streak's 100, yet the purse stops at 0.
  CHECK(Coins() == 0);
  game.Wait(1);
  CHECK(Coins() == 0);  // so says the server
  CHECK(game.Pile() == "6H 7D 8C");
}

TEST_CASE(
    "cards of a streak that is undone in a hurry leave the game, and come again as they were") {
  StreakGame game(
      {.board = "7D, 8C, 9H, 2S, 5S", .talon = "KD 6H", .undos = 5}, "streaks/TwoCards");
  auto& reward = dynamic_cast<CardOnTopReward&>(*game.streaks.rewards[0]);
  reward.matchCount = 2;
  reward.matchProbability = 100;
  const auto preparedFaces = [&game] {
    std::set<std::string> faces;
    // With a set the order doesn't matter, and two equal faces would count as one and fail the
    // check for 2.
    for (const auto& card : game.streaks.WaitingCards()) faces.insert(card->cardValues.ToString());
    return faces;
  };
  game.Tap("7D").Wait(1).Tap("8C").Wait(1).Tap("9H");
  const std::set<std::string> faces = preparedFaces();
  CHECK(faces.size() == 2);
  game.Undo();
  // After the undo no card may stay in the world without a state.
  CHECK(std::ranges::none_of(FindAllInWorld<BoardCard>(),
      [](const Ref<BoardCard>& card) { return card->currentState == CardState::None; }));
  game.Wait(1).Tap("9H");
  CHECK(preparedFaces() == faces);
}

TEST_CASE("two cards that are taken back from the talon fly away side by side") {
  StreakGame game({.board = "7D, 8C, 9H, 2S", .talon = "KD 6H", .undos = 5}, "streaks/TwoCards");
  game.Tap("7D").Wait(1).Tap("8C").Wait(1).Tap("9H").Wait(4);
  // A copy, since undo takes the cards off the talon's own list. The King is at 0, the two won
  // cards are at 1 and 2.
  const std::vector<Ref<BoardCard>> talon = game.manager().talon()->talonCards;
  game.Press("Undo");
  for (int frame = 0; frame < 25; ++frame) {
    game.Wait(0.02);
    const Vec3 apart = talon[1]->Owner().WorldPosition() - talon[2]->Owner().WorldPosition();
    CHECK(glm::length(Vec2(apart)) < 0.2f);
  }
}

TEST_CASE("two streaks in a hurry pay twice") {
  StreakGame game({.board = "7D, 8H, 9D, 10H, JD, QH, 2S", .talon = "KD 6H"});
  const int coins = Coins();
  // All are red, so the second streak is also 3 long, and six cards fill exactly two. The taps
  // follow each other without a wait.
  for (const char* face : {"7D", "8H", "9D", "10H", "JD", "QH"}) game.Tap(face);
  CHECK(game.Pile() == "6H 7D 8H 9D 10H JD QH");
  game.Wait(4);
  CHECK(game.streaks.streakCoinsRewardSum == 2 * 100);
  CHECK(Coins() == coins + 2 * 100);
}

// Else the faces that follow would depend on how fast the player goes on.
TEST_CASE("the deal counts a streak's cards from the moment they are earned") {
  StreakGame game({.board = "7D, 8C, 9H, 2S", .talon = "KD 6H"}, "streaks/TwoCards");
  AdhocMinigameController& deal = game.manager().adhocMinigameController();
  game.Tap("7D").Wait(0.5).Tap("8C").Wait(0.5);
  CHECK(deal.GetTalonCardsCount() == 1);
  game.Tap("9H");
  // The two count at once, before they have arrived; when they have, they mustn't be counted
  // again.
  CHECK(deal.GetTalonCardsCount() == 1 + 2);
  game.WaitForReward();
  CHECK(deal.GetTalonCardsCount() == 1 + 2);
}

TEST_CASE("the card that wins a level still completes its streak") {
  StreakGame game({.board = "7D, 8C, 9H", .talon = "KD 6H"}, "streaks/TwoCards");
  const auto& talon = game.manager().talon()->talonCards;
  const float height = talon[0]->Owner().WorldPosition().y;
  // The Nine empties the board and completes the streak in one move.
  game.Tap("7D").Wait(0.5).Tap("8C").Wait(0.5).Tap("9H");
  // The talon is paid when all its cards lie there.
  game.WaitUntil([&talon] { return talon.back()->backRenderer->color.a < 1; });
  for (const Ref<BoardCard>& card : talon) {
    // A card still on its way would be off the talon's height, which was taken from its lowest
    // card before the first tap.
    CHECK(std::abs(card->Owner().WorldPosition().y - height) < 0.2f);
  }
  game.WaitFor<WinGameState>();
  CHECK(game.manager().talon()->talonCards.size() == 3);
}

TEST_CASE("a won card that is drawn before it has set off for the talon lies on the pile") {
  Game game({.board = "2S, 9S", .talon = "KD 3C 4C 5C 6H"});
  auto& wildCard = App::State<Content>().Get<CardAtRandomReward>("streaks/WildCard");
  for (int i = 0; i < 2; ++i) {  // the second one waits for the first
    wildCard.AddMove(1, false);
    wildCard.ClaimReward(1, false);
  }
  game.Wait(0.7);
  // Taps every 0.02 seconds until nothing is left, so won cards are drawn in the middle of their
  // payment. The pile gets the Six, four cards from the talon and two wild ones: 7.
  while (!game.manager().talon()->talonCards.empty()) {
    TestFinger{game.app}.Tap(game.manager().talon()->Owner());
    game.Wait(0.02);
  }
  game.Wait(2);
  const auto& pile = game.manager().pile()->pilledCards;
  CHECK(pile.size() == 7);
  // All must lie where the lowest one does: a flight to the talon that went on after the draw
  // would carry its card away.
  for (const Ref<BoardCard>& card : pile) {
    CHECK(glm::distance(card->Owner().WorldPosition(), pile[0]->Owner().WorldPosition()) < 1e-3f);
  }
  CHECK_FALSE(Manager::Get<StreakManager>()->IsPaying());
}

TEST_CASE("the talon never jumps when a card is drawn, however near to the flight of a won one") {
  // At 60 frames a second, 45 of them are 0.75 seconds.
  for (const int framesBefore : {0, 45}) {  // it sets off then, and has just landed
    CAPTURE(framesBefore);
    Game game({.board = "2S, 9S", .talon = "KD 3C 4C 5C 6H"});
    game.Wait(1);
    auto& wildCard = App::State<Content>().Get<CardAtRandomReward>("streaks/WildCard");
    const Ref<BoardCard> lowest = game.manager().talon()->talonCards[0];
    const Vec3 start = lowest->Owner().WorldPosition();
    const float way = glm::distance(start,
        game.manager().talon()->talonCards[1]->Owner().WorldPosition());  // to the next place
    wildCard.AddMove(1, false);
    wildCard.ClaimReward(1, false);

    float farthest = 0;  // in a frame
    for (int frame = 0; frame < 120; ++frame) {
      if (frame == framesBefore) game.manager().GetTaloonCard();
      const Vec3 before = lowest->Owner().WorldPosition();
      game.app.Step(1 / 60.0);
      // Keeps the biggest move in one frame. Sliding to the next place takes many small ones; a
      // jump would cover that way at once and exceed half of it.
      farthest = std::max(farthest, glm::distance(lowest->Owner().WorldPosition(), before));
    }
    CHECK(farthest < way / 2);
    CHECK(glm::distance(lowest->Owner().WorldPosition(), start) < 1e-3f);  // one came, one went
  }
}

TEST_CASE("streaks have their lengths, and pay what the level wants first") {
  Game game({.board = "7D, 8C, 9H", .talon = "KD 6H"});
  const auto lengths = [](StreakRules& rules) {
    std::vector<int> all;
    for (int level = 0; level < 7; ++level) all.push_back(rules.GetNextStreakAmount(level));
    return all;
  };
  ModelStreakRules byModel;
  byModel.maxStreakAmount = 5;
  // The first is 3 and each next one is longer by one, up to a limit: 5 as set here, 7 in the
  // plan's rules below.
  CHECK(lengths(byModel) == std::vector{3, 4, 5, 5, 5, 5, 5});
  ScenarioStreakRules byPlan;
  CHECK(lengths(byPlan) == std::vector{3, 4, 5, 6, 7, 7, 7});

  byPlan.AddReward({1, "WILD_CARD"});
  byPlan.AddReward({50, "CURRENCY"});
  CHECK(byPlan.GetReward().amount == 1);
  CHECK(byPlan.GetReward().amount == 50);
  CHECK(byPlan.GetReward().amount == 50);  // the last one again
  // Three rewards were taken and four are reverted: the plan must stop at its first one.
  byPlan.OnRewardReverted();
  byPlan.OnRewardReverted();
  byPlan.OnRewardReverted();
  byPlan.OnRewardReverted();
  CHECK(byPlan.PeekReward().reward->id == "WILD_CARD");
}

TEST_CASE(
    "what streaks pay takes a hundred draws of the level's chance, and repeats with its seed") {
  Game game({.board = "7D, 8C, 9H", .talon = "KD 6H"});
  std::vector<std::string> paid[2];
  for (auto& ids : paid) {
    // Has to come before GenerateRewards(), which draws from the level's chance.
    game.manager().SetRandom(std::make_unique<DeterministicRNG>(5));
    ModelStreakRules rules;
    rules.GenerateRewards();
    for (int i = 0; i < 120; ++i) ids.push_back(rules.GetReward().reward->id);

    // A generator with the same seed makes a hundred draws by itself. If both then give the same
    // next number, the rules have drawn a hundred times too, though 120 rewards were asked for.
    DeterministicRNG untouched(5);
    for (int i = 0; i < 100; ++i) untouched.Next(0, 9);
    CHECK(game.manager().random().NextUInt32() == untouched.NextUInt32());
  }
  CHECK(paid[0] == paid[1]);
  CHECK(std::ranges::count(paid[0], "CURRENCY") > 10);
}
