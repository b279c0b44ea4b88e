#pragma once

#include "engine/Picture.h"
#include "game/LayeredBoardObject.h"
#include "mechanics/ISpecialMechanicsItem.h"

class BoardCard;
class Sprite;
enum class BlanketColors;

// Lies between layers of cards and holds those below it until all on it have gone, however they
// went. Then it rolls up for good: undo brings cards back onto the board, but no blanket.
class Blanket : public LayeredBoardObject, public ISpecialMechanicsItem {
  COMPONENT(Blanket, LayeredBoardObject)

 public:
  void SetTexture(BlanketColors color);
  void StartGame();                  // all cards lie
  void OnCardLeft(BoardCard& card);  // the board
  void OnUndo(BoardCard& card);      // it came back onto the blanket
  void ShakeOnWind();

  void RegisterSpecialMechanicsItem() override;
  void UnregisterSpecialMechanicsItem() override;
  std::vector<Ref<MonoCard>> GetAffectedCards() override;
  void OnGameLost() override;

  std::vector<Ref<BoardCard>> cardsUnderBlanket, cardsOnBlanket;

 private:
  void Validate() const override;
  void Remove();

  std::vector<Ref<Picture>> possibleBlanketSprites;  // by BlanketColors, like the next
  std::vector<Color> possibleRollColors;
  Ref<Sprite> blanketSpriteRenderer, rollSpriteRenderer;
  bool isRemoved = false;
};
