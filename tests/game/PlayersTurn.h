#pragma once

#include "game/MinigameManager.h"
#include "game/Pile.h"

// The cards lie, and the level waits for its player.
inline bool IsPlayersTurn() {
  MinigameManager& game = TheLevel();
  return game.state() == GameState::Playing && game.pile() && !game.pile()->pilledCards.empty() &&
         game.cardsMovingToPile.IsFree();
}
