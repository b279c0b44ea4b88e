#include "game/Pile.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "engine/Animator.h"
#include "framework/PositionVariables.h"
#include "game/BoardCardItemWild.h"
#include "presentation/SpriteShadow.h"
#include "sound/AudioManager.h"

DESCRIBE(Pile, pilePositionVariable)

void Pile::Validate() const { Get<Animator>().NeedsTriggers({"Win"}); }

void Pile::SetPosition() {
  pilePositionVariable->value = Owner().WorldPosition();
  pilePositionVariable->value.z = 0;
}

static bool IsWild(const BoardCard& card) {
  return dynamic_cast<BoardCardItemWild*>(card.cardItem.Get());
}

bool Pile::CanAddToPile(BoardCard& card) const {
  if (pilledCards.empty()) return !card.IsUnderVine();  // nothing is there to cut it
  BoardCard& top = *pilledCards.back();
  return top.cardItem->CheckMatch(top, card) && !(IsWild(top) && IsWild(card));
}

void Pile::AddToPile(Ref<BoardCard> boardCard) {
  // A card that has cut a vine comes back as what it was.
  if (boardCard->currentState != CardState::Pile) {
    boardCard->beforePileState = boardCard->currentState;
  }
  boardCard->SetState(CardState::Pile);
  boardCard->DisableCollider();  // it flies over cards that a quick finger already means
  pilledCards.push_back(boardCard);
  boardCard->SetSpriteRenderersLayerAndOrder(
      static_cast<int>(pilledCards.size()) + 1, SortingLayer::Default);
}

void Pile::OnLanded(BoardCard& card) {
  const auto landed = std::ranges::find(pilledCards, Ref(card));
  if (landed == pilledCards.end()) return;
  const size_t place = landed - pilledCards.begin();
  if (place >= FirstShown(pilledCards.size())) card.SetVisible(true);  // it may have been cut
  card.animator->Trigger("Land");
  const size_t deepest = FirstShown(place + 1);
  for (size_t i = deepest; i < place; ++i) pilledCards[i]->animator->Trigger("GiveWay");
  for (size_t i = deepest; i > 0 && pilledCards[i - 1]->IsVisible(); --i) {
    pilledCards[i - 1]->SetVisible(false);
  }
  CastShadows(place + 1);
}

void Pile::OnWon() {
  Get<Animator>().Trigger("Win");
  if (!pilledCards.empty()) pilledCards.back()->animator->Trigger("Win");
  Manager::Get<AudioManager>()->PlaySound("game_combo1");
}

void Pile::Remove(Ref<BoardCard> card) {
  std::erase(pilledCards, card);
  if (card) card->SetVisible(true);  // it may have lain below others
  for (size_t i = FirstShown(pilledCards.size()); i < pilledCards.size(); ++i) {
    pilledCards[i]->SetVisible(true);
  }
  CastShadows(pilledCards.size());
}

// Corners of a few cards make a pile; the rims of all would add up to a black frame.
size_t Pile::FirstShown(size_t count) const { return count - std::min<size_t>(count, 4); }

// The top card's falls on the others, the lowest one's on the table.
void Pile::CastShadows(size_t count) {
  const size_t lowest = FirstShown(count);
  for (size_t i = lowest; i < count; ++i) {
    pilledCards[i]->shadow->isShadowActive = i == lowest || i + 1 == count;
  }
}

// Each place turns by the same part of the whole range, so no few neighbours lie alike.
float Pile::TurnOf(const BoardCard& card) const {
  constexpr float widest = 7;  // degrees to either side
  constexpr float part = 0.618f;
  const auto above = std::ranges::find(pilledCards.rbegin(), pilledCards.rend(), Ref(card));
  const auto place = static_cast<float>(pilledCards.rend() - above);
  return widest * (2 * std::fmod(place * part, 1.0f) - 1);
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

bool Pile::IsWildCardOnPile() const { return !pilledCards.empty() && IsWild(*pilledCards.back()); }

void Pile::SetCurrentSecondCardActive(bool isActive) {
  if (const Ref<BoardCard> second = PeekAtSecondToTopPileCard()) {
    second->Owner().SetActive(isActive);
  }
}
