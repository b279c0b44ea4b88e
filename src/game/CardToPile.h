#pragma once

class BoardCard;

// What the kinds of cards share when a card leaves the board for the pile.
namespace CardToPile {

bool Fits(BoardCard& card);  // on the pile's top card, or the match test is off
void RecordMove(BoardCard& card);
void MoveToPile(BoardCard& card);
void AddToHistory(const BoardCard& card);

}  // namespace CardToPile
