// The deal that chooses faces by plan, in the running game.

#include <regex>

#include "game/BoardCard.h"
#include "game/BoardCardItem.h"
#include "game/Game.h"
#include "game/Garden.h"
#include "game/Pile.h"
#include "game/Talon.h"
#include "levels/AdhocMinigameController.h"
#include "levels/LevelSetup.h"
#include "levels/MinigameBotController.h"
#include "levels/SolitaireBot.h"
#include "levels/deal/DifficultyRules.h"
#include "levels/deal/LevelScenarioController.h"
#include "model/DifficultyModule.h"
#include "model/ModelManager.h"
#include "solo/HastyPlayer.h"

namespace {

// The faces of all cards that were played, in their order.
std::string PlayAndTell(HastyPlayer& player, int seed) {
  player.StartAgain(seed);
  player.PlayToEnd();
  std::string faces;
  for (const auto& card : player.game.pile()->pilledCards) {
    faces += card->cardValues.ToString() + ", ";
  }
  return faces;
}

// Whether somebody wins who overlooks every tenth card that fits, and draws instead.
bool WinsInDreams(MinigameManager& game) {
  // Only turns with a fitting card and a talon left are counted, since an empty talon ends the
  // condition below before the increment. So the 10th, 20th and so on are passed over, but with an
  // empty talon a fitting card is always played, as nothing could be drawn instead.
  int seen = 0;
  while (!game.gameFinished()) {
    const auto matches = game.minigameBotController().bot().GetFirstMatches();
    const bool isTalonEmpty = game.talon()->talonCards.empty();
    if (!matches.empty() && (isTalonEmpty || ++seen % 10 != 0)) {
      matches[0]->cardItem->Play(*matches[0], true);
    } else if (!isTalonEmpty) {
      // Has to come before the draw, while the pile still shows the card on which the overlooked
      // one would have fitted.
      game.CheckIfMissedMatch();
      game.GetTaloonCard();
    } else {
      // Nothing fits and nothing is left to draw, so the level is lost.
      return false;
    }
  }
  return true;
}

}  // namespace

TEST_CASE("one seed and the same play give the same cards, whatever was played before") {
  Garden garden;
  std::string first;
  {
    HastyPlayer player(garden.app, "t1_b20");
    first = PlayAndTell(player, 77);
    // Rules out that the comparisons below hold only because hardly a card was played.
    CHECK(first.size() > 60);
    CHECK(PlayAndTell(player, 78) != first);
    CHECK(PlayAndTell(player, 77) == first);
  }
  // Another level in between, then a new player on the old one: neither may change what seed 77
  // deals.
  HastyPlayer(garden.app, "t4_b24").PlayToEnd();
  HastyPlayer player(garden.app, "t1_b20");
  CHECK(PlayAndTell(player, 77) == first);
}

TEST_CASE("a card that shows its face from the start has one, also below others") {
  const std::string level = *Folder(PROJECT_FOLDER "/content").Read("levels/t1_b20.json");
  // The altered copy takes the place of the real level. In it, cards that were hidden at first
  // show their faces from the start, so each face has to be set before the first move.
  Garden garden({{"levels/t1_b20.json",
      std::regex_replace(level, std::regex(R"re(("isRevealedAtStart":)false)re"), "$1true")}});
  const HastyPlayer player(garden.app, "t1_b20");
  for (const auto& card : player.game.boardCards) CHECK(card->cardValues.CheckIfCardIsSet());
}

TEST_CASE("an extra card can lie below any number of others, and one beside them at once") {
  LevelSetup level;
  // Built from the bottom up, as a greater z lies deeper: the extra card at depth 40 (z = 4) has
  // the 40 normal cards 39 to 0 above it. The one at -1 stands aside at x = 3 and is the topmost
  // of all, so nothing covers it.
  for (int depth = 40; depth >= -1; --depth) {
    const bool isExtra = depth == 40 || depth == -1;
    std::unique_ptr<CardElement> card =
        isExtra ? std::make_unique<ExtraCardElement>() : std::make_unique<CardElement>();
    card->card = isExtra ? "Card Extra" : "Card Normal";
    card->color = CardColor::None;
    card->value = CardValue::None;
    card->amount = 1;
    card->position = {depth == -1 ? 3 : 0, 1, 0.1f * static_cast<float>(depth)};
    level.AddNewNode(std::move(card));
  }
  auto talonCard = std::make_unique<TalonCardElement>();
  talonCard->card = "Card Normal";
  level.AddNewNode(std::move(talonCard));

  Garden garden({{"levels/deep_e.json", level.ToJson()}});
  HastyPlayer player(garden.app, "deep_e");
  for (const int seed : {1, 2}) {  // the second with cards that have lain elsewhere
    player.StartAgain(seed);
    player.PlayToEnd();
    CHECK(player.game.pile()->pilledCards.size() > 10);
  }
}

TEST_CASE("a butterfly gets what it wants, also twice, and whatever else is still covered") {
  const std::string level = LevelFile(
      {.board = "8C, 7D, coins under coins under coins under 2S under 2C under 2D under 6S",
          .talon = "KD 2C",
          .pieces = {"butterfly 8C H H"}});
  // The lookahead spares faces whose value starts with 12; the others are all overwritten with one
  // and the same pair of numbers.
  const std::regex facesButTwos(R"re("color":\d,"value":(?!12)\d+)re");
  Garden garden({{"levels/shy_bf_sc.json",
      std::regex_replace(level, facesButTwos, R"re("color":4,"value":13)re")}});
  HastyPlayer player(garden.app, "shy_bf_sc");
  for (const int seed : {1, 2, 3}) {
    player.StartAgain(seed);
    // No card has been played yet, so the deal itself must have given hearts to each card that
    // lies open.
    for (const auto& card : player.game.revealedBoardCards) {
      CHECK(card->cardValues.color == CardColor::Hearts);
    }
  }
}

TEST_CASE("a hasty player wins about as many levels as planned") {
  Garden garden;
  HastyPlayer player(garden.app, "t155_b30");
  player.game.levelScenarioController().adhocConfig.winRate = 70;
  int wins = 0;
  for (int seed = 1; seed <= 100; ++seed) {
    player.StartAgain(seed);
    wins += player.PlayToEnd();
  }
  // 70 of 100 are planned. By chance the number strays by about 4.6, the root of 100 * 0.7 * 0.3,
  // so 56 to 84 leaves some three times that on either side.
  CHECK(wins > 55);
  CHECK(wins < 85);
}

TEST_CASE("who overlooks a card now and then still wins most easy levels") {
  Garden garden;
  int wins = 0, games = 0;
  for (const char* level : {"t11_b20", "t13_b20", "t43_b35", "t57_b22"}) {
    TheLevel().levelProgress = 20;  // nothing is forgiven any more
    HastyPlayer player(garden.app, level);
    const std::string easy = ModelManager::GetModule<DifficultyModule>()->GetSeeds(1, level);
    for (const int seed : SplitNumbers(easy)) {
      player.StartAgain(seed);
      wins += WinsInDreams(player.game);
      ++games;
    }
  }
  // More than two thirds, without a division: of 30 games 20 aren't enough, as 60 > 60 fails, but
  // 21 are.
  CHECK(3 * wins > 2 * games);
}

TEST_CASE("the model switches between two ways of dealing") {
  Garden garden({{"model/difficulty.json",
      R"({ "adhoc.new.same.stack.breaking": 1, "adhoc.new.board.cards.counting": 1 })"}});
  HastyPlayer player(garden.app, "t1_b20");
  const AdhocABTestData& ways = player.game.levelScenarioController().adhocConfig.abTestData;
  // This one isn't named in the settings above, so it stays off while the two that are set to 1 go
  // on.
  CHECK_FALSE(ways.isNewStreakBreakingEnabled);
  CHECK(ways.isNewSameStackBreakingEnabled);
  CHECK(ways.isNewBoardCardsCountingEnabled);
  CHECK(player.PlayToEnd() == player.game.boardCards.empty());
}

TEST_CASE("the seed of a game: a developer's own, the one to be tried, or any") {
  Game game({.board = "8C", .talon = "KD 2C"});
  AdhocMinigameController& deal = game.manager().adhocMinigameController();
  deal.GenerateSeed("a level without seeds");
  CHECK(deal.currentSeed > 0);
  MinigameBotController& tried = game.manager().minigameBotController();
  tried.selectedSeeds = "5_7";
  tried.InitSelectedSeeds();
  // Both kinds of seed are set now, and the developer's own wins over 5_7. Back at 0 it counts as
  // none, and the first one to be tried, 5, is taken.
  deal.debugSeed = 77;
  deal.GenerateSeed("");
  CHECK(deal.currentSeed == 77);
  deal.debugSeed = 0;
  deal.GenerateSeed("");
  CHECK(deal.currentSeed == 5);
  tried.selectedSeeds = "";
  tried.InitSelectedSeeds();
  deal.GenerateSeed("");
  CHECK(deal.currentSeed != 5);
}

TEST_CASE("a card of a shallower stack was the wrong one when a deeper one fitted") {
  // 6H lies on the pile in each case, so 5S and 7D fit and 8D doesn't. In the first case 7D has a
  // card below it and 5S has none, so taking 5S passes over the deeper stack.
  const struct {
    const char* board;
    const char* taken;
    bool isWrong;
  } cases[] = {
      {"2C under 7D, 5S", "5S", true}, {"2C under 7D, 5S", "7D", false},
      {"2C under 8D, 5S", "5S", false},           // the deeper one didn't fit
      {"2C under 3C under 7D, 5S", "5S", false},  // only stacks of two count
      {"2C under 7D, 3C under 5S", "5S", false},  // as deep
  };
  for (const auto& [board, taken, isWrong] : cases) {
    CAPTURE(std::string(board));
    Game game({.board = board, .talon = "KD 6H"});
    game.Tap(taken).Wait(1);
    CHECK(game.manager().adhocMinigameController().CheckIfPlayerPickedWrongStack() == isWrong);
  }
}
