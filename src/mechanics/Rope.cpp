/*
 * Ties two board cards together, so that taking one takes the other. Init registers the rope with
 * both cards and the manager, and CheckIfNeedsToBeBlocked keeps the pair blocked until both are
 * free to go. RopedCardTakenOffTheBoard then starts a routine that plays the partner and attaches
 * the rope's record to the move that caused it. Undo comes back through ActivateRope(false), with
 * isActive telling whether the rope still holds. Visuals are optional, as the bot plays without
 * them.
 */
#include "mechanics/Rope.h"

#include <algorithm>

#include "engine/App.h"
#include "engine/Log.h"
#include "game/BoardCardItem.h"
#include "game/MinigameManager.h"
#include "game/MinigameMove.h"
#include "game/MinigameUndoController.h"
#include "mechanics/CardMechanicsController.h"
#include "mechanics/RopeVisuals.h"
#include "mechanics/SpecialMechanicsManager.h"
#include "presentation/TweeningManager.h"

DESCRIBE(Rope, deactivateRopeAfter, maxTimeOffsetBetweenCards)

namespace {

class TakeOffRopeMove : public MinigameMove {
 public:
  TakeOffRopeMove(Rope& rope, Ref<BoardCard> card) : MinigameMove(card), ropeInstace(rope) {}

 private:
  void Run() override {
    if (ropeInstace) ropeInstace->ActivateRope(false);
  }

  Ref<Rope> ropeInstace;
};

}  // namespace

// ---- Its life

void Rope::Init(Ref<BoardCard> first, Ref<BoardCard> second, Color ropeColor) {
  if (!first || !second) {
    return LogError("Trying to init rope but card1/card2 params are null. Abording rope creation!");
  }
  card1 = first;
  card2 = second;
  color = ropeColor;
  if (!TheLevel().botEnabled()) visuals = Find<RopeVisuals>();
  if (visuals) {
    visuals->Generate(card1->GetRopeAnchorTransform().WorldPosition(),
        card2->GetRopeAnchorTransform().WorldPosition(), color);
  }
  RegisterSpecialMechanicsItem();
  ActivateRope(true);
}

void Rope::ActivateRope(bool isInitial) {
  // Undo may come while TakePartnerCO is still waiting to switch the rope off. Stopped here, it
  // can't hide a rope that has just returned.
  StopRoutines();
  isActive = true;
  Owner().SetActive(true);
  // A taken rope stays registered with its cards, since it is Destroy that ends this, so undo must
  // not register it again.
  if (isInitial) {
    card1->cardMechanicsController->RegisterRope(*this);
    card2->cardMechanicsController->RegisterRope(*this);
  }
  if (visuals) {
    if (isInitial) {
      visuals->MoveToCards(card1->GetRopeAnchorTransform(), card2->GetRopeAnchorTransform());
    } else {
      visuals->MoveBackToCards();
    }
    visuals->LockPins(isLocked);
    visuals->ColorAlpha(1);
  }
  CheckIfNeedsToBeBlocked();  // at once: a tap may come before the rope has arrived
}

void Rope::Destroy() {
  for (const Ref<BoardCard>& card : {card1, card2}) {
    // Either card may be gone by now, or was never set because Init gave up.
    if (card) card->cardMechanicsController->UnregisterRope(*this);
  }
  Owner().Destroy();
}

void Rope::RegisterSpecialMechanicsItem() {
  Manager::Get<SpecialMechanicsManager>()->ropes.push_back(*this);
}
void Rope::UnregisterSpecialMechanicsItem() {
  std::erase(Manager::Get<SpecialMechanicsManager>()->ropes, Ref(*this));
}

std::vector<Ref<MonoCard>> Rope::GetAffectedCards() { return {card1, card2}; }

Ref<BoardCard> Rope::GetConnectedCard(const BoardCard& card) const {
  // Whatever is not card1 yields card1, so the caller must pass one of the two.
  return card1.Get() == &card ? card2 : card1;
}

// ---- The lock

bool Rope::CheckIfBothCardsAreTop() const { return card1->IsTop() && card2->IsTop(); }

bool Rope::AdjacentRopesAreLocked() const {
  return card1->cardMechanicsController->AtLeastOneConnectedRopeIsLocked(*this) ||
         card2->cardMechanicsController->AtLeastOneConnectedRopeIsLocked(*this);
}

bool Rope::CheckIfNeedsToBeBlocked() {
  // A card that has just been taken, or comes back, says so itself.
  if (!isActive || !card1->IsOnBoard() || !card2->IsOnBoard()) return false;
  // A lock spreads along a chain: with ropes A-B and B-C, a covered C locks B-C, and that keeps
  // A-B locked even when A and B lie on top.
  const bool needsTo = !CheckIfBothCardsAreTop() || AdjacentRopesAreLocked();
  SetLocked(needsTo);
  return needsTo;
}

void Rope::SetLocked(bool locked) {
  constexpr float fadeSeconds = 0.5f, lockedGrey = 0.6f, lockedAlpha = 0.8f;
  // The pins and the shake below answer to a change alone, while the cards are set on each call.
  const bool hasChanged = std::exchange(isLocked, locked) != locked;
  for (const Ref<BoardCard>& card : {card1, card2}) {
    if (locked) {
      card->Block();
    } else if (card->isBlocked) {
      card->Unlock();
    }
    if (!visuals) continue;
    card->FadeCardAlpha(locked ? lockedGrey : 1, locked ? lockedAlpha : 1, fadeSeconds);
  }
  if (!visuals || !hasChanged) return;
  visuals->LockPins(locked);
  visuals->ShakeRope();
}

// ---- One card goes, the other follows

void Rope::RopedCardTakenOffTheBoard(BoardCard& cardTakenOff) {
  // Cleared before the partner goes, so that if its own removal is reported here, nothing starts a
  // second time.
  if (std::exchange(isActive, false)) TakePartnerCO(GetConnectedCard(cardTakenOff));
}

Routine Rope::TakePartnerCO(Ref<BoardCard> partner) {
  MinigameUndoController& undo = TheLevel().minigameUndoController();
  // Remembered now, since the player may make other moves during the wait. Being weak, it doesn't
  // keep a move alive that is dropped meanwhile.
  const std::weak_ptr<MinigameMove> cause = undo.LastMove();
  Hold undoLock = TheLevel().LockInput(BlockInputType::Undo);  // until all of it is recorded
  // Keeps the player from taking the partner by hand while the rope stretches.
  partner->Block();

  if (visuals) {
    float waited = 0;
    // Ends when the first card has pulled the rope to its full length, or after
    // maxTimeOffsetBetweenCards seconds at the latest. Without visuals the partner follows with no
    // wait.
    while (!visuals->DistanceExtendesRopeLen() && waited < maxTimeOffsetBetweenCards) {
      co_await NextFrame();
      waited += App::Current().frameTime;
    }
    visuals->ColorAlpha(0);
  }
  // The wait spans frames, so the partner may be destroyed or off the board by now.
  if (partner && partner->IsOnBoard()) Take(*partner);
  // Added even if the partner was not taken, so that undoing the first card ties the rope again.
  undo.AddTo(cause, std::make_unique<TakeOffRopeMove>(*this, partner));
  // Everything is recorded, so undo may come during the wait that follows.
  undoLock = nullptr;

  co_await Seconds(deactivateRopeAfter);
  if (visuals) visuals->TurnOff();
  Owner().SetActive(false);
}

// Whatever lies on the pile. Its record follows what the player has done meanwhile, since it lies
// above that.
void Rope::Take(BoardCard& card) {
  // Both are read before the card is played, because the record needs the state from before the
  // move to put it back.
  const BoardPlace place = card.PlaceOnBoard();
  const bool isWeeded = card.cardMechanicsController->isWeeded;
  // Lifts the block that TakePartnerCO has put on the card.
  card.isBlocked = false;
  TheLevel().PlayWhateverFits(card, false);
  if (card.IsOnBoard()) return;  // a vine holds it
  TheLevel().AddAdditionalMove(std::make_unique<BoardToPileMove>(card, place, isWeeded));
}

// ---- How it looks

void Rope::OnDeactivatedCardTouched() {
  if (isActive && visuals) visuals->ShakeRope();
}

void Rope::OnSetMechanicsSortingLayerAndOrder(int order, SortingLayer layer) {
  if (visuals) visuals->SetSortingLayerAndOrder(order, layer);
}
