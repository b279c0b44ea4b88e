/*
 * Keeps a stack of the player's moves, each stamped with the streak and score at the time it was
 * recorded, and pops the newest one to take it back. What a move causes later is attached to it
 * rather than stacked, so one undo covers both. The test that decides whether the button shows is
 * also part of the stricter test that an undo must pass before it runs.
 */
#include "game/MinigameUndoController.h"

#include <stdexcept>

#include "game/BoardCard.h"
#include "game/LevelEvents.h"
#include "game/MinigameManager.h"
#include "game/MinigameSequencer.h"
#include "game/MinigameState.h"
#include "game/Pile.h"
#include "levels/DifficultyManager.h"
#include "mechanics/BoosterItem.h"
#include "mechanics/BoosterManager.h"
#include "mechanics/StreakManager.h"
#include "player/CurrencyManager.h"
#include "sound/AudioManager.h"

DESCRIBE(MinigameUndoController, undoEvent, boardCardUntakenEvent, undoBooster)

void MinigameUndoController::Validate() const {
  if (!undoEvent) throw std::runtime_error("undo event is not assigned");
  if (!undoBooster) throw std::runtime_error("undo booster is not assigned");
  if (!boardCardUntakenEvent) throw std::runtime_error("board card untaken event is not assigned");
}

void MinigameUndoController::Initialize(MinigameManager& manager) { minigameManager = manager; }

void MinigameUndoController::AddMove(std::unique_ptr<MinigameMove> move) {
  // With the bot on nothing is recorded, so its moves never become something to undo.
  if (minigameManager->botEnabled()) return;
  move->streakValue = Manager::Get<StreakManager>()->currentStreakValue;
  // Undo returns to exactly this score, so a move has to be recorded before its points are
  // counted.
  move->scoreBefore = Manager::Get<GradingManager>()->CurrentScore();
  moves.push_back(std::move(move));
  // For a move that flies to the pile the button stays as it is until HandleUndoButtonHiding is
  // next called.
  if (!moves.back()->FliesToPile()) HandleUndoButtonHiding();
}

void MinigameUndoController::AddAdditionalMove(std::unique_ptr<MinigameMove> move) {
  if (minigameManager->botEnabled() || moves.empty()) return;
  AddTo(moves.back(), std::move(move));
}

std::weak_ptr<MinigameMove> MinigameUndoController::LastMove() const {
  // With no moves this gives an empty pointer, which AddTo ignores.
  return moves.empty() ? nullptr : moves.back();
}

void MinigameUndoController::AddTo(
    const std::weak_ptr<MinigameMove>& cause, std::unique_ptr<MinigameMove> move) {
  // Once the cause has been undone and released the lock fails, and the new move is dropped with
  // it.
  if (const auto made = cause.lock()) made->additionaleMoves.push_back(std::move(move));
}

bool MinigameUndoController::CheckIfShowUndo() {
  const Ref<Pile> pile = minigameManager->pile();
  // The card on top is in state Pile by now, so only the state it had before tells that it was a
  // reward.
  const bool isRewardOnTop =
      !pile->pilledCards.empty() && pile->pilledCards.back()->beforePileState == CardState::Reward;
  return minigameManager->levelProgress != 0 && !moves.empty() && !isRewardOnTop &&
         !Manager::Get<BoosterManager>()->CheckIfIsOtherBoosterRunning() &&
         minigameManager->state() != GameState::Won && !minigameManager->gameFinished();
}

bool MinigameUndoController::CheckIfCanUndoCard() {
  return !minigameManager->CheckIfInputIsBlocked(BlockInputType::Talon) &&
         !minigameManager->CheckIfInputIsBlocked(BlockInputType::Undo) &&
         minigameManager->state() != GameState::Booster &&  // a tool is chosen
         CheckIfShowUndo();
}

void MinigameUndoController::TellUntaken(BoardCard& card) {
  boardCardUntakenEvent->untaken = card;
  boardCardUntakenEvent->Raise();
}

void MinigameUndoController::HandleUndoButtonHiding() {
  if (!minigameManager->minigameState) return;
  if (CheckIfShowUndo()) {
    minigameManager->minigameState->ShowUndoButton();
  } else {
    minigameManager->minigameState->HideUndoButton();
  }
}

void MinigameUndoController::Undo(int price) {
  if (!CheckIfCanUndoCard()) return;
  BoosterManager& boosters = *Manager::Get<BoosterManager>();
  // The price counts only when no undo is owned: with one owned and no coins it goes on.
  const bool ownsOne = boosters.GetBoosterCount(undoBooster->id) > 0;
  if (!ownsOne && !Manager::Get<CurrencyManager>()->HaveEnoughCurrency(price)) {
    return boosters.ShowTooFewCoins();
  }

  Manager::Get<AudioManager>()->PlaySound("game_undo");
  // CheckIfShowUndo has ruled out an empty list, so back() is valid. A move that can't run now
  // stays in the list and can be tried again.
  if (!moves.back()->CanRun()) return;
  // Out of the list first: what it reverts may record and look at the moves before it.
  const std::shared_ptr<MinigameMove> move = moves.back();
  moves.pop_back();
  // The move is already out of the list here, so the button is refreshed even though score and
  // events are left alone.
  if (!move->Revert()) return HandleUndoButtonHiding();
  Manager::Get<GradingManager>()->GoBackTo(move->scoreBefore);

  Manager::Get<DifficultyManager>()->AddBoosterCount(undoBooster->countToChangeDifficulty);
  undoEvent->Raise();
  HandleUndoButtonHiding();
  boosters.ResetBooster();
  minigameManager->sequencer->AddMoveToHistory(UNDO_ID);
}
