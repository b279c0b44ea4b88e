#pragma once

#include <vector>

#include "engine/Component.h"

class BoardCard;
class Vector3Variable;
class WorldText;

// The draw pile. The last card of the list is its top, the one drawn next: it is in state
// TopTaloon, every other one in state Taloon.
class Talon : public Component {
  COMPONENT(Talon, Component)

 public:
  void SetPosition();              // tells flying cards where it is
  Ref<BoardCard> GetTaloonCard();  // takes the top card away; there must be one
  Ref<BoardCard> PeekAtTopCard() const;
  void AddToTaloonOnTop(Ref<BoardCard> boardCard);
  void Remove(Ref<BoardCard> boardCard);  // wherever it lies

  // Slips a card in under the top `index` cards, at least one: the top card never changes.
  void AddToTalonAtRandom(Ref<BoardCard> boardCard, int index);

  int GetSpecialCardsCount() const { return static_cast<int>(GetSpecialCards().size()); }
  std::vector<Ref<BoardCard>> GetSpecialCards() const;  // those of no normal kind

  std::vector<Ref<BoardCard>> talonCards;
  Ref<Vector3Variable> talonPositionVariable;
  bool isManiputaled = false;  // the bot leaves it alone

 private:
  void Update() override;

  Ref<WorldText> countText;  // how many are left, while the level is played
};
