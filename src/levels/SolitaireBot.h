#pragma once

#include <string>
#include <vector>

#include "engine/Random.h"
#include "engine/Ref.h"
#include "levels/BotConfig.h"
#include "levels/LevelInfo.h"

class BoardCard;
class MinigameBotController;
class MinigameManager;

// A player that never tires. It plays the real game, by the operations that a tap calls.
//
// While the bot is on, it plays all levels of its configuration: each with several lengths of the
// talon, with the same seeds, and several times with each seed. The runs of a seed tell how hard it
// is. In an ordinary game the bot only thinks, for whoever steers the talon.
class SolitaireBot {
 public:
  using Cards = std::vector<Ref<BoardCard>>;

  SolitaireBot(MinigameBotController& controller, MinigameManager& manager);

  // ---- A game
  // Plays the running one to its end, within this call. The same run of a seed is always the same.
  BotInfo PlayGame(int run = 0);
  void AppendRewardToBot(const std::string& reward);

  // ---- A move
  Cards GetFirstMatches() const;                                     // the open cards that fit
  Ref<BoardCard> TakeBoardCard(BoardCard& pileCard, Cards matches);  // one of them, at least one

  // ---- All levels
  void BeginLevel();  // it is loaded
  bool ShouldGenerateNewSeed();
  int GetNextSeed() const { return seeds.at(currentSeedNum - 1); }
  void RunBot();  // a game has begun, by a call that is still to end
  void PlayOn();
  void LoadNextLevel();
  int GetAdditionalTalonCardsCount() const { return additionalTalonCards; }
  bool IsFinished() const { return isFinished; }  // the last run of the last level is over

  // ---- What boosters would do with the table
  Cards GetBestCut() const;                  // the scissors, where they take most
  std::vector<int> InterpretShovel() const;  // how many cards it would dig, from each open one

 private:
  const BotConfig& config() const;
  bool Plays(BotProcess process) const;
  void StartRun(int run);
  bool MakeMove();  // false: the run is over
  bool TakeTalonCard();
  bool Lose();  // false
  void WaitForTurn();

  void InitSeeds();
  void BeginPass();
  void RestartGame();
  void OnGameFinish();
  void InterpretBoardLayout();
  int InterpretScissors();
  void CheckValidation() const;
  void AssingSeedToBuckets();
  void OnCardsEnd();
  void FinishPass();
  void NoteWeedSpawns();
  void NoteCoefficient();

  MinigameBotController& minigameBotController;
  MinigameManager& minigameManager;
  Random chance{0};

  // The run
  BotInfo info;
  bool lastCard = false;  // the talon is empty, and that was noticed once
  int movesMade = 0;
  float currentCoeff = 0;  // sum of the cards that there were to choose from

  // The seed
  int currentRun = 0;  // ended with it
  std::vector<BotInfo> currentSeedInfos;

  // The pass: all seeds, with one length of the talon
  std::vector<int> seeds;
  int currentSeedNum = 0;                    // begun
  int runsPlayed = 0, weedCardsSpawned = 0;  // also with too many cards left to count otherwise
  std::vector<float> tempCoeffs;
  LevelInfo levelInfo;

  // The level
  int talonCards = 0;  // that its file has
  int additionalTalonCards = 0;
  int currentLevelIndex = 0;
  std::vector<float> weedSpawnData;  // cards that a weed has brought on average, for each pass
  bool isFinished = false;
};
