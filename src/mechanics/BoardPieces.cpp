/*
 * Registers the fields of several board pieces and of the items that make them, and hands those
 * pieces the cards they work on. Each Init stores what it is given, and the symbol blocker also
 * sets the level going.
 */
#include <stdexcept>

#include "engine/Log.h"
#include "game/BoardCard.h"
#include "game/MinigameManager.h"
#include "mechanics/Blanket.h"
#include "mechanics/CardBlocker.h"
#include "mechanics/ClamCracker.h"
#include "mechanics/PieceItems.h"
#include "mechanics/Rope.h"

DESCRIBE(PieceItem, templateObject, moveAtStart)
DESCRIBE(CardBlockerItem, maxSymbols)
DESCRIBE(ClamCrackerItem)
DESCRIBE(RopeItem)
DESCRIBE(BlanketItem)
DESCRIBE(Blanket)
DESCRIBE(CardBlocker)
DESCRIBE(CardSymbolBlocker)
DESCRIBE(ClamCracker)
DESCRIBE(Rope)

void PieceItem::Validate() const {
  if (!templateObject) throw std::runtime_error("There is no template to make the piece of");
}

void CardSymbolBlocker::Init(
    const std::vector<Card>& wantedCards, const std::vector<Ref<BoardCard>>& held) {
  // Both lists are stored before StartGame, so they are in place by the time the level's state
  // becomes Playing.
  cards = wantedCards;
  blockedCards = held;
  StartGame();
}

void CardSymbolBlocker::StartGame() { TheLevel().SetState(GameState::Playing); }

void ClamCracker::Init(const std::vector<Ref<BoardCard>>& held,
    const std::vector<CardElement*>& inside, int streakToOpen) {
  blockedCards = held;
  cardsInside = inside;
  requiredStreak = streakToOpen;
}

void Rope::Init(Ref<BoardCard> first, Ref<BoardCard> second, Color ropeColor) {
  // A rope needs both ends. If either is missing, this logs the error and returns with the cards
  // and colour unchanged, rather than throwing.
  if (!first || !second) {
    return LogError("Trying to init rope but card1/card2 params are null. Abording rope creation!");
  }
  card1 = first;
  card2 = second;
  color = ropeColor;
}
