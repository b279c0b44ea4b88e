// What lies above and below a card, and what follows from it.

#include <algorithm>
#include <limits>

#include "engine/App.h"
#include "engine/Collider.h"
#include "engine/Log.h"
#include "game/BoardCard.h"
#include "game/BoardCardItem.h"
#include "game/MinigameManager.h"
#include "levels/AdhocMinigameController.h"
#include "mechanics/Blanket.h"
#include "mechanics/CardMechanicsController.h"
#include "mechanics/SpecialMechanicsManager.h"
#include "presentation/TweeningManager.h"

namespace {

using Cards = std::vector<Ref<BoardCard>>;

// Of the box in which a card looks for its neighbours. What lies farther above or below than half
// of it isn't found: a level's lowest cards could be played while others cover them.
constexpr float detectionDepth = 20;

template <class T>
bool Contains(const std::vector<Ref<T>>& list, const Ref<T>& object) {
  return std::ranges::find(list, object) != list.end();
}

template <class T>
void AddOnce(std::vector<Ref<T>>& list, const Ref<T>& object) {
  if (!Contains(list, object)) list.push_back(object);
}

// Without cards that have gone since these were found.
Cards Existing(const Cards& cards) {
  Cards present;
  std::ranges::copy_if(
      cards, std::back_inserter(present), [](const Ref<BoardCard>& card) { return bool(card); });
  return present;
}

// The first of the deepest ones.
Ref<BoardCard> Deepest(const Cards& cards) {
  return *std::ranges::max_element(
      cards, std::less(), [](const Ref<BoardCard>& card) { return card->stackDepth; });
}

}  // namespace

// ---- Finding neighbours

void BoardCard::DetectOverlay() {
  // The cards of a lost level fly about: each could lie above the other, and no walk would end.
  // Only the bot's stay, and it looks which tools would have helped.
  if (!App::Current().instant && minigameManager->gameFinished()) return;
  MonoCard::DetectOverlay();
  DetectCardOverlay();
}

void BoardCard::DetectCardOverlay() {
  // Who flies home meets nobody on the way; its neighbours are those that it has there.
  const auto lies = [](const Ref<BoardCard>& card) { return !card || !card->flyingHomeTo; };
  std::erase_if(aboveCards, lies);
  if (flyingHomeTo) return;
  std::erase_if(belowCards, lies);
  blanketsBelow.clear();
  blanketsAbove.clear();

  const float depth = Owner().WorldPosition().z;
  for (const Ref<Collider>& collider : boxColliders) {
    Box box = collider->WorldBox();
    box.size.z = detectionDepth;
    for (const Ref<Collider>& hit : Collider::Overlap(box)) {
      const Ref object = hit->FindAbove<LayeredBoardObject>();
      if (!object || object == this) continue;
      const float otherDepth = object->Owner().WorldPosition().z;
      if (otherDepth < depth) NoteAbove(*object);
      if (otherDepth > depth) NoteBelow(*object);
    }
  }

  if (!blanketsBelow.empty()) {
    blanket = *std::ranges::max_element(
        blanketsBelow, std::less(), [](const Ref<Blanket>& candidate) { return candidate->layer; });
  }
  if (aboveCards.empty() && cardItem && cardItem->setValuesInAdhoc) {
    minigameManager->adhocMinigameController().AddCardToCurrentlyRevealingCard(*this);
  }
}

void BoardCard::NoteAbove(LayeredBoardObject& object) {
  if (auto* card = dynamic_cast<BoardCard*>(&object)) {
    if (card->flyingHomeTo) return;
    if (card->IsOnBoard()) AddOnce(aboveCards, Ref(card));
    if (IsOnBoard()) AddOnce(card->belowCards, Ref(this));
  } else if (auto* cover = dynamic_cast<Blanket*>(&object)) {
    AddOnce(blanketsAbove, Ref(cover));
  }
}

void BoardCard::NoteBelow(LayeredBoardObject& object) {
  if (auto* card = dynamic_cast<BoardCard*>(&object)) {
    if (card->flyingHomeTo) return;
    if (card->IsOnBoard()) AddOnce(belowCards, Ref(card));
    if (IsOnBoard()) AddOnce(card->aboveCards, Ref(this));
  } else if (auto* ground = dynamic_cast<Blanket*>(&object)) {
    AddOnce(blanketsBelow, Ref(ground));
  }
}

bool BoardCard::LiesDirectlyOnBlanket() {
  DetectOverlay();
  if (belowLayerObjects.empty()) return true;
  const auto nearest = std::ranges::min_element(belowLayerObjects, std::less(),
      [](const Ref<LayeredBoardObject>& object) { return object->Owner().WorldPosition().z; });
  return dynamic_cast<Blanket*>(nearest->Get());
}

// ---- Cards that come and go

void BoardCard::DetectAndReveal() {
  DetectOverlay();
  SetDepths();
  if (IsTop()) StartRevealing();
}

void BoardCard::RevealUnderCards() {
  // Each of them may change the list by what it reveals.
  for (size_t i = 0; i < belowCards.size(); ++i) {
    if (const Ref<BoardCard> card = belowCards[i]) card->DetectAndReveal();
  }
  for (const Ref<Blanket>& below : std::vector(blanketsBelow)) {
    if (below) below->OnCardLeft(*this);
  }
  specialMechanicsManager->CheckAllRopes();
  minigameManager->adhocMinigameController().SetNewRevealedBoardCards();
}

void BoardCard::FlyHome(BoardPlace to) {
  flyingHomeTo = to;
  SetState(CardState::OnBoardRevealed);
  SetSpriteRenderersLayerAndOrder(GetSpriteSortingOrder(), SortingLayer::Default);
  for (const Ref<BoardCard>& card : Existing(belowCards)) AddOnce(card->aboveCards, Ref(this));
  HideCardsBelow();
  Manager::Get<TweeningManager>()->MoveFromPileToBoard(
      *this, to.position, to.angles, Do(&BoardCard::OnCardAppearOnBoard));
}

BoardPlace BoardCard::PlaceOnBoard() const {
  return flyingHomeTo.value_or(BoardPlace{Owner().WorldPosition(), Owner().WorldAngles()});
}

void BoardCard::HideCardsBelow() {
  for (const Ref<BoardCard>& card : Existing(belowCards)) {
    if (card->currentState == CardState::OnBoardRevealed) card->Hide(false);
  }
}

void BoardCard::OnCardAppearOnBoard() {
  flyingHomeTo.reset();
  isCountingStreak = true;
  DetectOverlay();
  HideCardsBelow();
  // Since it was taken, a clam may have laid another one there.
  if (!aboveCards.empty() && currentState == CardState::OnBoardRevealed) Hide(false);
  for (const Ref<BoardCard>& card : Existing(belowCards)) card->DetectOverlay();
  for (const Ref<BoardCard>& card : Existing(belowCards)) card->SetDepths();
  for (const Ref<BoardCard>& card : Existing(aboveCards)) card->DetectOverlay();
  for (const Ref<BoardCard>& card : Existing(aboveCards)) card->SetDepths();
  if (blanket) blanket->OnUndo(*this);
  SetDepths();
  ResetSortingLayer();
  DeactivateOnBlanketShadow();
  specialMechanicsManager->CheckAllRopes();
}

void BoardCard::ShovelInit() {
  isCountingStreak = true;
  DetectOverlay();
  for (const Ref<BoardCard>& card : Cards(belowCards)) {
    card->DetectOverlay();
    card->SetDepths();
  }
  for (const Ref<BoardCard>& card : Cards(aboveCards)) {
    card->DetectOverlay();
    card->SetDepths();
  }
  SetDepths();
  ResetSortingLayer();
}

void BoardCard::SetDelayForBelowCards(float seconds) {
  for (const Ref<BoardCard>& card : Existing(belowCards)) card->revealDeley = seconds;
}

// ---- What it alone covers

static Cards CoveredAlone(const BoardCard& card) {
  Cards covered = Existing(card.belowCards);
  std::erase_if(covered, [&card](const Ref<BoardCard>& below) {
    return below->aboveCards.size() != 1 || below->aboveCards[0].Get() != &card;
  });
  return covered;
}

int BoardCard::GetCardsToRevealCount(bool includeVine) {
  return static_cast<int>(GetCardsToReveal(includeVine).size());
}

std::vector<Ref<BoardCard>> BoardCard::GetCardsToReveal(bool includeVine) {
  return includeVine && IsUnderVine() ? Cards{this} : CoveredAlone(*this);
}

std::vector<Ref<BoardCard>> BoardCard::GetCardsToRevealForShovel(bool includeVine) {
  Cards cards = GetCardsToReveal(includeVine);
  if (!cards.empty()) return cards;

  // A single other card may lie on it that goes by itself.
  const auto goesByItself = [](const Ref<BoardCard>& card) {
    return card->cardItem->autoCollect && card->aboveCards.size() == 1;
  };
  for (const Ref<BoardCard>& below : Existing(belowCards)) {
    const Cards above = Existing(below->aboveCards);
    const auto staying = std::ranges::count_if(above, std::not_fn(goesByItself));
    if (Contains(above, Ref(this)) && staying == 1) cards.push_back(below);
  }
  return cards;
}

// ---- Depths

void BoardCard::SetDepths() {
  SetStackDepth();
  SetShovelStackDepth();
}

// Follows the deepest card below, and the depths that those have noted: so they are measured from
// the bottom up.
float BoardCard::SetStackDepth(bool hasToReveal, bool countPriority) {
  if (countPriority && !cardItem) {
    Log("[ADHOC] card is null False, carditem is null True");
    return 0;
  }
  float depth = countPriority ? cardItem->botConfig.stackValue : 1;
  const auto below = [hasToReveal](BoardCard& card) {
    return hasToReveal ? CoveredAlone(card) : Existing(card.belowCards);
  };
  if (below(*this).empty() && !(hasToReveal && IsUnderVine())) return depth;

  for (Ref<BoardCard> current = this;;) {
    if (current->IsUnderVine()) {
      depth += 1;
      if (hasToReveal) return depth;
    }
    const Cards next = below(*current);
    if (next.empty()) return depth;
    current = Deepest(next);
    depth += countPriority && current->cardItem ? current->cardItem->botConfig.stackValue : 1;
  }
}

void BoardCard::SetLowHighDetector() {
  highestDetector = std::numeric_limits<float>::lowest();
  lowestDetector = std::numeric_limits<float>::max();
  for (const Ref<SceneObject>& detector : detectors) {
    const float y = detector->WorldPosition().y;
    highestDetector = std::max(highestDetector, y);
    lowestDetector = std::min(lowestDetector, y);
  }
}
