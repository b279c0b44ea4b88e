#pragma once

#include <vector>

#include "game/LayeredBoardObject.h"

class BoardCard;

// A piece that lies on cards and holds them.
class CardBlocker : public LayeredBoardObject {
  COMPONENT(CardBlocker, LayeredBoardObject)

 public:
  std::vector<Ref<BoardCard>> blockedCards;
};
