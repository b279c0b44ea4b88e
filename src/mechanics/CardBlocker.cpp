/*
 * Runs pieces that hold board cards until the wanted symbols have been collected. Init stores the
 * held cards, registers the piece with SpecialMechanicsManager and triggers its entrance;
 * StartGame then sets the level playing and shades the cards. Each fitting card taken removes one
 * entry from cards and its partner in symbols, and records a move that can put both back. When
 * cards runs empty, the held cards are unlocked and the piece is hidden. Cookies and butterflies
 * differ in the list they register in and in the test for whether play can go on.
 */
#include "mechanics/CardBlocker.h"

#include <algorithm>
#include <stdexcept>

#include "engine/Animator.h"
#include "engine/Sprite.h"
#include "engine/Tween.h"
#include "game/BoardCard.h"
#include "game/MinigameManager.h"
#include "game/MinigameMove.h"
#include "levels/MinigameBotController.h"
#include "mechanics/BlockerSymbol.h"
#include "mechanics/SpecialMechanicsManager.h"

DESCRIBE(CardBlocker, StartGame)
DESCRIBE(CardSymbolBlocker, symbolTemplate, symbolPositions)
DESCRIBE(Butterfly)

namespace {

SpecialMechanicsManager& Mechanics() { return *Manager::Get<SpecialMechanicsManager>(); }

// Run puts one picked symbol back on its blocker. Symbol and blocker are each checked first, since
// the symbol is null when none was made and either may be gone by then.
class SymbolPickedMinigameMove : public MinigameMove {
 public:
  SymbolPickedMinigameMove(const Card& wanted, Ref<BlockerSymbol> symbol, CardSymbolBlocker& from)
      : MinigameMove(nullptr), wanted(wanted), symbol(symbol), cardBlocker(from) {}

 private:
  void Run() override {
    if (symbol) symbol->Hide();
    if (cardBlocker) cardBlocker->OnSymbolUndo(wanted, symbol);
  }

  Card wanted;
  Ref<BlockerSymbol> symbol;
  Ref<CardSymbolBlocker> cardBlocker;
};

}  // namespace

// ---- All blockers

void CardBlocker::Init(const std::vector<Ref<BoardCard>>& held) {
  blockedCards = held;
  RegisterSpecialMechanicsItem();
  Get<Animator>().Trigger("Show");
}

void CardBlocker::StartGame() {
  TheLevel().SetState(GameState::Playing);
  ShadeCards();
}

void CardBlocker::ShadeCards() {
  constexpr float shade = 0.7f;
  for (const Ref<BoardCard>& card : blockedCards) {
    if (!card) continue;
    TintTo(card->backRenderer->Owner(), {shade, shade, shade, 1}, ColorPart::All, {.seconds = 1});
  }
}

// The piece leaves the manager's list before its cards are unlocked. Entries that have become null
// are skipped.
void CardBlocker::RemoveBlock() {
  UnregisterSpecialMechanicsItem();
  for (const Ref<BoardCard>& card : blockedCards) {
    if (card) card->Unlock();
  }
}

void CardBlocker::RemoveBlocker() { Get<Animator>().Trigger("Hide"); }

// Goes down depth first, so a held card is followed by everything beneath it, layer after layer.
static void AddWithCardsBelow(std::vector<Ref<MonoCard>>& cards, BoardCard& card) {
  cards.push_back(card);
  for (const Ref<BoardCard>& below : card.belowCards) {
    if (below) AddWithCardsBelow(cards, *below);
  }
}

std::vector<Ref<MonoCard>> CardBlocker::GetAffectedCards() {
  std::vector<Ref<MonoCard>> cards;
  for (const Ref<BoardCard>& card : blockedCards) {
    if (card) AddWithCardsBelow(cards, *card);
  }
  return cards;
}

// ---- Those with symbols

void CardSymbolBlocker::Validate() const {
  if (!symbolTemplate || symbolPositions.empty()) {
    throw std::runtime_error("A blocker needs symbols and places for them");
  }
  Get<Animator>().NeedsTriggers({"Show", "Hide", "Disable"});
  Get<Animator>().NeedsCalls({"StartGame"});
}

void CardSymbolBlocker::Init(
    const std::vector<Card>& wanted, const std::vector<Ref<BoardCard>>& held) {
  if (wanted.size() > symbolPositions.size()) {
    throw std::runtime_error("There is no room for " + std::to_string(wanted.size()) + " symbols");
  }
  cards = wanted;
  // While the bot plays without debugBot, no symbols are made and the logic runs on cards alone.
  // Otherwise symbols[i] belongs to cards[i], a pairing that OnCardTaken relies on.
  if (!TheLevel().botEnabled() || TheLevel().minigameBotController().debugBot) {
    for (size_t i = 0; i < cards.size(); ++i) {
      symbols.push_back(symbolTemplate->Instantiate(symbolPositions[i].Get()).Get<BlockerSymbol>());
      symbols[i]->Init(cards[i]);
    }
  }
  CardBlocker::Init(held);
}

void CardSymbolBlocker::OnCardTaken() {
  const Card& taken = TheLevel().lastCard;
  // A match by color goes before one by value, and at most one entry is used up per card. If
  // neither fits, nothing is recorded.
  auto wanted = std::ranges::find(cards, taken.color, &Card::color);
  if (wanted == cards.end()) wanted = std::ranges::find(cards, taken.value, &Card::value);
  if (wanted == cards.end()) return;

  Ref<BlockerSymbol> symbol;
  if (!symbols.empty()) {
    // The symbol sits at the same index as the wanted card: if the second entry of cards matches,
    // the second symbol is taken. Erasing both keeps the lists parallel.
    const auto place = symbols.begin() + (wanted - cards.begin());
    symbol = *place;
    symbols.erase(place);
    symbol->Show();
  }
  // Has to come before the erase, because the move copies the card through the iterator that the
  // erase invalidates.
  TheLevel().AddAdditionalMove(std::make_unique<SymbolPickedMinigameMove>(*wanted, symbol, *this));
  cards.erase(wanted);
  if (!cards.empty()) return;
  RemoveBlock();
  RemoveBlocker();
}

void CardSymbolBlocker::OnGameLost() { Get<Animator>().Trigger("Disable"); }

// Both go to the end of their lists, so the indices still agree, though the order may differ from
// before.
void CardSymbolBlocker::OnSymbolUndo(const Card& card, Ref<BlockerSymbol> symbol) {
  cards.push_back(card);
  if (symbol) symbols.push_back(symbol);
}

// Registering twice leaves a single entry, so one erase on unregistering is enough.
template <class T>
static void AddOnce(std::vector<Ref<T>>& list, T& item) {
  if (std::ranges::find(list, Ref(item)) == list.end()) list.push_back(item);
}

void CardSymbolBlocker::RegisterSpecialMechanicsItem() { AddOnce(Mechanics().cookies, *this); }
void CardSymbolBlocker::UnregisterSpecialMechanicsItem() {
  std::erase(Mechanics().cookies, Ref(*this));
}

// One whose face is still to be chosen may become any.
static bool HasFreeCard(auto fits) {
  return std::ranges::any_of(
      Mechanics().cardsNotBlockedByMechanics, [&fits](const Ref<BoardCard>& card) {
        return card && (!card->cardValues.CheckIfCardIsSet() || fits(*card));
      });
}

// Each wanted value needs some card that fits, but one card may serve several of them, as nothing
// is reserved. With nothing left to want, the answer is true.
bool CardSymbolBlocker::CanPlayFurther() {
  return std::ranges::all_of(cards, [](const Card& wanted) {
    return HasFreeCard([&wanted](const BoardCard& card) {
      return card.cardValues.value == wanted.value && !card.isBlocked;
    });
  });
}

// ---- Butterflies

void Butterfly::RegisterSpecialMechanicsItem() { AddOnce(Mechanics().butterflies, *this); }
void Butterfly::UnregisterSpecialMechanicsItem() {
  std::erase(Mechanics().butterflies, Ref(*this));
}

// Like the cookie's test, but by color, so a single heart would answer for two wanted hearts.
bool Butterfly::CanPlayFurther() {
  return std::ranges::all_of(cards, [](const Card& wanted) {
    return HasFreeCard(
        [&wanted](const BoardCard& card) { return card.cardValues.color == wanted.color; });
  });
}
