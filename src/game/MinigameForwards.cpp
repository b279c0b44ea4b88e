// What the MinigameManager hands on to its controllers, whose headers tell what it does.

#include "game/MinigameCardController.h"
#include "game/MinigameCards.h"
#include "game/MinigameManager.h"
#include "game/MinigameMove.h"
#include "game/MinigameResultController.h"
#include "game/MinigameTweeningController.h"
#include "game/MinigameUndoController.h"

// ---- The level's life

bool MinigameManager::gameFinished() { return minigameResultController().gameFinished; }
// Writes the controller's own field, the one that gameFinished() reads, so the two can't differ.
void MinigameManager::SetGameFinished(bool finished) {
  minigameResultController().gameFinished = finished;
}

// ---- Cards and kinds

BoardItem* MinigameManager::FindBoardItem(const std::string& name) {
  // Null for an unknown name, so test the result before use.
  return minigameCards->GetCardItem(name);
}
Ref<Picture> MinigameManager::GetCardFaceSprite(CardValue value, CardColor color) {
  // Throws std::logic_error when suit or value is None.
  return minigameCards->GetCardFaceSprite(value, color);
}
Ref<Picture> MinigameManager::GetCardSuitSprite(CardColor color) {
  // A missing suit gives null here, where the face would throw.
  return minigameCards->GetCardSuitSprite(color);
}
// Empties and refills the table that FindBoardItem searches.
void MinigameManager::InitItemsDict() { minigameCards->InitDict(); }
void MinigameManager::AddToBoardCards(BoardCard& card) {
  minigameCardController().AddToBoardCards(card);
}
void MinigameManager::RemoveFromBoardCards(BoardCard& card) {
  // Leaves revealedBoardCards alone; a revealed card needs AddToRevealed with false as well.
  minigameCardController().RemoveFromBoardCards(card);
}
void MinigameManager::AddToRevealed(BoardCard& card, bool revealed) {
  // True adds the card unless it is listed already, false takes it out.
  minigameCardController().AddToRevealed(card, revealed);
}
bool MinigameManager::IsMatchingCardOnBoard() {
  return minigameCardController().IsMatchingCardOnBoard();
}
bool MinigameManager::CheckIfIsDoublingWildCards(BoardCardItem* kind) {
  return minigameCardController().CheckIfIsDoublingWildCards(kind);
}

// ---- Taking a card

void MinigameManager::OnBoardCardTaken(BoardCard& takenBoardCard) {
  minigameCardController().OnBoardCardTaken(takenBoardCard);
}
void MinigameManager::SaveToMissedCards(bool reset) {
  // True sets the count to 0. False adds one and raises missedMatchEvent. After the tutorials
  // neither does anything.
  minigameCardController().SaveToMissedCards(reset);
}
void MinigameManager::DisableAutoCollect(bool value) {
  // The value outlasts a level, since neither Initialize nor ResetValues touches it.
  minigameCardController().DisableAutoCollect(value);
}
void MinigameManager::MoveAutoCollectableCards() {
  minigameCardController().MoveAutoCollectableCards();
}
void MinigameManager::AddToPile(BoardCard& boardCard) {
  // This just puts the card on the pile; score, shadow and the event for a taken board card come
  // from HandleAddingToPile.
  minigameCardController().AddToPile(boardCard);
}

// ---- Undo

void MinigameManager::AddMove(std::unique_ptr<MinigameMove> move) {
  // The caller gives the move away, and its own pointer is empty afterwards.
  minigameUndoController().AddMove(std::move(move));
}
void MinigameManager::AddAdditionalMove(std::unique_ptr<MinigameMove> move) {
  // GetTaloonCard picks this or AddMove by the number of cards on the pile.
  minigameUndoController().AddAdditionalMove(std::move(move));
}
void MinigameManager::Undo(int price) { minigameUndoController().Undo(price); }
void MinigameManager::HandleUndoButtonHiding() {
  minigameUndoController().HandleUndoButtonHiding();
}

// ---- Win and lose

bool MinigameManager::CheckIfWon() { return minigameResultController().CheckIfWon(); }
// Runs both when a flight to the pile has ended and when a board card is destroyed.
void MinigameManager::HandleWinConditions() { minigameResultController().HandleWinConditions(); }
void MinigameManager::OnLoseSaveResult() { minigameResultController().OnLoseSaveResult(); }
void MinigameManager::SetDoubleCurrency(bool hasDoubleCurrency) {
  minigameResultController().hasDoubleCurrency = hasDoubleCurrency;
}
void MinigameManager::SetLevelProgress(int progress, const std::vector<bool>& playerResults) {
  minigameResultController().SetLevelProgress(progress, playerResults);
}
void MinigameManager::SetPlayerResults(const std::vector<bool>& playerResults) {
  // Sets the results alone, while SetLevelProgress takes the progress along with them.
  minigameResultController().playerResults = playerResults;
}

// ---- Movements

void MinigameManager::FadeUICardsAlpha(bool isEnabled, float time, Action callback) {
  // The callback is held by value and moved on, which spares a copy.
  minigameTweeningController().FadeUICardsAlpha(isEnabled, time, std::move(callback));
}
void MinigameManager::FadeAllCards(CardState stateToOmmit, float amount, float time) {
  minigameTweeningController().FadeAllCards(stateToOmmit, amount, time);
}
void MinigameManager::FadeTalonCards(float amount, float time) {
  minigameTweeningController().FadeTalonCards(amount, time);
}
void MinigameManager::FadePileCards(float amount, float time) {
  minigameTweeningController().FadePileCards(amount, time);
}
// DESCRIBE in MinigameManager.cpp lists this method and TweenNewCardsToBoard, so a new name has to
// be entered there, too.
void MinigameManager::MoveTaloonAtStart() { minigameTweeningController().MoveTalonAtStart(); }
void MinigameManager::TweenNewCardsToBoard() {
  minigameTweeningController().TweenNewCardsToBoard();
}
void MinigameManager::TweenWholeTaloonBackwards(int count) {
  // UndoPilledCardToTaloon passes 1, for the one card that comes back.
  minigameTweeningController().TweenWholeTaloonBackwards(count);
}
void MinigameManager::TweenTalonBackwardsAtIndex(int index, int count) {
  minigameTweeningController().TweenTaloonBackwardsAtIndex(index, count);
}
