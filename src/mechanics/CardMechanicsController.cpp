/*
 * Keeps the extras attached to one card, its vine, weed, ropes, morphing frame, booster flags and
 * hint, and passes the card's events on to them. Flags such as isUnderVine and isWeeded carry the
 * state of the game, while the instances show it; a vine or frame is not created while the bot
 * plays, so the instances are checked for null before use. OnReset returns all of this to the
 * start for a card that is used again. Ropes register themselves here from outside, and
 * connectedRopes is the list that the rope queries go through.
 */
#include "mechanics/CardMechanicsController.h"

#include <algorithm>
#include <stdexcept>

#include "engine/Animator.h"
#include "engine/App.h"
#include "engine/Tween.h"
#include "game/BoardCard.h"
#include "game/CutCard.h"
#include "game/MemoryManager.h"
#include "game/MinigameManager.h"
#include "game/MinigameMove.h"
#include "game/MorphingFrame.h"
#include "game/Pile.h"
#include "game/PowerUpHints.h"
#include "mechanics/BoosterManager.h"
#include "mechanics/Rope.h"
#include "mechanics/SpecialMechanicsManager.h"
#include "mechanics/Vine.h"
#include "mechanics/Weed.h"

DESCRIBE(CardMechanicsController, cardGlow, boardCardVisualisationTransform, vineTemplate,
    weedTemplate, morphingFrameTemplate, cutCardTemplate)
OPTIONAL(CardMechanicsController, cardGlow)

void CardMechanicsController::Validate() const {
  if (!boardCardVisualisationTransform || !vineTemplate || !weedTemplate ||
      !morphingFrameTemplate || !cutCardTemplate) {
    throw std::runtime_error("What can be on a card is not assigned");
  }
}

// ---- The card's life

template <class T>
static void Remove(Ref<T>& part) {
  // Destroys the object that carries the part, not just the component, and clears the reference so
  // that a later call does nothing.
  if (part) part->Owner().Destroy();
  part = nullptr;
}

void CardMechanicsController::OnReset() {
  Remove(vineInstance);
  Remove(weedInstance);
  Remove(morphingFrameInstance);
  isUnderVine = isWeeded = canChangeValue = false;
  // Both counters restart with the card: the weed index at 0, the morphing index at -1, since
  // GetNextMorphingValue increments before it reads.
  weedCardIndex = 0;
  currentMorphingValueIndex = -1;
  changingCardValues.clear();
  connectedRopes.clear();
  DisableBoosters();
  HideHint();
}

void CardMechanicsController::OnHide() {
  if (isUnderVine && vineInstance) vineInstance->HideVine();
  if (isWeeded && weedInstance) weedInstance->HideWeed();
}

void CardMechanicsController::OnUndo(bool wasWeeded) {
  if (wasWeeded) ShowWeed();
  OnChangingCardVisualise();
}

void CardMechanicsController::CardTouched() {
  for (const Ref<Rope>& rope : connectedRopes) rope->OnDeactivatedCardTouched();
}

void CardMechanicsController::OnGameLost() {
  if (weedInstance) weedInstance->OnGameFinished();
}

void CardMechanicsController::CardTakenFromBoard() {
  // Walks a copy, because a rope that calls UnregisterRope while it is being told would change
  // connectedRopes under the loop.
  for (const Ref<Rope>& rope : std::vector(connectedRopes)) {
    rope->RopedCardTakenOffTheBoard(Get<BoardCard>());
  }
}

// ---- The vine

void CardMechanicsController::ShowVine() {
  // The flag is set even for the bot, which needs the rule but not the picture.
  isUnderVine = true;
  if (TheLevel().botEnabled()) return;
  // An existing vine is shown again instead of a second one being created.
  if (!vineInstance) {
    constexpr float aboveFace = 0.004f;
    vineInstance =
        vineTemplate->Instantiate(Get<BoardCard>().normalVisualizationTransform.Get()).Get<Vine>();
    vineInstance->Owner().position.z = aboveFace;
  }
  vineInstance->ShowVine();
}

void CardMechanicsController::OnVineCut() {
  isUnderVine = false;
  // The member is emptied before the vine is cut, so a later ShowVine creates a new one and
  // OnReset won't destroy the one still being cut.
  if (const Ref<Vine> vine = std::exchange(vineInstance, nullptr)) vine->CutVine();
  TheLevel().powerUpHints().HandlePowerUpAnimation();
}

void CardMechanicsController::CutVineWithPileCard() {
  BoardCard& card = Get<BoardCard>();
  MinigameManager& game = TheLevel();
  Manager::Get<BoosterManager>()->OnCardAddedToPile();  // a chosen wild card comes to cut it
  const auto& pile = game.pile()->pilledCards;
  // With a booster running or an empty pile there is no cutting card: the move records nullptr and
  // the vine is cut directly. Otherwise the pile's last card is recorded, and OnVineCut is handed
  // to the game's CutVine as its callback.
  const bool isCutByCard = !Manager::Get<BoosterManager>()->isBoosterRunning() && !pile.empty();
  // Recorded first: what happens from now on is taken back with it.
  game.AddMove(std::make_unique<CutVineByCardMove>(card, isCutByCard ? pile.back() : nullptr));
  game.OnBoardCardTaken(card);
  game.lastCard = card.ToNewCard();
  game.lastBoardCard = card;
  if (isCutByCard) {
    game.CutVine(card, Do(&CardMechanicsController::OnVineCut));
  } else {
    OnVineCut();
  }
  game.CountStreak(card);
  game.HandleUndoButtonHiding();
}

// ---- The weed

void CardMechanicsController::InitWeed(const std::vector<CardElement*>& weededCards) {
  weedInstance = weedTemplate->Instantiate(&Owner()).Get<Weed>();
  weedInstance->Init(Get<BoardCard>(), weededCards);
  isWeeded = true;
}

void CardMechanicsController::ShowWeed() {
  if (weedInstance) weedInstance->ShowWeed();
}
void CardMechanicsController::RemoveWeed() {
  if (weedInstance) weedInstance->HideWeed();
}
void CardMechanicsController::OnTaloonCardTaken() {
  if (weedInstance) weedInstance->OnTaloonCardTaken();
}
bool CardMechanicsController::IsWeedGrowing() const {
  return weedInstance && weedInstance->isShowing();
}

// Takes back a card that the weed had grown. The collider goes off first, so the card can't be
// tapped while it shrinks, and it returns to the pool only when the 0.3 seconds are over; returned
// earlier, it could be reused in the middle of the animation.
void CardMechanicsController::OnWeedUndo(BoardCard& spawnedCard) {
  constexpr float shrinkSeconds = 0.3f;
  if (weedInstance) weedInstance->OnTalonCardUndo();
  spawnedCard.DisableCollider();
  spawnedCard.SetState(CardState::None);
  spawnedCard.RevealUnderCards();
  ScaleTo(spawnedCard.Owner(), Vec3(0), {.seconds = shrinkSeconds},
      Action(spawnedCard, [card = Ref(spawnedCard)] {
        card->Owner().SetActive(false);
        Manager::Get<MemoryManager>()->ReturnPooledCard(card->Owner());
      }));
}

// ---- Ropes

void CardMechanicsController::RegisterRope(Rope& rope) {
  // A rope is listed once, however often it registers.
  if (std::ranges::find(connectedRopes, Ref(rope)) == connectedRopes.end()) {
    connectedRopes.push_back(rope);
  }
}
void CardMechanicsController::UnregisterRope(Rope& rope) { std::erase(connectedRopes, Ref(rope)); }

// The asking rope is left out, so it learns only about the others. An active rope counts as locked
// unless both its cards are top.
bool CardMechanicsController::AtLeastOneConnectedRopeIsLocked(const Rope& sourceRope) const {
  return std::ranges::any_of(connectedRopes, [&sourceRope](const Ref<Rope>& rope) {
    return rope.Get() != &sourceRope && rope->IsActive() && !rope->CheckIfBothCardsAreTop();
  });
}

std::vector<Ref<BoardCard>> CardMechanicsController::GetAllRopeConnectedCards() const {
  std::vector<Ref<BoardCard>> cards;
  for (const Ref<Rope>& rope : connectedRopes) {
    const Ref<BoardCard> other = rope->GetConnectedCard(Get<BoardCard>());
    // Two ropes to the same neighbour yield that neighbour once.
    if (std::ranges::find(cards, other) == cards.end()) cards.push_back(other);
  }
  return cards;
}

void CardMechanicsController::SetMechanicSortingLayerAndOrder(int order, SortingLayer layer) {
  for (const Ref<Rope>& rope : connectedRopes) {
    if (rope) rope->OnSetMechanicsSortingLayerAndOrder(order, layer);
  }
}

// ---- A card that changes

void CardMechanicsController::OnChangingCardVisualise() {
  if (!canChangeValue || TheLevel().botEnabled()) return;
  // Removes the old frame first, so repeated calls, as after an undo, never stack frames.
  OnChangingCardHideFrame();
  constexpr float aboveFace = 0.002f;
  SceneObject& frame = morphingFrameTemplate->Instantiate(boardCardVisualisationTransform.Get());
  frame.position.z = aboveFace;
  morphingFrameInstance = frame.Get<MorphingFrame>();
  morphingFrameInstance->Init(Get<BoardCard>());
}

void CardMechanicsController::OnChangingCardHideFrame() { Remove(morphingFrameInstance); }

void CardMechanicsController::MorphingFrameAnimation(ChangingCardsChangeType change) {
  // Indexed by the enum's value, so the order here must follow ChangingCardsChangeType: Charge is
  // 1 and picks the second trigger.
  constexpr const char* triggers[] = {"Morph", "Charge", "Discharge"};
  if (!morphingFrameInstance) return;
  morphingFrameInstance->ScrollBlend();
  morphingFrameInstance->Get<Animator>().Trigger(triggers[static_cast<int>(change)]);
}

// Steps on even when nothing is stored. With one stored face and the index at -1, the first call
// returns that face and the second nullopt, leaving the index at 1, which is where the next face
// given to SetNextMorphingValue will lie.
std::optional<Card> CardMechanicsController::GetNextMorphingValue() {
  const size_t index = ++currentMorphingValueIndex;
  if (index >= changingCardValues.size()) return std::nullopt;
  return changingCardValues[index];
}

// ---- Boosters and hints

void CardMechanicsController::CutCard(Vec3 startPoint, Vec3 endPoint) {
  // Under a vine no halves are shown, but DestroyBoardCard is called either way.
  if (!isUnderVine) ShowCut(endPoint - startPoint);
  TheLevel().DestroyBoardCard(Get<BoardCard>());
}

void CardMechanicsController::ShowCut(Vec3 direction) {
  if (App::Current().instant) return;
  BoardCard& card = Get<BoardCard>();
  SceneObject& halves = cutCardTemplate->Instantiate(Owner().Parent());
  halves.SetWorldPosition(card.visualization->WorldPosition());
  halves.SetWorldRotation(Owner().WorldRotation());
  halves.scale = Owner().scale;
  // The leading :: is needed: inside this class, plain CutCard means the method, not the
  // component.
  halves.Get<::CutCard>().Cut(direction, Owner().WorldPosition(), card);
  card.SetVisible(false);  // until it lies on the pile
}

void CardMechanicsController::ShowHint() {
  // The glow is optional, so a card without one passes through here unchanged.
  if (cardGlow) cardGlow->SetActive(true);
}
void CardMechanicsController::HideHint() {
  if (cardGlow) cardGlow->SetActive(false);
}
