#pragma once

#include <vector>

#include "engine/Content.h"
#include "game/LayeredBoardObject.h"
#include "levels/deal/Card.h"
#include "mechanics/ISpecialMechanicsItem.h"

class BlockerSymbol;
class BoardCard;

// A piece that lies on cards and holds them until it opens.
class CardBlocker : public LayeredBoardObject, public ISpecialMechanicsItem {
  COMPONENT(CardBlocker, LayeredBoardObject)

 public:
  void Init(const std::vector<Ref<BoardCard>>& held);      // it comes up
  virtual void StartGame();                                // it has come up: the level may begin
  void ShadeCards();                                       // they are held
  void RemoveBlock();                                      // its cards are free
  virtual void RemoveBlocker();                            // and it goes
  std::vector<Ref<MonoCard>> GetAffectedCards() override;  // also those that its cards cover

  std::vector<Ref<BoardCard>> blockedCards;
};

// A cookie: it shows a symbol for each value that it wants. Each board card that is taken takes one
// away that it fits; with the last one the cookie breaks. Undo brings symbols back, but no cookie.
class CardSymbolBlocker : public CardBlocker {
  COMPONENT(CardSymbolBlocker, CardBlocker)

 public:
  virtual void Init(const std::vector<Card>& wanted, const std::vector<Ref<BoardCard>>& held);
  void OnCardTaken() override;
  void OnGameLost() override;
  void OnSymbolUndo(const Card& card, Ref<BlockerSymbol> symbol);

  void RegisterSpecialMechanicsItem() override;
  void UnregisterSpecialMechanicsItem() override;
  bool CanPlayFurther() override;

  Vec3 targetPosition{0};   // its place on the board
  std::vector<Card> cards;  // still wanted: a value without suit, or a suit without value

 protected:
  std::vector<Ref<BlockerSymbol>> symbols;  // of these cards; none while the bot plays

 private:
  void Validate() const override;

  Ref<Template> symbolTemplate;
  std::vector<Ref<SceneObject>> symbolPositions;
};

// The same for suits, on wings.
class Butterfly : public CardSymbolBlocker {
  COMPONENT(Butterfly, CardSymbolBlocker)

 public:
  void RegisterSpecialMechanicsItem() override;
  void UnregisterSpecialMechanicsItem() override;
  bool CanPlayFurther() override;
};
