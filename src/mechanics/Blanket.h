#pragma once

#include "game/LayeredBoardObject.h"

class BoardCard;

// Lies over cards and holds them until the cards on it are gone.
class Blanket : public LayeredBoardObject {
  COMPONENT(Blanket, LayeredBoardObject)

 public:
  void OnUndo(BoardCard& card) {}  // a card came back onto it
};
