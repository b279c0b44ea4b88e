#pragma once

#include <vector>

#include "game/LayeredBoardObject.h"
#include "levels/deal/Card.h"

class BoardCard;

// A piece that lies on cards and holds them.
class CardBlocker : public LayeredBoardObject {
  COMPONENT(CardBlocker, LayeredBoardObject)

 public:
  std::vector<Ref<BoardCard>> blockedCards;
};

// Holds its cards until its symbols have been played. So far it shows none and never opens.
class CardSymbolBlocker : public CardBlocker {
  COMPONENT(CardSymbolBlocker, CardBlocker)

 public:
  void Init(const std::vector<Card>& wantedCards, const std::vector<Ref<BoardCard>>& held);
  void StartGame();  // it has come up: the level may begin

  Vec3 targetPosition{0};  // its place on the board
  std::vector<Card> cards;
};
