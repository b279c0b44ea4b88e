#pragma once

#include <map>
#include <string>
#include <vector>

#include "game/BoardItem.h"
#include "levels/deal/Card.h"

// The faces of all cards, by value from Ace to Two, and the symbols of the suits.
class DeckSpritesSetup : public Asset {
  COMPONENT(DeckSpritesSetup, Asset)

 public:
  void Validate() const override;

  std::vector<Ref<Picture>> hearts, diamonds, clubs, spades;
  Ref<Picture> heartsSuit, diamondsSuit, clubsSuit, spadesSuit;
};

// What levels can name, and how cards look.
class MinigameCards : public Asset {
  COMPONENT(MinigameCards, Asset)

 public:
  void OnLoad() override { InitDict(); }
  void Validate() const override;

  void InitDict();
  BoardItem* GetCardItem(const std::string& name);  // null, and logged, when there is none
  Ref<Picture> GetCardFaceSprite(CardValue value, CardColor color) const;
  Ref<Picture> GetCardSuitSprite(CardColor color) const;  // null without a suit

 private:
  Ref<BoardItemsList> itemsList;
  Ref<DeckSpritesSetup> deckSprites;
  std::map<std::string, Ref<BoardItem>> cardDict;  // by the item's own name
};
