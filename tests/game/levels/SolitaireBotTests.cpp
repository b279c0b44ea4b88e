/*
 * Checks the bot that plays levels to grade their seeds, and the dealing and talon steering that
 * decide how a game ends. The first tests work on made-up BotInfo records: requirements judge
 * single runs, buckets collect seeds by the share of runs that meet a requirement, and SeedInfos
 * writes the runs as text. Grade then lets the real bot play whole levels and gathers one
 * LevelInfo for each size of talon. The last tests set up small boards or many seeds to see single
 * choices and rates of winning.
 */
#include "levels/SolitaireBot.h"

#include "game/BoardCard.h"
#include "game/Game.h"
#include "game/Garden.h"
#include "game/Pile.h"
#include "game/Talon.h"
#include "levels/AdhocMinigameController.h"
#include "levels/MinigameBotController.h"
#include "levels/deal/LevelScenarioController.h"
#include "solo/HastyPlayer.h"

namespace {

BotInfo Run(const std::string& sequence, int cardsLeft = 0, int seed = 5) {
  return {.seed = seed, .cardsLeftOnBoard = cardsLeft, .sequence = sequence};
}

// The given text starts in the middle of a key and brings the closing quote along: BoardCards":
// {...} becomes "DifficultyRequirementBoardCards": {...}. The key chooses the kind of requirement,
// and its ownership passes from the wrapper to the caller.
std::unique_ptr<DifficultyRequirement> Requirement(const std::string& json) {
  DifficultyCoreRequiremntWrapper wrapper;
  FromJson("{ \"req\": { \"DifficultyRequirement" + json + " } }", "a test", wrapper);
  return std::move(wrapper.req);
}

// Lets the bot play a level as its configuration says.
std::vector<LevelInfo> Grade(
    Garden& garden, const std::string& seeds, const std::string& level = "t1_b20") {
  MinigameBotController& controller = TheLevel().minigameBotController();
  // The configuration is changed in place, so what a test sets in it beforehand, such as
  // cardsLeftCutoff, stays in force unless it is set again here.
  BotConfig& config = App::State<Content>().Get<BotConfig>("bot/Careful");
  config.levels = {level};
  config.runsPerSeed = 3;
  // One addition of five cards means that a level is played twice, with its own talon and with one
  // that is five cards longer.
  config.talonAdditionInterval = 5;
  config.talonAdditionAmount = 1;
  controller.botConfig = config;
  controller.selectedSeeds = seeds;
  std::vector<LevelInfo> played;
  controller.onLevelPlayed = [&played](const LevelInfo& level) { played.push_back(level); };
  // Opening the level sets the bot going, so the configuration, the seeds and the callback must be
  // in place by now.
  HastyPlayer player(garden.app, level);
  // The limit of 1000 frames, nearly 17 seconds of play, ends the loop even if the bot doesn't
  // finish.
  for (int frame = 0; frame < 1000 && !controller.bot().IsFinished(); ++frame) {
    garden.app.Step(1 / 60.0);
  }
  // The callback refers to the local list, and the controller lives on in the garden, so it must
  // be cleared before this returns.
  controller.onLevelPlayed = {};
  return played;
}

}  // namespace

TEST_CASE("requirements look at how a game of the bot went") {
  // In a sequence, B is a card taken from the board and T one drawn from the talon. " B B T B" has
  // streaks of 2 and 1, and just the first lies within 2 to 5, so the amount is 1; a disqualifying
  // length of 2 turns the same run down.
  const struct {
    const char* requirement;
    BotInfo run;
    bool holds;
  } cases[] = {
      {R"(BoardCards": { "minCards": 1, "maxCards": 3 })", Run("", 3), true},
      {R"(BoardCards": { "minCards": 1, "maxCards": 3 })", Run("", 4), false},
      {R"(Streaks": { "minAmount": 1, "maxAmount": 1, "minLength": 2, "maxLength": 5 })",
          Run(" B B T B"), true},
      {R"(Streaks": { "minAmount": 1, "maxAmount": 1, "minLength": 2, "maxLength": 5,
          "disqualifyinglength": 2 })",
          Run(" B B T B"), false},
      {R"(TalonStartSequence": { "length": 2 })", Run(" T T B"), true},
      {R"(TalonStartSequence": { "length": 2 })", Run(" T T T B"), false},
      {R"(TalonSequence": { "length": 3 })", Run(" B T T T"), false},
      {R"(TalonSequence": { "length": 3 })", Run(" T T B T"), true},
      {R"(RewardCount": { "minRewards": 1, "maxRewards": 1 })", Run(" B (WILD_CARD) T"), true},
      {R"(RewardType": { "rewardIds": ["WILD_CARD", "CURRENCY"], "checkAll": true })",
          Run(" B (WILD_CARD) T"), false},
      {R"(TalonCountOnLastReward": { "cardsLeftWhenBoosterRecieved": 1 })", Run(" B (WILD_CARD) T"),
          true},
      {R"(TalonCountOnLastReward": { "cardsLeftWhenBoosterRecieved": 1 })",
          Run(" B (WILD_CARD) T T"), false},
      {R"(WinByShovel": { "minAmount": 1, "maxAmount": 2 })",
          {.cardsLeftOnBoard = 4, .stacks = {3, 1}}, true},
      {R"(WinByShovel": { "minAmount": 1, "maxAmount": 2 })",
          {.cardsLeftOnBoard = 5, .stacks = {3, 1}}, false},
  };
  // A talon sequence of length 3 is refused when the draws follow each other; " T T B T" has three
  // draws too, but passes. After the last reward, one draw holds and two don't. Stacks of 3 and 1
  // cover 4 cards left on the board, but not 5.
  for (const auto& [requirement, run, holds] : cases) {
    CAPTURE(std::string(requirement));
    CAPTURE(run.sequence);
    CHECK(Requirement(requirement)->Check(run) == holds);
  }
}

TEST_CASE("a seed comes into a bucket by its runs, and the order of further requirements counts") {
  // The requirement without limits is met by the two runs that cleared the board and missed by the
  // one with 2 cards left. That is 66.7 percent, so a rate of 66 is reached and 67 is not.
  const std::string won = R"("req": { "DifficultyRequirementBoardCards": {} })";
  const std::string overrides = "{ " + won + R"(, "rate": 60, "overridesAll": true })";
  const std::string fails = "{ " + won + R"(, "rate": 70, "nessesary": true })";
  const std::string adds = "{ " + won + R"(, "rate": 10 })";
  const struct {
    int rate;
    std::string more;
    std::string seeds;  // "5" and how it came in
  } cases[] = {{66, "", "5_"}, {67, "", ""}, {0, fails + ", " + overrides, ""},
      {0, overrides + ", " + fails, "1_5_"}, {0, adds, "0_5_"},
      {0, adds + ", " + overrides, "2_5_"}};
  // With a core rate of 0 the further requirements decide. The necessary one asks for 70 and
  // fails, which shuts the seed out unless the override, met at 60, comes before it. The number
  // before the seed is 0 for a plain addition, 1 for an override in first place and 2 for one in
  // second.
  for (const auto& [rate, more, seeds] : cases) {
    CAPTURE(rate);
    CAPTURE(more);
    DifficultyBucket bucket;
    FromJson(R"({ "id": "easy", "coreReqWrappers": { )" + won + ", \"rate\": " +
                 std::to_string(rate) + R"( }, "additionalReqWrappers": [)" + more + "] }",
        "a test", bucket);
    DifficultyConfig difficulties;
    // The bucket has to be moved, because its wrappers are the single owners of their
    // requirements.
    difficulties.buckets.push_back(std::move(bucket));
    LevelInfo level;
    level.InitDiffToSeedDict(difficulties);
    // A call without runs must leave the buckets as they are; there is no share to work out from
    // zero runs.
    level.AssingSeedToBuckets(difficulties, {});
    level.AssingSeedToBuckets(difficulties, {Run(""), Run(""), Run("", 2)});
    CHECK(level.SeedsToDifficulty() == "easy " + seeds + "\n");
  }
}

TEST_CASE("the file of the runs tells their moves in short") {
  LevelInfo level;
  // Two runs of seed 5 and one of seed 7 show that a new seed starts after a blank line.
  level.infos = {Run(" T T B B B T"), Run("", 3), Run(" B (WILD_CARD) B", 0, 7)};
  level.infos[1].stacks = {2, 1};
  level.infos.push_back(Run(" B"));
  level.infos.back().isOmitted = true;
  const std::string text = level.SeedInfos();
  CHECK(text.find("Sequence:  2T 3B 1T\n") != std::string::npos);
  CHECK(text.find("cards left on board: 3, scissors: 0, stacks: s2s1") != std::string::npos);
  CHECK(text.find("__\n\nseed: 7,") != std::string::npos);
  // The text ends with the run of seed 7, so the omitted run behind it is not written. A reward
  // parts the moves around it into counts of their own, even when both are B.
  CHECK(text.ends_with(" 1B (WILD_CARD) 1B\n"));
}

TEST_CASE(
    "the bot plays each seed with each talon, and a seed it has played always goes the same way") {
  Garden garden;
  const auto played = Grade(garden, "5_7");
  REQUIRE(played.size() == 2);
  CHECK(played[1].talonCards == played[0].talonCards + 5);
  std::vector<int> seeds;
  for (const BotInfo& run : played[0].infos) seeds.push_back(run.seed);
  CHECK(seeds == std::vector{5, 5, 5, 7, 7, 7});

  const auto again = Grade(garden, "7_5");
  REQUIRE(again.size() == 2);
  // Now seed 7 comes first: its first run, at place 0, was at place 3 before, and the third run of
  // seed 5 went from place 2 to 5. A run may therefore depend on its seed and its number, but not
  // on the games played before it.
  CHECK(again[0].infos[0].sequence == played[0].infos[3].sequence);
  CHECK(again[0].infos[5].sequence == played[0].infos[2].sequence);
}

TEST_CASE("what weeds bring is told as an average of all runs, also of a seed that is given") {
  for (const int givenSeed : {0, 5}) {
    CAPTURE(givenSeed);
    Garden garden;
    // A seed other than 0 takes the place of the selected ones. Seeds 5 and 7 with three runs each
    // make 6 runs, the given seed alone makes 3.
    TheLevel().minigameBotController().seed = givenSeed;
    App::State<Content>().Get<BotConfig>("bot/Careful").cardsLeftCutoff = -1;
    std::string told;
    const auto listening = garden.app.logger->Listen([&told](const LogEntry& entry) {
      if (entry.message.find("Weed card was spawned") != std::string::npos) told = entry.message;
    });
    Grade(garden, "5_7", "t71_b17_weed");
    CAPTURE(told);
    CHECK(told.find(givenSeed ? " in 3 runs" : " in 6 runs") != std::string::npos);
    // A division by zero runs would show up as "inf" in the text.
    CHECK(told.find("inf") == std::string::npos);
  }
}

TEST_CASE("the deal makes a level easy or hard") {
  Garden garden;
  HastyPlayer player(garden.app, "t155_b30");
  const auto wins = [&player](int winRate) {
    // The rate is set before StartAgain, since it is the new deal that must follow it.
    player.game.levelScenarioController().adhocConfig.winRate = winRate;
    int won = 0;
    for (int seed = 3; seed < 103; ++seed) {
      player.StartAgain(seed);
      won += player.PlayToEnd();
    }
    return won;
  };
  // Both sides play the same 100 seeds, so the rate makes the difference. A margin of 30 games is
  // asked for, not exact numbers.
  CHECK(wins(100) > wins(0) + 30);
}

TEST_CASE("the bot chooses by its strategies") {
  // The 6H lies open, so 7D and 5S both fit and the strategy has to choose. The 7D uncovers a card
  // while the 5S covers none; then the 5S has two cards below it against one. For streaks, 5-4-3
  // beats a lone 7, and 7-8-9 beats a lone 5.
  const struct {
    std::vector<BotStrategyName> strategies;
    const char* board;
    const char* taken;
  } cases[] = {
      {{BotStrategyName::MostReveals}, "2C under 7D, 5S", "Seven of Diamonds"},
      {{BotStrategyName::DeepestStack}, "2C under 7D, 2H under 3C under 5S", "Five of Spades"},
      {{BotStrategyName::HighestStreak}, "7D, 5S, 4H, 3C", "Five of Spades"},
      {{BotStrategyName::HighestStreak}, "7D, 5S, 8H, 9C", "Seven of Diamonds"},
  };
  for (const auto& [strategies, board, taken] : cases) {
    CAPTURE(std::string(board));
    Game game({.board = board, .talon = "KD 6H"});
    BotConfig config;
    config.strategiesQueue = strategies;
    MinigameBotController& controller = game.manager().minigameBotController();
    controller.botConfig = config;
    BoardCard& top = *game.manager().pile()->PeekAtTopPileCard();
    const auto matches = controller.bot().GetFirstMatches();
    CHECK(matches.size() == 2);
    CHECK(controller.bot().TakeBoardCard(top, matches)->ToString() == taken);
  }
}

TEST_CASE("the talon is steered to the end that the level is meant to have, late in the game") {
  for (const bool shouldWin : {true, false}) {
    CAPTURE(shouldWin);
    // Without help neither card of the talon goes with the Eight; against a win, both do.
    Game game({.board = "QC under 8C", .talon = shouldWin ? "KD 2C 3S 6H" : "JD 9C 3S 6H"});
    MinigameBotController& controller = game.manager().minigameBotController();
    controller.CheckIfTalonCheaterIsEnabled("t1_b1");
    // Of the two values, 1 is to lead to a card that fits and 5 to one that doesn't, as the last
    // check shows.
    controller.SetExpectedValue(shouldWin ? 1 : 5);
    const std::string talon = game.Talon();
    game.Draw().Wait(1);
    // Drawing takes the card at the right end, so an untouched talon is the beginning of the
    // former one.
    CHECK(talon.starts_with(game.Talon()));  // it is too early

    const auto open = game.manager().revealedBoardCards;
    const std::string before = game.Talon();
    controller.HandleTalonManipulation();
    // Left alone, the next card would be the 2C, which doesn't fit the 8C, or in the other case
    // the 9C, which does. The talon has to change for either end, while the board stays as it
    // lies.
    CHECK(game.Talon() != before);
    CHECK(game.manager().revealedBoardCards == open);
    CHECK(game.IsFaceDown("QC"));
    CHECK_FALSE(game.IsFaceDown("8C"));
    game.Draw().Wait(1);
    CHECK(game.manager().IsMatchingCardOnBoard() == shouldWin);
  }
}
