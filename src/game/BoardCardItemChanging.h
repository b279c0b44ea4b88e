#pragma once

#include "game/BoardCardItemNormal.h"

// A card with a rank that changes whenever another card is taken.
class BoardCardItemChanging : public BoardCardItemNormal {
  COMPONENT(BoardCardItemChanging, BoardCardItemNormal)
};
