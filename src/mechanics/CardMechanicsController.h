#pragma once

#include "engine/Content.h"
#include "engine/Graphic.h"

// What else is on a card: a vine, a weed, ropes, the mark of a booster, a hint. So far vines go
// with the first tap, and weeds and ropes do nothing.
class CardMechanicsController : public Component {
  COMPONENT(CardMechanicsController, Component)

 public:
  void OnReset();                 // the card begins a new life
  void OnHide() {}                // it turns face down
  void OnUndo(bool wasWeeded) {}  // it comes back to the board
  void CardTouched() {}           // a tap on it was refused
  void CardTakenFromBoard(bool wasRoped) {}
  bool isRoped() const { return false; }

  void ShowVine() {}
  void OnVineCut() { isUnderVine = false; }
  void CutVineWithPileCard() { isUnderVine = false; }

  void EnableScissors() { scissorsEnabled = true; }
  void EnableShovel() { shovelEnbled = true; }
  void DisableBoosters() { scissorsEnabled = shovelEnbled = false; }
  void CutCard(Vec3 startPoint, Vec3 endPoint);
  void ShowHint();
  void HideHint();
  void SetMechanicSortingLayerAndOrder(int order, SortingLayer layer) {}

  bool isUnderVine = false;
  bool isWeeded = false;
  bool scissorsEnabled = false, shovelEnbled = false;  // the selected booster may aim at it

 private:
  Ref<SceneObject> cardGlow;
  Ref<Template> cutCardTemplate;
};
