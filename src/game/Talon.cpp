/*
 * Holds the cards still to be drawn and keeps their states in step with their places in the list.
 * A card comes in on top or somewhere below, and taking one out makes whichever is last then the
 * new top. Update keeps the counter in line with the list.
 */
#include "game/Talon.h"

#include <algorithm>
#include <stdexcept>

#include "engine/WorldText.h"
#include "framework/PositionVariables.h"
#include "game/BoardCardItemNormal.h"
#include "game/MinigameManager.h"
#include "game/Pile.h"

DESCRIBE(Talon, talonPositionVariable, countText)

namespace {

constexpr float talonDepth = -0.5f;
constexpr int talonSortingOrder = 2;

// A card without a kind counts as special too, since the cast then gives null.
bool IsSpecial(const Ref<BoardCard>& card) {
  return !dynamic_cast<BoardCardItemNormal*>(card->cardItem.Get());
}

}  // namespace

void Talon::SetPosition() {
  talonPositionVariable->value = Owner().WorldPosition();
  talonPositionVariable->value.z = talonDepth;
}

Ref<BoardCard> Talon::GetTaloonCard() {
  // Throws on an empty talon before anything is changed.
  const Ref<BoardCard> card = PeekAtTopCard();
  Remove(card);
  return card;
}

void Talon::Remove(Ref<BoardCard> boardCard) {
  // A card that isn't here leaves the list as it is. One that is taken out keeps its state, which
  // is for the caller to change.
  std::erase(talonCards, boardCard);
  if (!talonCards.empty()) talonCards.back()->SetState(CardState::TopTaloon);
}

Ref<BoardCard> Talon::PeekAtTopCard() const {
  if (talonCards.empty()) throw std::logic_error("Asked for the top card of an empty talon");
  return talonCards.back();
}

void Talon::AddToTaloonOnTop(Ref<BoardCard> boardCard) {
  // The old top steps down first, so that only one card is in state TopTaloon.
  if (!talonCards.empty()) talonCards.back()->SetState(CardState::Taloon);
  talonCards.push_back(boardCard);
  boardCard->SetState(CardState::TopTaloon);
  boardCard->SetSpriteRenderersLayerAndOrder(talonSortingOrder, SortingLayer::Default);
}

void Talon::AddToTalonAtRandom(Ref<BoardCard> boardCard, int index) {
  if (talonCards.empty()) {
    // There is no top card to slip under, so the index is ignored and the level puts the card on
    // top.
    TheLevel().AddToTalonOnTop(*boardCard, false);
  } else {
    const int count = static_cast<int>(talonCards.size());
    // With 5 cards, an index of 2 inserts at 3 and leaves two cards above. An index of 0 is held
    // to 4, just under the top, and one of 9 to 0, the very bottom.
    talonCards.insert(talonCards.begin() + std::clamp(count - index, 0, count - 1), boardCard);
    boardCard->SetState(CardState::Taloon);
  }
  boardCard->SetSpriteRenderersLayerAndOrder(talonSortingOrder, SortingLayer::Default);
}

std::vector<Ref<BoardCard>> Talon::GetSpecialCards() const {
  std::vector<Ref<BoardCard>> special;
  std::ranges::copy_if(talonCards, std::back_inserter(special), IsSpecial);
  return special;
}

void Talon::Update() {
  MinigameManager& game = TheLevel();
  const bool isPlayed = !game.gameFinished() && !game.pile()->pilledCards.empty();
  // The label's parent is switched, so whatever else hangs on it disappears along with the number.
  countText->Owner().Parent()->SetActive(isPlayed && !talonCards.empty());
  countText->SetText(std::to_string(talonCards.size()));
}
