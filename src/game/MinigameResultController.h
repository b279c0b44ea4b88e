#pragma once

#include <vector>

#include "engine/Content.h"
#include "engine/Routine.h"
#include "game/MinigameController.h"

class BoardCard;
class GameEvent;
class MinigameManager;
class MinigameTweeningController;
class StarsObtainedEvent;

// What taken board cards pay.
class ScoreConfig : public Asset {
  COMPONENT(ScoreConfig, Asset)

 public:
  int firstCardScore = 0;  // coins
  int nextCardBonus = 0;   // each further one pays that much more
};

// Pays the cards that are taken, notices the win, and books how a level has ended.
class MinigameResultController : public MinigameController {
  COMPONENT(MinigameResultController, MinigameController)

 public:
  void Initialize(MinigameManager& minigameManager);
  void ResetCardScores();
  void AddCardScore(BoardCard& boardCard, MinigameTweeningController& tweening);

  bool CheckIfWon();  // and sets the level's state
  void HandleWinConditions();
  std::vector<int> CalculateCardScores(const std::vector<Ref<BoardCard>>& cardsLeft);  // top first

  void OnWinSaveResult(int coins);
  void OnLoseSaveResult();
  void SetLevelProgress(int levelProgress, const std::vector<bool>& results);

  bool gameFinished = false;
  std::vector<bool> playerResults = std::vector<bool>(5);  // recent ones, the oldest first
  bool hasDoubleCurrency = false;
  int cardScoreSum = 0;  // coins of the board cards taken in this level

 private:
  void Validate() const override;
  Routine WinSequenceCO();
  Routine WinCO(std::vector<int> cardScores, std::vector<Ref<BoardCard>> cardsLeft, int levelScore,
      int streakScore);
  void AddResult(bool won);
  void TellStars();  // how many more than ever before on this level

  Ref<ScoreConfig> scoreConfig;
  Ref<GameEvent> levelWonEvent;
  Ref<StarsObtainedEvent> starsObtainedEvent;
  int currentCardScore = 0;  // what the next one pays
  Ref<MinigameManager> minigameManager;
};
