/*
 * Runs the deal against small fake games and checks the plan it makes, the faces it gives and how
 * many random numbers it draws. Level answers with whatever a test last wrote into its fields, so
 * a test sets them, starts the game and changes them again to see how the deal reacts.
 * EventfulTable plays whole games by itself instead. Draw counts are checked along with the faces,
 * because one draw more or less shifts the numbers that follow for a seed.
 */
#include "levels/deal/LevelScenarioController.h"

#include <doctest/doctest.h>

#include "deal/StackTable.h"

namespace {

// A level as it stands when its first cards turn up.
struct Level : IMinigameProvider {
  int GetTalonCardsCount() override { return talonCards; }
  void AdjustTalon(int requiredTalonCards) override { talonCards = requiredTalonCards; }
  int GetBoardCardsCount() override { return boardCards; }
  std::vector<Card> GetRevealedBoardCards() override { return freeCards; }
  void AddRewardsToProvider(const std::vector<OutcomeRewardWrapper>& rewards) override {
    for (const OutcomeRewardWrapper& reward : rewards) streakRewards += reward.rewardId + " ";
  }
  std::vector<Card> GetTalonSpecialCards() override { return talonSpecials; }
  std::vector<SpecialBoardCard> GetSpecialBoardCards() override { return boardSpecials; }
  int GetCurrentStreakValue() override { return streak; }
  int GetMaxStreak() override { return 5; }
  bool CheckIfPlayerPickedWrongStack() override { return isWrongStack; }
  int WhichCardInrRowIsPlayerTakingFromSameStack() override { return cardsOfOneStack; }
  int ChangeNextMatchPropability() override { return mechanicsPropability; }

  // Name, configuration and card counts are handed over here, so a test sets them before this
  // call. Afterwards talonCards holds the length that the plan asked for through AdjustTalon.
  void Start(int seed = 12345) {
    deal.InitData(*this, config, rewards, seed);
    deal.InitializeDeck(CardValue::Two, CardValue::Ace, {});
    deal.OnNewGameStarted(talonCards, boardCards, modificator, name);
  }

  // A step with one new board card beside the free ones; true when it goes on the pile card.
  bool RevealBoardCard(CardValue pileCard) {
    // A default Card has no face yet; the deal writes one into it, which is then compared with the
    // pile card.
    std::vector<Card> newCards(1);
    deal.SetNewRevealedBoardCards({CardColor::Hearts, pileCard}, newCards, freeCards);
    return CheckMatch(pileCard, newCards[0].value);
  }

  // How many of the free cards go on the next talon card.
  int TurnTalonCard() {
    Card card;
    deal.SetNewRevealedTalonCard(card, freeCards);
    return static_cast<int>(std::count_if(freeCards.begin(), freeCards.end(),
        [&](const Card& free) { return CheckMatch(card.value, free.value); }));
  }

  // randomRun counts the numbers drawn in the current game, so the difference is what the action
  // used up.
  int CountDraws(const std::function<void()>& action) {
    const int before = deal.randomRun;
    action();
    return deal.randomRun - before;
  }

  std::string name = "t1_b28";
  int talonCards = 20;
  int boardCards = 28;
  int modificator = 0;
  std::vector<Card> freeCards;
  std::vector<Card> talonSpecials;
  std::vector<SpecialBoardCard> boardSpecials;
  int streak = 0;
  bool isWrongStack = false;
  int cardsOfOneStack = 0;
  int mechanicsPropability = -1;
  std::string streakRewards;
  // The first number of each reward is its weight.
  std::vector<OutcomeRewardWrapper> rewards = {{4, 1, "EXTRA_CARD_1"}, {3, 2, "EXTRA_CARD_2"},
      {1, 1, "WILD_CARD"}, {1, 1, "WIND_CARD"}, {3, 50, "CURRENCY"}};
  // In talonWeight and streakConfig the position is the outcome itself: {0, 3, 4, 3} gives streaks
  // of one, two and three cards the weights 3, 4 and 3, an average of (3 + 8 + 9) / 10 = 2.
  AdhocConfigWrapper config{.winRate = 60,
      .talonWeight = {0, 1, 2, 1},
      .boardWeight = {2, 1, 1},
      .streakConfig = {0, 3, 4, 3},
      .minTalonCards = 10};
  LevelScenarioController deal;
};

std::string PlanOf(const LevelScenario& scenario) {
  std::string plan;
  for (const bool isBoardMove : scenario.currentMoves) plan += isBoardMove ? 'B' : 'T';
  return plan;
}

// A table on which a lot goes on, always the same at the same point of a game.
struct EventfulTable : StackTable {
  using StackTable::StackTable;

  // These answers depend on the two card counts and nothing else, so a replayed game gets the same
  // ones. The remainders change as cards go, which brings streaks, boosters and stack mistakes
  // into a single game.
  int GetMaxStreak() override { return 4 + boardCards % 5; }
  int GetCurrentStreakValue() override { return talonCards % 7; }
  bool isBoosterInUse() override { return talonCards % 4 == 0; }
  bool CheckIfPlayerPickedWrongStack() override { return boardCards % 7 == 3; }
  int WhichCardInrRowIsPlayerTakingFromSameStack() override {
    return (boardCards + talonCards) % 9;
  }
  int ChangeNextMatchPropability() override { return boardCards % 11 == 5 ? 100 : -1; }
  std::vector<Card> TryToRestrictCards(
      std::vector<Card> candidates, const std::vector<Card>&) override {
    // Colours are ordered hearts, diamonds, clubs, spades, so anything above Diamonds is black.
    const auto isBlack = [](const Card& card) { return card.color > CardColor::Diamonds; };
    if (boardCards % 6 == 1) std::erase_if(candidates, isBlack);
    return candidates;
  }
};

std::string LastFaces(const std::vector<Card>& cards) {
  std::string faces;
  // A game on eight stacks has nine faces from the start, the pile card and one per stack, so
  // going back five stays inside the list.
  for (size_t i = cards.size() - 5; i < cards.size(); ++i) {
    if (!faces.empty()) faces += ' ';
    // The values run from Ace as 0 down to Two as 12. Tests that build a CardValue from a number
    // depend on this order: CardValue(4) is a Ten.
    faces += "AKQJT98765432"[static_cast<int>(cards[i].value)];
    faces += "HDCS"[static_cast<int>(cards[i].color)];
  }
  return faces;
}

}  // namespace

TEST_CASE("a seed gives one plan and one deal") {
  Level level;
  level.Start();
  const LevelScenario& scenario = level.deal.scenario;
  CHECK(level.streakRewards ==
        "CURRENCY CURRENCY EXTRA_CARD_1 EXTRA_CARD_1 EXTRA_CARD_1 EXTRA_CARD_1 EXTRA_CARD_1 "
        "CURRENCY EXTRA_CARD_2 EXTRA_CARD_2 ");
  CHECK(scenario.currentMoves.size() == 60);
  CHECK(PlanOf(scenario).starts_with("BBBBTBBBTBBTBBTBBBTB"));
  CHECK_FALSE(scenario.shouldWin);
  // Both endings are drawn whichever one is planned: this game should be lost, yet the talon cards
  // left after a win are set as well.
  CHECK(scenario.boardCardsWhenGameIsLost == 2);
  CHECK(scenario.talonCardsWhenGameIsWon == 2);
  CHECK(level.talonCards == 20);
  CHECK(level.deal.randomRun == 33);

  std::vector<Card> freeCards(6);
  Card talonCard;
  level.deal.SetStartingCards(freeCards, talonCard);
  std::string faces = talonCard.ToString();
  for (const Card& card : freeCards) faces += ", " + card.ToString();
  CHECK(faces ==
        "Three of Spades, Two of Hearts, Four of Spades, Five of Hearts, Seven of Hearts, "
        "Ace of Diamonds, Nine of Spades");
  // Eight draws for seven faces: one is made even when there is nothing to fill, as the test
  // without blank cards shows.
  CHECK(level.deal.randomRun == 41);
}

TEST_CASE("the talon is as long as the plan needs") {
  // The need is the board cards plus modificator, divided by the average streak, and half of that
  // again. For 30 cards and an average of 1.5 this is 20 + 10 = 30. The half is rounded to the
  // even neighbour: 2.5 becomes 2 and 3.5 becomes 4, which gives 5 + 2 = 7 and 7 + 4 = 11.
  const struct {
    std::string name;
    std::vector<int> streakConfig;
    int boardCards;
    int modificator;
    int minTalonCards;
    int talonCards;
  } cases[] = {
      {"average of one and a half", {0, 1, 1}, 30, 0, 0, 30},
      {"more work than cards", {0, 1, 1}, 26, 4, 0, 30},
      {"half of five is two", {0, 1}, 5, 0, 0, 7},
      {"half of seven is four", {0, 1}, 7, 0, 0, 11},
      {"a minimum", {0, 1}, 6, 0, 12, 12},
      {"tutorial, with five more", {0, 1}, 6, 0, 12, 17},
      {"no weights: the level's own talon", {}, 30, 0, 0, 20},
      {"no board moves: the level's own", {3}, 30, 0, 0, 20},
      {"never empty", {0, 1}, 0, 0, 0, 1},
  };
  for (const auto& expected : cases) {
    CAPTURE(expected.name);
    Level level;
    // The case's name is also the level's name, and the deal reads it: the tutorial row differs
    // from the row above in nothing else and gets 12 + 5 cards.
    level.name = expected.name;
    level.boardCards = expected.boardCards;
    level.modificator = expected.modificator;
    level.config.streakConfig = expected.streakConfig;
    level.config.minTalonCards = expected.minTalonCards;
    level.Start();
    CHECK(level.talonCards == expected.talonCards);
  }
}

TEST_CASE("cards that planned streaks pay are taken off the talon") {
  Level level;
  level.boardCards = 30;
  level.config.streakConfig = {
      0, 0, 0, 0, 0, 1};  // five in a row: two streaks, then six are needed
  level.config.minTalonCards = 0;
  level.Start();
  // 30 cards in streaks of five need 6 talon cards, and half of that adds 3. The planned streaks
  // pay 1 + 2 extra cards, which come off again.
  CHECK(level.talonCards == 6 + 3 - (1 + 2));
  CHECK(level.deal.scenario.maxMoves == 20 + 30 + 3);
}

TEST_CASE("a level replaces only the outcomes that it names") {
  Level level;
  level.config.talonWeight = {1, 1, 1, 1};
  level.Start();
  // The second start uses the same controller, so outcomes 2 and 3 keep the weight 1 from the
  // first start, while 0 and 1 take the new weights 0 and 9.
  level.config.talonWeight = {0, 9};
  level.Start();
  std::string weights;
  for (const auto& outcome : level.deal.scenario.adhocData.winOutcomeCardsConfig) {
    weights += std::to_string(outcome.cards) + ":" + std::to_string(outcome.weight) + " ";
  }
  CHECK(weights == "0:0 1:9 2:1 3:1 ");
}

TEST_CASE("reward weights come from the configuration when it has all five") {
  const struct {
    std::vector<int> rewardsConfig;
    // 4 is the weight that Level itself gives the first reward. It stays when the list is too
    // short, and also when the entry is -1.
    int firstWeight;
  } cases[] = {{{-1, 9, 9, 9, 9}, 4}, {{7, 0, 0, 0, 0}, 7}, {{7, 0}, 4}, {{}, 4}};
  for (const auto& expected : cases) {
    Level level;
    level.config.rewardsConfig = expected.rewardsConfig;
    level.Start();
    CHECK(level.deal.scenario.adhocData.rewards[0].weight == expected.firstWeight);
  }
}

TEST_CASE("the first talon card has as many moves on the board as planned") {
  for (int seed = 1; seed <= 100; ++seed) {
    CAPTURE(seed);
    Level level;
    level.Start(seed);
    // This has to be asked before the cards are dealt, because dealing the starting cards moves
    // the plan on by one.
    const bool isMovePlanned = level.deal.scenario.CheckIfMoveHasMatches();
    Card talonCard;
    level.freeCards.resize(5);
    level.deal.SetStartingCards(level.freeCards, talonCard);

    int matches = 0;
    for (const Card& card : level.freeCards) matches += CheckMatch(talonCard.value, card.value);
    // A planned move gives one or two matches, and the first free card is one of them. When none
    // is planned, not one of the five cards may match.
    CHECK(matches >= (isMovePlanned ? 1 : 0));
    CHECK(matches <= (isMovePlanned ? 2 : 0));
    CHECK(CheckMatch(talonCard.value, level.freeCards[0].value) == isMovePlanned);
  }
}

TEST_CASE("cards that have a face keep it, and a board without normal cards needs none") {
  Level level;
  level.Start();
  Card talonCard{CardColor::Clubs, CardValue::Ten, "card.normal"};
  std::vector<Card> noCards;
  CHECK(level.CountDraws([&] { level.deal.SetStartingCards(noCards, talonCard); }) == 1);
  CHECK(talonCard.ToString() == "Ten of Clubs");
  CHECK(level.deal.scenario.currentMove == 1);

  // A talon card with a face wasn't planned: the plan doesn't move on.
  CHECK(level.CountDraws([&] { level.deal.SetNewRevealedTalonCard(talonCard, {}); }) == 0);
  CHECK(level.deal.scenario.currentMove == 1);
}

TEST_CASE("a turned talon card has a move on the board exactly when one is planned") {
  Level level;
  level.Start();
  // Ace, Queen, Ten, Seven and Five go on these cards and the other eight values don't, so a
  // turned card can fulfil either plan.
  level.freeCards = {{CardColor::Hearts, CardValue::King}, {CardColor::Hearts, CardValue::Jack},
      {CardColor::Hearts, CardValue::Six}};
  for (int i = 0; i < 40; ++i) {
    const bool isMovePlanned = level.deal.scenario.CheckIfMoveHasMatches();
    CHECK((level.TurnTalonCard() > 0) == isMovePlanned);
  }
}

TEST_CASE("the number of moves on the board wanders between one and three") {
  Level level;
  level.Start();
  // The plan is a single board move and the loop keeps returning to it, so a match is planned on
  // all the turns.
  level.deal.scenario.currentMoves.assign(1, true);

  constexpr int turns = 20000;
  int times[4][4] = {};  // after so many moves came so many
  int before = 1;
  for (int i = 0; i < turns; ++i) {
    level.deal.scenario.currentMove = 0;
    const Card pileCard{CardColor::Hearts, CardValue::Ten};
    std::vector<Card> newCards(5);
    level.deal.SetNewRevealedBoardCards(pileCard, newCards, {});
    const auto moves = std::count_if(newCards.begin(), newCards.end(),
        [&](const Card& card) { return CheckMatch(pileCard.value, card.value); });
    // A larger count would index past the table's last column, so the test has to stop here rather
    // than go on as with CHECK.
    REQUIRE(moves <= 3);
    ++times[before][moves];
    before = static_cast<int>(moves);
  }

  // Rows are the previous number of moves and columns the next one: after one move, 60 percent of
  // the turns should bring two. A difference below 3 points passes.
  const int percent[4][4] = {{}, {0, 1, 60, 39}, {0, 19, 21, 60}, {0, 10, 30, 60}};
  for (int from = 1; from <= 3; ++from) {
    const int sum = times[from][1] + times[from][2] + times[from][3];
    for (int to = 1; to <= 3; ++to) {
      CAPTURE(from);
      CAPTURE(to);
      CHECK(std::abs(100.0 * times[from][to] / sum - percent[from][to]) < 3);
    }
  }
}

TEST_CASE("what happens in the game changes the chance of the next move") {
  const struct {
    std::string name;
    std::function<void(Level&)> happening;
    int matches;  // of a hundred board cards revealed afterwards
  } cases[] = {
      {"mechanics that need it", [](Level& level) { level.mechanicsPropability = 100; }, 99},
      {"mechanics that forbid it", [](Level& level) { level.mechanicsPropability = 0; }, 0},
      {"a card from the wrong stack", [](Level& level) { level.isWrongStack = true; }, 80},
      {"one card short of a streak", [](Level& level) { level.streak = 4; }, 20},
      {"three cards of one stack", [](Level& level) { level.cardsOfOneStack = 3; }, 40},
  };
  for (const auto& expected : cases) {
    CAPTURE(expected.name);
    int matches = 0;
    for (int seed = 1; seed <= 100; ++seed) {
      Level level;
      // Three of the expected numbers are these chances. The streak case sets 4 while GetMaxStreak
      // gives 5, so the next card would complete the streak.
      level.config.probabilityAfterWrongStackMistake = 80;
      level.config.probabilityForStreak5Match = 20;
      level.config.probabilityFor3StackedCard = 40;
      level.Start(seed);
      expected.happening(level);
      // The first reveal isn't counted: the chance under test is that of the move after it.
      level.RevealBoardCard(CardValue::Ten);
      if (level.RevealBoardCard(CardValue::Ten)) ++matches;
    }
    // With a hundred seeds, one match is one percent. The margin allows for luck: an expected 80
    // passes from 68 to 92.
    CHECK(matches >= expected.matches - 12);
    CHECK(matches <= expected.matches + 12);
  }
}

TEST_CASE("with a long talon and few board cards a match gets likelier") {
  Level level;
  level.config.minTalonLengthFor2BoardCardsToChangeMatchProbability = 8;
  level.config.probabilityChangeFor2BoardCardsWithLongTalon = 90;
  level.Start();
  std::string lines;
  level.deal.debugListener = [&](const std::string& line) {
    if (line.find("match will be modified") != std::string::npos) lines = line;
  };
  const auto changeWith = [&](int talonCards) {
    level.talonCards = talonCards;
    // When the deal reports no such line, this text stays and the helper returns it whole.
    lines = "= none";
    level.TurnTalonCard();
    return lines.substr(lines.find("= "));
  };
  level.boardCards = 2;
  CHECK(changeWith(7) == "= none");
  // The change is 90 divided by the talon length: 90 / 9 = 10 here, and 90 / 4 = 22.5 below. It
  // isn't switched on at 7, under the minimum of 8, but once on it lasts for the shorter talon of
  // 4.
  CHECK(changeWith(9) == "= 10");
  CHECK(changeWith(4) == "= 22");  // stays on, and half of a percent goes to the even neighbour
  level.boardCards = 3;
  CHECK(changeWith(9) == "= none");
}

TEST_CASE("a board move that was not planned puts the planned talon move off") {
  Level level;
  level.Start();
  LevelScenario& scenario = level.deal.scenario;
  scenario.currentMoves = {false, true, true, false};
  scenario.currentMove = 1;
  scenario.CheckIfPlayedAccordingToScenario(MinigameMoveType::Talon);
  // The move just played is compared with the entry before currentMove. Entry 0 is a talon move,
  // so the plan stays as it is.
  CHECK(PlanOf(scenario) == "TBBT");
  scenario.CheckIfPlayedAccordingToScenario(MinigameMoveType::Board);
  // Now a board move was played where entry 0 planned the talon, so another T goes in. The talon
  // move comes next, which is why the next streak has length 0.
  CHECK(PlanOf(scenario) == "TTBBT");
  CHECK(scenario.GetNextStreakLength() == 0);

  scenario.currentMove = 2;
  CHECK(scenario.GetNextStreakLength() == 2);

  // Beyond the plan's end all moves are talon moves.
  scenario.currentMove = 7;
  scenario.CheckIfPlayedAccordingToScenario(MinigameMoveType::Board);
  CHECK_FALSE(scenario.CheckIfMoveHasMatches());
  scenario.ModifyNextMatch(true);
  // Past the end these calls add no entry: the last one turns from T to B and the length stays 5.
  CHECK(PlanOf(scenario) == "TTBBB");
}

TEST_CASE("mistakes, boosters and extra cards change how the level should end") {
  const auto chance = [](Level& level) {
    return static_cast<int>(level.deal.scenario.adhocData.winRate) +
           level.deal.scenario.winrateDelta;
  };
  // Removed cards count in tenths of the 40 that the board started with, rounded: 1 card is 0.25
  // and makes no step, while 3 cards are 0.75 and 5 are 1.25, one step of -7 each. Removing the
  // whole board changes nothing. Rows in which the chance stays at 60 make no draw.
  const struct {
    std::string name;
    std::function<void(LevelScenarioController&)> happening;
    int draws;
    int chance;
  } cases[] = {
      {"a missed match",
          [](auto& deal) { deal.AddMinigameMistake(MinigameMistakeType::missedMatch); }, 1, 50},
      {"a wrong stack",
          [](auto& deal) { deal.AddMinigameMistake(MinigameMistakeType::wrongStack); }, 0, 60},
      {"1 of 40 cards removed", [](auto& deal) { deal.AddCardsRemovedByBooster(1); }, 0, 60},
      {"3 of 40 cards removed", [](auto& deal) { deal.AddCardsRemovedByBooster(3); }, 1, 53},
      {"5 of 40 cards removed", [](auto& deal) { deal.AddCardsRemovedByBooster(5); }, 1, 53},
      {"all cards removed", [](auto& deal) { deal.AddCardsRemovedByBooster(40); }, 0, 60},
      {"more talon cards after a mistake",
          [](auto& deal) {
            // The mistake lowers the chance to 50 first. The new talon cards then set it to the
            // configured 75 instead of adding to what was there.
            deal.AddMinigameMistake(MinigameMistakeType::missedMatch);
            deal.AddNewTalonCards();
          },
          1 + 3, 75},
  };
  for (const auto& expected : cases) {
    CAPTURE(expected.name);
    Level level;
    level.boardCards = 40;
    level.config.missedMatchMistakeWinRateDelta = -10;
    level.config.probabilityAfterWrongStackMistake = 80;
    level.config.prc10OfBoardRemovedByBoosterWinrateDelta = -7;
    level.config.extraTalonFor3CardsLeftOnBoardWinrate = 75;
    level.Start();
    // Lowered after the start, so that the new talon cards arrive with three board cards left.
    // Removed cards are still measured against 40.
    level.boardCards = 3;
    CHECK(level.CountDraws([&] { expected.happening(level.deal); }) == expected.draws);
    CHECK(chance(level) == expected.chance);
  }
}

TEST_CASE("special cards count for what they are worth") {
  Level level;
  level.config.cardWildTalonToBoardRatio = 3;
  level.config.cardWindTalonToBoardRatio = 4;
  level.Start();
  level.boardSpecials = {{"card.normal", 1}, {"card.weed", 1.5f}};
  CHECK(level.deal.CalculateBoardCardsLeftAdjustedWithSpecials() == 28 + 2);

  // Both names of the wild card count, each taking off 3 board cards, and card.extra takes off
  // nothing.
  level.talonSpecials = {
      {.cardId = "card.wild"}, {.cardId = "WILD_CARD"}, {.cardId = "card.extra"}};
  CHECK(level.deal.CalculateBoardCardsLeftAdjustedWithSpecials() == 28 + 2 - 6);
  level.talonSpecials.push_back({.cardId = "card.wind"});
  CHECK(level.deal.CalculateBoardCardsLeftAdjustedWithSpecials() == 28 + 2 - 10);
  level.boardCards = 5;
  // 5 + 2 - 10 would be -3, so the result stops at 0.
  CHECK(level.deal.CalculateBoardCardsLeftAdjustedWithSpecials() == 0);
}

TEST_CASE("free cards that can be taken in one run count as one where that is switched on") {
  Level level;
  for (const int value : {4, 5, 6, 9})
    level.freeCards.push_back({CardColor::Clubs, CardValue(value)});
  level.Start();
  level.boardCards = 10;
  CHECK(level.deal.CalculateBoardCardsLeftAdjustedWithSpecials() == 10);
  level.deal.adhocConfig.abTestData.isNewBoardCardsCountingEnabled = true;
  // Values 4, 5 and 6 make one run and 9 another, so the four free cards count as two: 10 - 4 + 2
  // = 8.
  CHECK(level.deal.CalculateBoardCardsLeftAdjustedWithSpecials() == 8);
}

TEST_CASE("the wind takes five cards, or what there is") {
  Level level;
  level.Start();
  for (const int count : {3, 9}) {
    std::vector<Card> cards;
    for (int i = 0; i < count; ++i) cards.push_back({CardColor::Clubs, CardValue(i)});
    std::vector<Card> blown;
    const int draws = level.CountDraws([&] { blown = level.deal.GetCardsToBlowByWind(cards); });
    CHECK(blown.size() == std::min(count, 5));
    // Each card taken costs one draw, and it leaves the list that was passed in.
    CHECK(draws == blown.size());
    CHECK(cards.size() + blown.size() == count);
  }
}

TEST_CASE("levels end as planned") {
  for (const int stacks : {4, 8, 20}) {
    CAPTURE(stacks);
    // The board has 40 cards in all three shapes; what differs is how many of them are free at
    // once.
    StackTable table(stacks, 40 / stacks);
    LevelScenarioController deal;
    int asPlanned = 0;
    for (int seed = 1; seed <= 200; ++seed) {
      if (table.Play(deal, Level().config, seed) == deal.scenario.shouldWin) ++asPlanned;
    }
    // The plan is a strong tendency and not a promise: up to 29 of the 200 games may end the other
    // way.
    CHECK(asPlanned > 170);
  }
}

TEST_CASE("a seed repeats its whole level, also after another one") {
  // Seeds were graded by the games that they give: these must never change.
  const struct {
    int winRate;
    bool isNewWay;
    int draws;
    std::string lastFaces;
  } cases[] = {
      {0, false, 190, "QS 5C TH 3S 8D"},
      {100, false, 177, "9S 5H 4D 6D 8D"},
      {0, true, 177, "JS KS 5C 4S 9D"},
      {100, true, 175, "2D 9C KD 8S 4S"},
  };
  for (const auto& expected : cases) {
    CAPTURE(expected.winRate);
    CAPTURE(expected.isNewWay);
    AdhocConfigWrapper config = Level().config;
    config.winRate = expected.winRate;
    config.minTalonLengthFor1BoardCardsToChangeMatchProbability = 6;
    config.minTalonLengthFor2BoardCardsToChangeMatchProbability = 9;
    config.probabilityChangeFor1BoardCardsWithLongTalon = 300;
    config.probabilityChangeFor2BoardCardsWithLongTalon = 200;
    config.probabilityForStreak5Match = 50;
    config.probabilityForStreak7Match = 100;
    config.probabilityFor3StackedCard = 10;
    config.probabilityFor4StackedCard = 90;
    config.probabilityFor6StackedCard = 50;
    config.probabilityFor7StackedCard = 0;
    config.probabilityAfterWrongStackMistake = 30;
    config.wrongStackMistakeWinRateDelta = -5;
    // The three switches go on or off together, so each way is played as a whole.
    config.abTestData = {expected.isNewWay, expected.isNewWay, expected.isNewWay};

    EventfulTable table(8, 5);
    LevelScenarioController deal;
    // One table and one controller play seed 1, then 2, then 1 again, and both games with seed 1
    // must match the row. This fails if anything from another game stays behind, randomRun
    // included.
    for (const int seed : {1, 2, 1}) {
      table.Play(deal, config, seed);
      if (seed != 1) continue;
      CHECK(deal.randomRun == expected.draws);
      CHECK(LastFaces(table.faces) == expected.lastFaces);
    }
  }
}
