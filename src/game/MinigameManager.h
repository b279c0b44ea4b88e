#pragma once

#include <functional>
#include <memory>
#include <source_location>
#include <string>
#include <vector>

#include "engine/Hold.h"
#include "framework/Manager.h"
#include "game/GameState.h"
#include "levels/deal/Card.h"
#include "screens/BlockInputType.h"

class AdhocMinigameController;
class BoardCard;
class BoardCardItem;
class BoardItem;
class CardTakenGameEvent;
class CardUntakenGameEvent;
class DeterministicRNG;
class GameEvent;
class InitialData;
class LevelGenerator;
class LevelScenarioController;
class LevelSetup;
class MinigameBotController;
class MinigameCardController;
class MinigameCards;
class MinigameMove;
class MinigameResultController;
class MinigameSequencer;
class MinigameState;
class MinigameTweeningController;
class MinigameUndoController;
class Picture;
class Pile;
class PowerUpHints;
class Purse;
class Talon;

// The running card game, called a level. It lives for the whole run; board, talon, pile and cards
// live in the scene "Gameplay" for one level. Everybody else reaches the card game through it: the
// kinds of cards, the mechanics, the boosters, the screens, the deal and the bot. Most of it is
// done by its controllers, whose headers tell more. Code that isn't told which level says
// TheLevel().
//
// How a level starts: the level screen calls InitManager; a second later the level's start event
// reaches OnStateStart; the builder deals, the cards fly in, and InitCards ends the deal.
class MinigameManager : public Manager {
  COMPONENT(MinigameManager, Manager)

 public:
  MinigameManager();
  ~MinigameManager() override;

  // ---- Who works with it. Those of the level's scene are looked up anew for each level.
  Ref<Talon> talon();
  Ref<Pile> pile();
  Ref<Purse> purse();  // few levels have one
  Ref<LevelGenerator> levelGenerator();
  MinigameCardController& minigameCardController();
  MinigameTweeningController& minigameTweeningController();
  MinigameResultController& minigameResultController();
  MinigameUndoController& minigameUndoController();
  MinigameBotController& minigameBotController();
  PowerUpHints& powerUpHints();
  AdhocMinigameController& adhocMinigameController();
  LevelScenarioController& levelScenarioController();

  // ---- The level's life
  void Init() override;
  void InitManager();             // its screen has opened
  void PrepareGame();             // reads the level, unless the loading screen has
  void FinishGamePrepareation();  // the level is there
  void OnStateStart();            // called by the level's start event
  void StartGame();               // deals
  void InitCards();               // all cards lie: the pile is opened, and the player's turn begins
  void RestartGameNormal();       // clears the table; the start event deals anew
  void RestartGameBot();          // the same with a new seed
  static void DestroyObjects();   // cards go back to their pool
  void ResetValues();             // forgets the cards of the last game
  void ReinitializeControllers();
  void UnloadScene();  // the player leaves the level
  void LoadLevelSetup(Action OnLevelLoaded, int botLevelIndex, Action OnFailed = {});
  void StartDebugGame();    // raises the level's start event
  void HandleDifficulty();  // one more game was played

  GameState state() const { return _state; }
  void SetState(GameState state);  // while the bot plays, it is always Playing
  void GoOn();                     // what has held it up is over
  void TellPlayersTurn();          // if nothing moves any more
  bool botEnabled() const;
  void SetBotEnabled(bool enabled);
  bool gameFinished();
  void SetGameFinished(bool finished);

  // ---- Locks. What locks an input keeps the Hold: the lock ends with its last copy.
  [[nodiscard]] Hold LockInput(
      BlockInputType locks, std::source_location by = std::source_location::current());
  BlockInputType inputBlock() const;
  bool CheckIfInputIsBlocked(BlockInputType type) const;  // all of them at once; None never is

  bool IsIndicatorShown() const;  // the game waits for its server

  // ---- Chance that the level's seed repeats
  DeterministicRNG& random();
  void SetRandom(std::unique_ptr<DeterministicRNG> random);
  int SeededRandomRange(int min, int max);  // without max
  Card GetRandomCard(CardColor color);      // from the deal's deck

  // ---- Cards and kinds
  template <class T>
  T* GetBoardItem(const std::string& id) {
    return dynamic_cast<T*>(FindBoardItem(id));
  }
  BoardItem* FindBoardItem(const std::string& name);  // null, and logged, when there is none
  Ref<Picture> GetCardFaceSprite(CardValue value, CardColor color);
  Ref<Picture> GetCardSuitSprite(CardColor color);
  void InitItemsDict();

  void AddToBoardCards(BoardCard& card);
  void RemoveFromBoardCards(BoardCard& card);
  void AddToRevealed(BoardCard& card, bool revealed);
  bool IsMatchingCardOnBoard();
  bool CheckIfIsDoublingWildCards(BoardCardItem* kind);

  // ---- Steps of taking a card
  void OnBoardCardTaken(BoardCard& takenBoardCard);
  void HandleAddingToPile(BoardCard& boardCard);
  void MoveCardToPile(BoardCard& boardCard);
  void CountStreak(BoardCard& boardCard);
  void GetTaloonCard();  // draws the talon's top card onto the pile
  bool CheckIfMissedMatch();
  void SaveToMissedCards(bool reset);
  void DisableAutoCollect(bool value);
  void MoveAutoCollectableCards();
  void DestroyBoardCard(BoardCard& boardCard);  // it leaves the game without going to the pile
  void CutVine(BoardCard& targetCard, Action callback);  // with the pile's top card
  void EnableCardChecking(bool value) { checkCardOnPile = value; }
  void PlayWhateverFits(BoardCard& boardCard, bool addMove = true);  // whatever lies on the pile
  void AddToPile(BoardCard& boardCard);
  void AddToTalonOnTop(BoardCard& boardCard, bool reward);
  void AddToTalonAtRandom(BoardCard& boardCard, int index, bool reward);

  // ---- Undo
  void AddMove(std::unique_ptr<MinigameMove> move);
  void AddAdditionalMove(std::unique_ptr<MinigameMove> move);  // what the last one has caused
  void Undo(int price);
  void HandleUndoButtonHiding();
  void UndoPilledCardToTaloon(BoardCard& boardCard);
  void UndoRewardCard(BoardCard& boardCard, int talonDistance);

  // ---- Win and lose
  bool CheckIfWon();
  void HandleWinConditions();
  void GameOver();
  void OnLoseSaveResult();
  void SetDoubleCurrency(bool hasDoubleCurrency);
  void OnInitialData(InitialData& data);  // at the start of the game
  void SetLevelProgress(int levelProgress, const std::vector<bool>& playerResults);
  void SetPlayerResults(const std::vector<bool>& playerResults);
  int GetLevelProgress();  // so many levels lie before the one that is next, or is played
  bool IsReplay();         // the player has won that one before
  bool IsInitialTutorialLevel();
  bool AreBasicTutorialsFinished() const;  // the player knows how to play
  bool CheckIfPlayerFinishedLevels();

  // ---- Movements
  void FadeUICardsAlpha(bool isEnabled, float time, Action callback);
  void FadeAllCards(CardState stateToOmmit, float amount, float time);
  void FadeTalonCards(float amount, float time);
  void FadePileCards(float amount, float time);
  void MoveTaloonAtStart();
  void TweenNewCardsToBoard();
  void TweenWholeTaloonBackwards(int count);
  void TweenTalonBackwardsAtIndex(int index, int count);
  void SuggestInteraction();

  Ref<MinigameCards> minigameCards;
  Ref<CardTakenGameEvent> boardCardTakenEvent;  // a board card goes to the pile
  Ref<GameEvent> talonCardTakenEvent;           // a talon draw is recorded as a move
  Ref<GameEvent> playersTurnEvent;              // nothing moves any more: he may think
  Ref<GameEvent> rewardAddedToTalonEvent;
  Ref<CardTakenGameEvent> rewardAddedToTalonParametrizedEvent;
  Ref<GameEvent> rewardRemovedFromTalonEvent;  // by undo
  Ref<CardUntakenGameEvent> rewardRemovedFromTalonParametrizedEvent;

  std::vector<Ref<BoardCard>> boardCards;          // on the board, face up or down
  std::vector<Ref<BoardCard>> revealedBoardCards;  // those of them that can be played
  std::string levelName;
  int levelNumber = 0;
  int levelProgress = 0;  // as the server last reported it
  int freeEntries = 0;
  int entryPaid = 0;  // coins, for the level that begins
  int startTimeStamp = 0;
  HoldCounter cardsMovingToPile;  // flights that have not landed
  HoldCounter cardsToCome;        // onto the board: until then nobody has won
  bool checkCardOnPile = true;    // false: every card fits
  bool levelGenerated = false;
  Ref<BoardCard> lastTalonCard;  // the last one drawn
  Card lastCard;                 // the face of the last board card that was taken or removed
  Ref<BoardCard> lastBoardCard;
  Ref<MinigameState> minigameState;
  Ref<MinigameSequencer> sequencer;
  std::string levelBackgroundName;
  std::shared_ptr<LevelSetup> levelSetup;  // of the level being played, a copy for each game

 private:
  void Validate() const override;
  void TellRewardAdded(BoardCard& boardCard);

  GameState _state = GameState::Init;
  std::unique_ptr<DeterministicRNG> _random;
  std::unique_ptr<LevelScenarioController> _levelScenarioController;
  Ref<Talon> _taloon;
  Ref<Pile> _pile;
  Ref<Purse> _purse;
  Ref<LevelGenerator> _levelGenerator;
};

inline MinigameManager& TheLevel() { return *Manager::Get<MinigameManager>(); }
