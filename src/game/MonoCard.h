#pragma once

#include "game/LayeredBoardObject.h"

class BoardCardItem;
class WorldText;

// A card on a board, be it played or edited.
class MonoCard : public LayeredBoardObject {
  COMPONENT(MonoCard, LayeredBoardObject)

 public:
  virtual void ResetCard();
  virtual void Unlock() { isBlocked = false; }
  virtual void Block() { isBlocked = true; }
  virtual bool IsBlocked() const { return isBlocked; }

  void SetExtraCardsText(int amount);  // "+3"
  void SetScValue(int amount);         // "50"
  void SetExtraCardsTextSortingOrder(int order);

  Ref<BoardCardItem> cardItem;  // its kind
  bool isBlocked = false;       // it can't be played and doesn't reveal itself
  Ref<WorldText> extraCardsText;
  int amount = 0;  // of cards, or coins
};
