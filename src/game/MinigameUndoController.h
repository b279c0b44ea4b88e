#pragma once

#include <memory>
#include <vector>

#include "game/MinigameController.h"
#include "game/MinigameMove.h"

class MinigameManager;
class BoosterItem;
class CardUntakenGameEvent;
class GameEvent;
class MinigameManager;

// Remembers the player's moves and takes the last one back.
class MinigameUndoController : public MinigameController {
  COMPONENT(MinigameUndoController, MinigameController)

 public:
  static constexpr const char* UNDO_ID = "U";  // in the move history

  void Initialize(MinigameManager& minigameManager);
  void ClearMoves() { moves.clear(); }
  void AddMove(std::unique_ptr<MinigameMove> move);

  // What the last move has caused; without one it is dropped.
  void AddAdditionalMove(std::unique_ptr<MinigameMove> move);

  // The same for a move that others may have followed by now.
  std::weak_ptr<MinigameMove> LastMove() const;
  void AddTo(const std::weak_ptr<MinigameMove>& cause, std::unique_ptr<MinigameMove> move);

  void Undo(int price);  // an owned undo or that many coins are taken when it has worked
  void TellUntaken(BoardCard& card);  // by each move that has brought a card back to the board
  bool CheckIfCanUndoCard();
  bool CheckIfShowUndo();
  void HandleUndoButtonHiding();

 private:
  void Validate() const override;

  Ref<GameEvent> undoEvent;
  Ref<CardUntakenGameEvent> boardCardUntakenEvent;
  Ref<BoosterItem> undoBooster;
  std::vector<std::shared_ptr<MinigameMove>> moves;  // the oldest first
  Ref<MinigameManager> minigameManager;
};
