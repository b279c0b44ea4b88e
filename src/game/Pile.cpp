#include "game/Pile.h"

#include <algorithm>
#include <stdexcept>

#include "framework/PositionVariables.h"
#include "game/BoardCardItemWild.h"

DESCRIBE(Pile, pilePositionVariable)

void Pile::SetPosition() {
  pilePositionVariable->value = Owner().WorldPosition();
  pilePositionVariable->value.z = 0;
}

bool Pile::CanAddToPile(BoardCard& card) const {
  if (pilledCards.empty()) return true;
  BoardCard& top = *pilledCards.back();
  return top.cardItem->CheckMatch(top, card);
}

void Pile::AddToPile(Ref<BoardCard> boardCard) {
  boardCard->beforePileState = boardCard->currentState;
  boardCard->SetState(CardState::Pile);
  boardCard->DisableCollider();  // it flies over cards that a quick finger already means
  pilledCards.push_back(boardCard);
  boardCard->SetSpriteRenderersLayerAndOrder(
      static_cast<int>(pilledCards.size()) + 1, SortingLayer::Default);
}

// Nobody sees what lies below a card at rest, but the rims and shadows of a whole pile would add up
// to a black frame.
void Pile::OnLanded(BoardCard& card) {
  auto below = std::ranges::find(pilledCards, Ref(card));
  if (below == pilledCards.end()) return;
  if (card.currentState == CardState::Pile && below + 1 == pilledCards.end()) card.SetVisible(true);
  while (below != pilledCards.begin() && (*--below)->IsVisible()) (*below)->SetVisible(false);
}

void Pile::Remove(Ref<BoardCard> card) {
  std::erase(pilledCards, card);
  if (card) card->SetVisible(true);  // it may have lain below others
  if (!pilledCards.empty()) pilledCards.back()->SetVisible(true);
}

Ref<BoardCard> Pile::GetTopCard() {
  if (pilledCards.empty()) return nullptr;
  const Ref<BoardCard> card = pilledCards.back();
  Remove(card);
  return card;
}

Ref<BoardCard> Pile::PeekAtTopPileCard() const {
  if (pilledCards.empty()) throw std::logic_error("Asked for the top card of an empty pile");
  return pilledCards.back();
}

Ref<BoardCard> Pile::PeekAtSecondToTopPileCard() const {
  return pilledCards.size() < 2 ? nullptr : pilledCards[pilledCards.size() - 2];
}

bool Pile::IsWildCardOnPile() const {
  return !pilledCards.empty() &&
         dynamic_cast<BoardCardItemWild*>(pilledCards.back()->cardItem.Get());
}

void Pile::SetCurrentSecondCardActive(bool isActive) {
  if (const Ref<BoardCard> second = PeekAtSecondToTopPileCard()) {
    second->Owner().SetActive(isActive);
  }
}
