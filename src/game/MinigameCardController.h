#pragma once

#include <vector>

#include "game/MinigameController.h"

class BoardCard;
class BoardCardItem;
class GameEvent;
class MinigameManager;
class Pile;
class Purse;
class Talon;

// Keeps the lists of cards on the board, puts cards on talon and pile, and notices missed matches
// and an empty talon.
class MinigameCardController : public MinigameController {
  COMPONENT(MinigameCardController, MinigameController)

 public:
  static constexpr const char* NUMBER_OF_MISSED_CARDS = "NumberOfMissedCards";  // a preference

  void Initialize(MinigameManager& minigameManager);

  void AddToBoardCards(BoardCard& card);
  void RemoveFromBoardCards(BoardCard& card);
  void AddToRevealed(BoardCard& card, bool revealed);
  bool IsMatchingCardOnBoard();
  bool CheckIfIsDoublingWildCards(BoardCardItem* card);  // wild on wild
  void DetectForAllCards();                              // at the end of the deal

  // The kinds of all cards on the board hear of each card that is taken.
  void OnBoardCardTaken(BoardCard& takenBoardCard);
  void OnTalonCardTaken();

  void AddToPile(BoardCard& boardCard);
  void AddToTaloonOnTop(BoardCard& boardCard);
  void AddToTalonAtRandom(BoardCard& card, int index);

  // Asked for once when the talon runs out, withdrawn when a card comes back to it.
  void OnTalonEnd();
  void ShowLosePanel();
  void HideLosePanel();
  void ResetCanAddExtraCards() { canAddTalonExtraCards = false; }

  void SaveToMissedCards(bool reset);  // counts until all tutorials are finished
  void SetPileTaloonPositions();
  void DisableAutoCollect(bool value) { disableAutoCollect = value; }
  void MoveAutoCollectableCards();
  std::vector<Ref<BoardCard>> GetBottomCards();  // with no card below them

  Ref<GameEvent> missedMatchEvent;

 private:
  void Validate() const override;

  Ref<GameEvent> cardAddedToPileEvent;
  Ref<MinigameManager> minigameManager;
  Ref<Talon> talon;
  Ref<Pile> pile;
  bool disableAutoCollect = false;
  bool canAddTalonExtraCards = false;  // the lose panel has been asked for
};
