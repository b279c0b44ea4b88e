#pragma once

#include "game/LayeredBoardObject.h"

class BoardCard;
enum class BlanketColors;

// Lies over cards and holds them until the cards on it are gone. So far it only lies there.
class Blanket : public LayeredBoardObject {
  COMPONENT(Blanket, LayeredBoardObject)

 public:
  void SetTexture(BlanketColors color) {}
  void OnUndo(BoardCard& card) {}  // a card came back onto it
};
