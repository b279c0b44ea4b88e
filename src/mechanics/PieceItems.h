#pragma once

#include "game/BoardItem.h"

// A kind of piece that levels lay on the board beside the cards.
class PieceItem : public BoardItem {
  COMPONENT(PieceItem, BoardItem)

 public:
  void Validate() const override;

  Ref<Template> templateObject;
  bool moveAtStart = false;  // it flies in from the left
};

class CardBlockerItem : public PieceItem {
  COMPONENT(CardBlockerItem, PieceItem)

 public:
  int maxSymbols = 0;  // that a level may give it
};

class ClamCrackerItem : public PieceItem {
  COMPONENT(ClamCrackerItem, PieceItem)
};

class RopeItem : public PieceItem {
  COMPONENT(RopeItem, PieceItem)
};

class BlanketItem : public PieceItem {
  COMPONENT(BlanketItem, PieceItem)
};
