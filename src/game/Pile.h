#pragma once

#include <vector>

#include "engine/Component.h"

class BoardCard;
class Vector3Variable;

// The cards that were played. The last one is on top, and decides which card may come next. Each is
// in state Pile and remembers the state that it had before.
class Pile : public Component {
  COMPONENT(Pile, Component)

 public:
  void SetPosition();  // tells flying cards where it is
  bool CanAddToPile(BoardCard& card) const;
  void AddToPile(Ref<BoardCard> boardCard);
  void OnLanded(BoardCard& card);                    // those below give way, the deepest are hidden
  void OnWon();                                      // the top card has just won the level
  float TurnOf(const BoardCard& card) const;         // degrees: it lies askew, as a hand left it
  void Remove(Ref<BoardCard> card);                  // wherever it lies
  Ref<BoardCard> GetTopCard();                       // takes it away; null when there is none
  Ref<BoardCard> PeekAtTopPileCard() const;          // there must be one
  Ref<BoardCard> PeekAtSecondToTopPileCard() const;  // null when there is none
  bool IsWildCardOnPile() const;
  void SetCurrentSecondCardActive(bool isActive);

  std::vector<Ref<BoardCard>> pilledCards;
  Ref<Vector3Variable> pilePositionVariable;

 private:
  void Validate() const override;
  size_t FirstShown(size_t count) const;  // of the lowest `count` cards
  void CastShadows(size_t count);
};
