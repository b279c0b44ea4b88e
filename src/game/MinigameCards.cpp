/*
 * Finds the item that a level names and the picture that a card shows. Loading fills cardDict from
 * the items list and GetCardItem reads it, so a changed list needs InitDict again. Pictures come
 * straight from the deck sprites.
 */
#include "game/MinigameCards.h"

#include <stdexcept>

#include "engine/Log.h"

DESCRIBE(DeckSpritesSetup, hearts, diamonds, clubs, spades, heartsSuit, diamondsSuit, clubsSuit,
    spadesSuit)
DESCRIBE(MinigameCards, itemsList, deckSprites)

void DeckSpritesSetup::Validate() const {
  for (const auto* faces : {&hearts, &diamonds, &clubs, &spades}) {
    // The card's value is the index into its suit, so 13 faces serve the values 0 to 12.
    if (faces->size() != 13) throw std::runtime_error("Each suit needs 13 faces");
  }
}

void MinigameCards::Validate() const {
  if (!itemsList) throw std::runtime_error("items list is not assigned");
  if (!deckSprites) throw std::runtime_error("Deck sprites are not assigned not assigned");
}

void MinigameCards::InitDict() {
  cardDict.clear();
  if (!itemsList) return;
  // Of two items with the same own name the first stays, since emplace doesn't overwrite. A name
  // without a slash is kept whole, as npos + 1 is 0.
  for (const Ref<BoardItem>& item : itemsList->items) {
    // Its own name, without the folders: level files say "Card Wild".
    cardDict.emplace(item->name.substr(item->name.rfind('/') + 1), item);
  }
}

BoardItem* MinigameCards::GetCardItem(const std::string& name) {
  const auto item = cardDict.find(name);
  if (item != cardDict.end()) return item->second.Get();
  LogError(
      "Could not get value with key: " + name + " from card dictionary, check Board Items List!");
  return nullptr;
}

Ref<Picture> MinigameCards::GetCardFaceSprite(CardValue value, CardColor color) const {
  // The color's number is the index here, so this order has to match CardColor.
  const std::vector<Ref<Picture>>* suits[] = {
      &deckSprites->hearts, &deckSprites->diamonds, &deckSprites->clubs, &deckSprites->spades};
  if (color == CardColor::None || value == CardValue::None) {
    throw std::logic_error("A card without suit or value has no face");
  }
  return suits[static_cast<int>(color)]->at(static_cast<int>(value));
}

Ref<Picture> MinigameCards::GetCardSuitSprite(CardColor color) const {
  switch (color) {
    case CardColor::Hearts: return deckSprites->heartsSuit;
    case CardColor::Diamonds: return deckSprites->diamondsSuit;
    case CardColor::Clubs: return deckSprites->clubsSuit;
    case CardColor::Spades: return deckSprites->spadesSuit;
    case CardColor::None: break;
  }
  return nullptr;
}
