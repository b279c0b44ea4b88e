#pragma once

#include <memory>

#include "engine/Graphic.h"
#include "engine/Routine.h"
#include "mechanics/ISpecialMechanicsItem.h"

class BoardCard;
class MinigameMove;
class RopeVisuals;

// Ties two cards. While one of them is covered, neither can be taken; ropes at the same card wait
// for each other. Who takes one gets the other as well, whatever its rank. Undo ties them again.
class Rope : public Component, public ISpecialMechanicsItem {
  COMPONENT(Rope, Component)

 public:
  void Init(Ref<BoardCard> first, Ref<BoardCard> second, Color ropeColor);
  void ActivateRope(bool isInitial);
  bool CheckIfNeedsToBeBlocked();  // and holds its cards, or lets them go
  bool CheckIfBothCardsAreTop() const;
  void RopedCardTakenOffTheBoard(BoardCard& cardTakenOff);
  void OnDeactivatedCardTouched();
  void OnSetMechanicsSortingLayerAndOrder(int order, SortingLayer layer);
  Ref<BoardCard> GetConnectedCard(const BoardCard& card) const;
  bool IsActive() const { return isActive; }
  void Destroy();

  void RegisterSpecialMechanicsItem() override;
  void UnregisterSpecialMechanicsItem() override;
  std::vector<Ref<MonoCard>> GetAffectedCards() override;

  Ref<BoardCard> card1, card2;
  Color color;

 private:
  bool AdjacentRopesAreLocked() const;
  void SetLocked(bool locked);
  Routine TakePartnerCO(Ref<BoardCard> partner);
  void Take(BoardCard& card);

  float deactivateRopeAfter = 5;           // seconds
  float maxTimeOffsetBetweenCards = 0.5f;  // that the second card waits for the first
  Ref<RopeVisuals> visuals;                // none while the bot plays
  bool isLocked = false, isActive = false;
};
