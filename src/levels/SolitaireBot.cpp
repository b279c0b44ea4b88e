/*
 * Plays levels without a player and gathers figures about them. PlayGame plays one run and returns
 * its info; otherwise PlayOn plays and OnGameFinish picks what follows: another run, another pass
 * with a longer talon, or the next level. Results climb through three stores: info for the run,
 * currentSeedInfos for the seed and levelInfo for the pass. StartRun must come before the first
 * MakeMove of a run, and BeginPass before the first run of a pass.
 */
#include "levels/SolitaireBot.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <limits>
#include <numeric>

#include "engine/App.h"
#include "engine/Camera.h"
#include "engine/Log.h"
#include "engine/Timer.h"
#include "game/BoardCard.h"
#include "game/BoardCardItem.h"
#include "game/MinigameManager.h"
#include "game/Pile.h"
#include "game/Talon.h"
#include "levels/AdhocMinigameController.h"
#include "levels/DifficultyManager.h"
#include "levels/LevelGenerator.h"
#include "levels/LevelSetup.h"
#include "levels/MinigameBotController.h"
#include "levels/ModelValidationManager.h"
#include "levels/deal/LevelScenarioController.h"
#include "mechanics/BoosterManager.h"
#include "mechanics/SpecialMechanicsManager.h"
#include "mechanics/StreakManager.h"
#include "model/LevelsModule.h"
#include "model/ModelManager.h"

namespace {

bool IsOpen(const Ref<BoardCard>& card) { return card->currentState == CardState::OnBoardRevealed; }

float Average(const std::vector<float>& values) {
  // No values give 0 instead of a division by zero.
  if (values.empty()) return 0;
  return std::accumulate(values.begin(), values.end(), 0.0f) / static_cast<float>(values.size());
}

// How many levels a player has won who meets this one; 0 for one that isn't in the order.
int PlaceInOrder(const std::string& level) {
  const LevelsModule& levels = *ModelManager::GetModule<LevelsModule>();
  for (int index = 1;; ++index) {
    const std::string name = levels.GetLevelNameAt(index);
    // The order counts from 1, so its third level gives 2, and its first gives 0 just as an
    // unknown one does.
    if (name == level) return index - 1;
    if (name.empty()) return 0;
  }
}

}  // namespace

SolitaireBot::SolitaireBot(MinigameBotController& controller, MinigameManager& manager)
    : minigameBotController(controller), minigameManager(manager) {}

// Read through the controller each time, because SetBotConfig can replace the config after the bot
// is made.
const BotConfig& SolitaireBot::config() const { return *minigameBotController.botConfig; }
bool SolitaireBot::Plays(BotProcess process) const { return config().process == process; }

// ---- A game

BotInfo SolitaireBot::PlayGame(int run) {
  StartRun(run);
  while (MakeMove()) continue;
  return info;
}

void SolitaireBot::StartRun(int run) {
  info = {.seed = minigameManager.adhocMinigameController().currentSeed, .taloonCardsTaken = 1};
  // The run fills the upper 32 bits and the seed the lower ones, so the same run of the same seed
  // repeats its choices while another run of it can differ. Run 1 with seed 5 starts from
  // 4294967301. It reads info, which therefore has to be set first.
  chance = Random((static_cast<uint64_t>(run) << 32) + info.seed);
  lastCard = false;
  movesMade = 0;
  currentCoeff = 0;
}

bool SolitaireBot::MakeMove() {
  if (minigameManager.gameFinished()) return false;
  // Board moves and talon draws count alike; a game that reaches this number is given up as lost
  // and marked as omitted.
  constexpr int mostMoves = 5000;
  if (movesMade == mostMoves) {
    LogError(fmt::format(
        "[BOT] Level {} has no end with seed {}", minigameManager.levelName, info.seed));
    info.isOmitted = true;
    return Lose();
  }

  // Set before each move, since InterpretBoardLayout switches it off at the end of a run.
  minigameManager.EnableCardChecking(!Plays(BotProcess::SetCoeficient));
  const Cards matches = GetFirstMatches();
  if (matches.empty()) return TakeTalonCard();

  // On an empty pile, whose only card has cut a vine, anything goes.
  const auto& pile = minigameManager.pile()->pilledCards;
  const Ref<BoardCard> card = TakeBoardCard(pile.empty() ? *matches[0] : *pile.back(), matches);
  ++movesMade;
  // Adds up how many cards could have been taken at each board move; OnGameFinish makes an average
  // of it.
  currentCoeff += static_cast<float>(matches.size());
  info.sequence += " B";
  card->cardItem->Play(*card, true);
  // Asked after the card has taken effect. The run is only marked; it still goes on to its end.
  if (!Manager::Get<SpecialMechanicsManager>()->CheckIfCanPlayFurther()) info.isOmitted = true;
  return true;
}

// When the talon is empty the bot waits one move: a streak may still bring cards.
bool SolitaireBot::TakeTalonCard() {
  const bool isTalonEmpty = minigameManager.talon()->talonCards.empty();
  if (isTalonEmpty && lastCard) return Lose();
  // Only a draw from a talon with cards clears this. A board card taken in between does not, so
  // the second visit to an empty talon loses. The first visit still counts as a move and as a
  // taken card, but adds no T to the sequence.
  lastCard = isTalonEmpty;
  ++movesMade;
  ++info.taloonCardsTaken;
  if (!isTalonEmpty) info.sequence += " T";
  minigameManager.GetTaloonCard();
  return true;
}

bool SolitaireBot::Lose() {
  // Returns false so that MakeMove can pass the end of the run straight on. A game that the
  // manager has finished itself does not come here.
  minigameManager.SetGameFinished(true);
  info.cardsLeftOnBoard = static_cast<int>(minigameManager.boardCards.size());
  return false;
}

void SolitaireBot::AppendRewardToBot(const std::string& reward) {
  info.sequence += " (" + reward + ')';
}

// ---- A move

SolitaireBot::Cards SolitaireBot::GetFirstMatches() const {
  const Ref<Pile> pile = minigameManager.pile();
  // A copy, so that dropping cards leaves the manager's own list whole.
  Cards matches = minigameManager.revealedBoardCards;
  std::erase_if(matches, [&](const Ref<BoardCard>& card) { return !pile->CanAddToPile(*card); });
  return matches;
}

Ref<BoardCard> SolitaireBot::TakeBoardCard(BoardCard& pileCard, Cards matches) {
  const auto priority = [](const Ref<BoardCard>& card) {
    return card->cardItem->botConfig.cardPriority;
  };
  // Needs at least one match, which MakeMove has made sure of. Priorities 1, 3, 3 and 2 leave the
  // two cards with 3; if none is above 1, all cards stay in the choice.
  const float highest = priority(*std::ranges::max_element(matches, {}, priority));
  if (highest > 1) {
    std::erase_if(matches, [&](const Ref<BoardCard>& card) { return priority(card) != highest; });
  }

  std::vector<BotStrategyName> strategies = config().strategiesQueue;
  // Finding the coefficient uses the last strategy alone.
  if (Plays(BotProcess::SetCoeficient)) strategies = {strategies.back()};
  const auto& mistakes = config().mistakeStrategies;
  // With botMistakePrc at 10, the draws 0 to 9 out of 100 make a mistake. It takes the first place
  // in the queue, so the later strategies only settle what it leaves open, and it counts only if
  // the queue already holds it.
  if (!mistakes.empty() && chance.Below(100) < config().botMistakePrc) {
    const BotStrategyName mistake = mistakes[chance.Below(static_cast<int>(mistakes.size()))];
    const bool isKnown = std::ranges::find(strategies, mistake) != strategies.end();
    if (isKnown) strategies[0] = mistake;
  }

  const BotSituation situation{pileCard, minigameManager.revealedBoardCards,
      config().revealsToStackRation, config().depthToStreakPriority, chance};
  // Each strategy works on what the one before it has left. If several cards are still equal at
  // the end, the first is taken.
  for (const BotStrategyName strategy : strategies) {
    KeepBest(strategy, matches, situation);
    if (matches.size() == 1) break;
  }
  return matches[0];
}

// ---- Run after run

void SolitaireBot::BeginLevel() {
  const std::string& level = LevelGenerator::levelName();
  // The order matters: this may rewrite the text of the seeds, InitSelectedSeeds splits it into a
  // list, and InitSeeds copies that list.
  if (ModelValidationManager* validation = Manager::Get<ModelValidationManager>()) {
    validation->ChangeSeedsIfNeeded(level);
  }
  minigameBotController.InitSelectedSeeds();
  InitSeeds();
  const auto talon =
      minigameManager.levelGenerator()->levelSetup->GetElementOfType<TalonCardElement>();
  talonCards = static_cast<int>(talon.size());  // the deal will change it
  additionalTalonCards = 0;
  minigameManager.levelName = level;
  minigameManager.levelProgress = PlaceInOrder(level);  // the deal's settings go by it
  // Has to come before BeginPass, which counts the weeds among the level's mechanics.
  Manager::Get<SpecialMechanicsManager>()->CheckUsedMechanics(level);
  BeginPass();
}

void SolitaireBot::InitSeeds() {
  // A level without seeds of its own gets as many as the one before had.
  const int amount = seeds.empty() ? config().seedAmount : static_cast<int>(seeds.size());
  seeds = minigameBotController.seedsList;
  if (!seeds.empty()) return;
  Random& random = App::State<Random>();
  for (int i = 0; i < amount; ++i) {
    // Starts at 1, because 0 stands for no seed.
    seeds.push_back(1 + random.Below(std::numeric_limits<int>::max() - 1));
  }
}

void SolitaireBot::BeginPass() {
  const auto& mechanics = Manager::Get<SpecialMechanicsManager>()->levelMechanics;
  levelInfo = {};
  levelInfo.name = minigameManager.levelName;
  levelInfo.talonCards = talonCards + additionalTalonCards;
  levelInfo.weedMechanics = static_cast<int>(std::ranges::count(mechanics, GameMechanic::Weed));
  if (currentLevelIndex > 0) levelInfo.branchCoefficient = 0;  // -1 marks where the bot has begun
  levelInfo.InitDiffToSeedDict(*Manager::Get<DifficultyManager>()->difficultyConfig);
  // currentSeedNum at 0 makes the next ShouldGenerateNewSeed say yes, whatever the number of runs.
  currentSeedNum = currentRun = runsPlayed = weedCardsSpawned = 0;
}

bool SolitaireBot::ShouldGenerateNewSeed() {
  // With 3 runs per seed, the first call says yes and makes the seed number 1. The calls after
  // runs 1 and 2 say no, and the one after run 3 files the results and moves on to seed 2.
  if (currentSeedNum > 0 && currentRun < config().runsPerSeed) return false;
  AssingSeedToBuckets();  // the one that has ended
  currentRun = 0;
  ++currentSeedNum;
  return true;
}

void SolitaireBot::RunBot() {
  if (config().filteredLevels.empty()) return;  // somebody else says when it plays
  StartRun(currentRun);
  WaitForTurn();
}

void SolitaireBot::WaitForTurn() {
  // The callback names the controller's PlayOn, which leads back to the bot's own.
  After(minigameBotController.debugBot ? minigameBotController.debugWaitTime : 0,
      minigameBotController.Do(&MinigameBotController::PlayOn));
}

void SolitaireBot::PlayOn() {
  // While debugging, each call makes one move and then waits; otherwise the loop plays the whole
  // game. The run is closed only once MakeMove has said no.
  while (MakeMove()) {
    if (minigameBotController.debugBot) return WaitForTurn();
  }
  OnGameFinish();
}

void SolitaireBot::OnGameFinish() {
  // The table is checked and the weeds are read before InterpretBoardLayout, whose scissors go on
  // playing cards off the board.
  if (Plays(BotProcess::Validate)) CheckValidation();
  if (Plays(BotProcess::SetCoeficient)) {
    // Choices of 2, 3 and 1 in three board moves, plus one draw, give 6 / 4 = 1.5. A run without
    // moves is divided by 1.
    tempCoeffs.push_back(currentCoeff / static_cast<float>(std::max(movesMade, 1)));
  }
  info.weedCardsTaken = Manager::Get<SpecialMechanicsManager>()->weedCardsTaken;
  weedCardsSpawned += info.weedCardsTaken;
  ++runsPlayed;
  InterpretBoardLayout();
  // Runs that leave too many cards are not kept for the buckets, yet they count as played.
  if (info.cardsLeftOnBoard <= config().cardsLeftCutoff) currentSeedInfos.push_back(info);

  ++currentRun;
  const bool isSeedFixed = minigameBotController.seed != 0;
  // Seeds are numbered from 1, so the last one's number equals the size of the list. With 2 seeds
  // of 3 runs, the pass ends at seed 2 after its third run.
  const bool isLastSeed = isSeedFixed || currentSeedNum == static_cast<int>(seeds.size());
  if (currentRun < config().runsPerSeed || !isLastSeed) {
    RestartGame();
  } else {
    OnCardsEnd();
  }
}

void SolitaireBot::RestartGame() {
  minigameManager.RestartGameBot();
  minigameManager.StartGame();
}

// A card above and one below must know of each other, or the lower one never turns up.
void SolitaireBot::CheckValidation() const {
  // A single card has no neighbour left on the board to disagree with.
  if (info.cardsLeftOnBoard < 2) return;
  const auto report = [this](const BoardCard& card, const char* neighbour, const char* list) {
    const Vec3 place = card.Owner().WorldPosition();
    LogError(
        fmt::format("[BOT] Card {} in position ({:.2f}, {:.2f}) has {} card which is not in "
                    "its {} list in level {} seed {} on run {}",
            card.GetElementId(), place.x, place.y, neighbour, list, levelInfo.name, info.seed,
            currentRun));
  };
  for (const Ref<BoardCard>& card : minigameManager.boardCards) {
    const auto isIn = [&card](const Cards& cards) {
      return std::ranges::find(cards, card) != cards.end();
    };
    // If A lists B below it, B has to list A above it; the second loop tests the same bond from
    // the other side.
    for (const Ref<BoardCard>& below : card->belowCards) {
      if (below && !isIn(below->aboveCards)) report(*card, "below", "above");
    }
    for (const Ref<BoardCard>& above : card->aboveCards) {
      if (above && !isIn(above->belowCards)) report(*card, "above", "below");
    }
  }
}

void SolitaireBot::AssingSeedToBuckets() {
  const DifficultyConfig& difficulties = *Manager::Get<DifficultyManager>()->difficultyConfig;
  for (const std::string& id : levelInfo.AssingSeedToBuckets(difficulties, currentSeedInfos)) {
    if (ModelValidationManager* validation = Manager::Get<ModelValidationManager>()) {
      // All kept runs belong to one seed, so the first one tells which. This must be read before
      // the list is cleared.
      validation->CheckIfInCorrectBucket(id, currentSeedInfos[0].seed);
    }
  }
  levelInfo.infos.insert(levelInfo.infos.end(), currentSeedInfos.begin(), currentSeedInfos.end());
  currentSeedInfos.clear();
}

void SolitaireBot::OnCardsEnd() {
  // The last seed has no later ShouldGenerateNewSeed in this pass to file it, so it is filed here,
  // before the pass is summed up.
  AssingSeedToBuckets();
  FinishPass();

  // An interval of 2 and an amount of 3 give four passes, with 0, 2, 4 and 6 additional cards. A
  // negative interval counts as 0, which leaves the single pass.
  const int interval = std::max(config().talonAdditionInterval, 0);
  if (additionalTalonCards < interval * config().talonAdditionAmount) {
    additionalTalonCards += interval;
    BeginPass();
    RestartGame();
  } else {
    LoadNextLevel();
  }
}

void SolitaireBot::FinishPass() {
  switch (config().process) {
    case BotProcess::PlayLevel:
      Log(fmt::format("[BOT] Winrate = {}", levelInfo.WinRate()));
      Log("[BOT] Real winrate = " + minigameManager.levelScenarioController().GetRealWinrate());
      NoteWeedSpawns();
      break;
    case BotProcess::SetCoeficient: NoteCoefficient(); break;
    case BotProcess::Validate: {
      Log("[BOT] Processed level " + levelInfo.name);
      const std::string seeds = levelInfo.LostSeeds();
      if (!seeds.empty()) {
        LogError("[BOT] Bot could not win level " + levelInfo.name + " on seeds: " + seeds);
      }
      break;
    }
  }
  // Comes last, so that the level's info already carries the coefficient noted above.
  minigameBotController.OnLevelPlayed(levelInfo);
}

void SolitaireBot::NoteWeedSpawns() {
  const auto weeds = minigameManager.levelSetup->GetElementOfType<WeedElement>().size();
  // Also keeps the division below from having zero weeds under it.
  if (weeds == 0) return;
  // 12 spawns in 5 runs with 3 weed cards give 0.8. The runs above the cutoff are among those 5.
  weedSpawnData.push_back(
      static_cast<float>(weedCardsSpawned) / static_cast<float>(runsPlayed * weeds));
  Log(
      fmt::format("[BOT] Weed card was spawned {} times in {} runs. Average spawns per card is "
                  "{:05.2f} on level {} that has {} weed cards",
          weedCardsSpawned, runsPlayed, weedSpawnData.back(), levelInfo.name, weeds));
}

void SolitaireBot::NoteCoefficient() {
  const LevelSetup& level = *minigameManager.levelSetup;
  const auto cards = level.GetElementOfType<CardElement>().size() +
                     level.GetElementOfType<TalonCardElement>().size();
  // Run averages of 1.5 and 2.5 have the mean 2; with 40 cards on board and talon together that
  // gives 0.05, printed as 00.05.
  levelInfo.branchCoefficient = Average(tempCoeffs) / static_cast<float>(cards);
  // BeginPass does not clear these, so without this the next pass would mix in the old runs.
  tempCoeffs.clear();
  Log(fmt::format("[BOT] New coefficient: {0:05.2f}, Suggested name: {1}_s{0:05.2f}",
      levelInfo.branchCoefficient, levelInfo.name));
}

void SolitaireBot::LoadNextLevel() {
  // With three levels, index 2 is the last one and ends the work; so does an empty list.
  if (currentLevelIndex + 1 >= static_cast<int>(config().filteredLevels.size())) {
    Log(fmt::format(
        "[BOT] Bot finished. Average spawns from weed card overall: {}", Average(weedSpawnData)));
    isFinished = true;
    return;
  }
  // The index has gone up before loading starts, so a callback into LoadNextLevel asks for the
  // level after this one.
  minigameManager.LoadLevelSetup(
      minigameBotController.Do(&MinigameBotController::OnNextLevelLoaded), ++currentLevelIndex,
      minigameBotController.Do(&MinigameBotController::LoadNextLevel));
}

// ---- What boosters would do with the table

void SolitaireBot::InterpretBoardLayout() {
  // The counts are taken before the trial cuts change the table: first the talon, then the shovel,
  // which only looks, and last the scissors, which play cards.
  info.talonCardsLeft = static_cast<int>(minigameManager.talon()->talonCards.size());
  minigameManager.EnableCardChecking(false);
  Manager::Get<StreakManager>()->countStreak = false;
  info.stacks = InterpretShovel();
  info.minScissors = InterpretScissors();
}

std::vector<int> SolitaireBot::InterpretShovel() const {
  std::vector<int> stacks;
  for (const Ref<BoardCard>& card : minigameManager.boardCards) {
    if (!IsOpen(card)) continue;
    // The depth has to be set for this card before it is read in the next line.
    card->SetShovelStackDepth();
    stacks.push_back(static_cast<int>(std::nearbyint(card->GetStackDepth(true))));
  }
  return stacks;
}

SolitaireBot::Cards SolitaireBot::GetBestCut() const {
  constexpr int heights = 100;
  constexpr float margin = 0.125f;  // of a card: nobody aims at its edge
  const BoosterManager& boosters = *Manager::Get<BoosterManager>();
  const float halfHeight = Camera::Main().orthographicSize;

  Cards best;
  int mostRevealed = 0;
  for (int i = 0; i < heights; ++i) {
    // Goes from the bottom edge, at i = 0, through the middle at 50 to just below the top at 99.
    const Vec2 place{0, halfHeight * (2.0f * i / heights - 1)};
    Cards cards = boosters.GetCardsInScissorsWay(place, margin);
    // More cards win whatever they reveal. With equal numbers a cut must reveal strictly more, so
    // among full ties the lowest height stays.
    if (cards.empty() || cards.size() < best.size()) continue;

    int revealed = 0;
    // What gets revealed is counted without the margin, so it can include cards that are touched
    // only at the edge.
    for (const Ref<BoardCard>& card : boosters.GetCardsInScissorsWay(place, 0)) {
      revealed += card->GetCardsToRevealCount(true);
    }
    if (cards.size() == best.size() && revealed <= mostRevealed) continue;
    best = std::move(cards);
    mostRevealed = revealed;
  }
  return best;
}

int SolitaireBot::InterpretScissors() {
  constexpr int mostCuts = 200;
  // Has a name so that it lives until the function returns; an unnamed one would end on this line.
  const Hold running = Manager::Get<BoosterManager>()->Run();
  const auto canBeCut = [](const Ref<BoardCard>& card) { return !card->isBlocked; };
  int cuts = 0;
  while (std::ranges::any_of(minigameManager.revealedBoardCards, canBeCut)) {
    for (const Ref<BoardCard>& card : GetBestCut()) {
      if (card) card->cardItem->Play(*card, true);
    }
    // A cut that hits nothing counts too, so the loop ends even if the open cards are out of
    // reach. At 200 cuts the seed is logged and 200 is returned.
    if (++cuts < mostCuts) continue;
    Log(fmt::format("[BOT] {}", info.seed));
    break;
  }
  return cuts;
}
