#pragma once

#include <optional>
#include <vector>

#include "engine/Content.h"
#include "engine/Graphic.h"
#include "levels/deal/Card.h"

class BoardCard;
class CardElement;
class MorphingFrame;
class Rope;
class Vine;
class Weed;

// What a changing card has just done.
enum class ChangingCardsChangeType { Morph, Charge, Discharge };

// What else is on a card: a vine, a weed, ropes, the frame of a card that changes, the mark of a
// booster, a hint.
class CardMechanicsController : public Component {
  COMPONENT(CardMechanicsController, Component)

 public:
  // ---- The card's life
  void OnReset();               // it begins a new one
  void OnHide();                // it turns face down
  void OnUndo(bool wasWeeded);  // it comes back to the board
  void CardTouched();           // a tap on it was refused
  void CardTakenFromBoard();    // it is on its way to the pile
  void OnGameLost();

  // ---- The vine. The card is seen, and stays until it is cut.
  void ShowVine();
  void OnVineCut();
  void CutVineWithPileCard();  // a tap on the card, which fits

  // ---- The weed
  void InitWeed(const std::vector<CardElement*>& weededCards);
  void ShowWeed();
  void RemoveWeed();
  void OnTaloonCardTaken();
  void OnWeedUndo(BoardCard& spawnedCard);
  bool IsWeedGrowing() const;

  // ---- Ropes
  void RegisterRope(Rope& rope);
  void UnregisterRope(Rope& rope);
  bool isRoped() const { return !connectedRopes.empty(); }  // the rope may be torn by now
  bool AtLeastOneConnectedRopeIsLocked(const Rope& sourceRope) const;
  std::vector<Ref<BoardCard>> GetAllRopeConnectedCards() const;

  // ---- A card that changes. What it has become once, it becomes again after an undo.
  void OnChangingCardVisualise();
  void OnChangingCardHideFrame();
  void MorphingFrameAnimation(ChangingCardsChangeType change);
  std::optional<Card> GetNextMorphingValue();
  void SetNextMorphingValue(const Card& face) { changingCardValues.push_back(face); }

  // ---- Boosters and hints
  void EnableScissors() { scissorsEnabled = true; }
  void EnableShovel() { shovelEnbled = true; }
  void DisableBoosters() { scissorsEnabled = shovelEnbled = false; }
  void CutCard(Vec3 startPoint, Vec3 endPoint);  // it leaves the game
  void ShowCut(Vec3 direction);                  // its halves fall apart
  void ShowHint();
  void HideHint();
  void SetMechanicSortingLayerAndOrder(int order, SortingLayer layer);

  bool isUnderVine = false;
  bool isWeeded = false;
  size_t weedCardIndex = 0;     // of the next card that the weed lets grow
  bool canChangeValue = false;  // while it lies open
  int currentMorphingValueIndex = -1;
  bool scissorsEnabled = false, shovelEnbled = false;  // the selected booster may aim at it

 private:
  void Validate() const override;

  Ref<SceneObject> cardGlow;
  Ref<SceneObject> boardCardVisualisationTransform;  // turns over with the card
  Ref<Template> vineTemplate, weedTemplate, morphingFrameTemplate, cutCardTemplate;

  Ref<Vine> vineInstance;
  Ref<Weed> weedInstance;
  Ref<MorphingFrame> morphingFrameInstance;
  std::vector<Card> changingCardValues;
  std::vector<Ref<Rope>> connectedRopes;
};
