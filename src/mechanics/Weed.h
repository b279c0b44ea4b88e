#pragma once

#include <map>
#include <vector>

#include "engine/Hold.h"
#include "engine/Routine.h"
#include "levels/deal/Card.h"

class BoardCard;
class CardElement;
class Particles;
class Sprite;
class Template;

// Grows at the foot of its card. While that lies open, each card from the talon lets the next one
// of its list grow onto the board; a marker shows where. It goes with its card.
class Weed : public Component {
  COMPONENT(Weed, Component)

 public:
  void Init(BoardCard& mainCard, const std::vector<CardElement*>& weededCards);
  void ShowWeed();
  void HideWeed();
  void OnTaloonCardTaken();
  void OnTalonCardUndo();  // the last one was taken back
  void OnGameFinished();   // nothing will grow any more
  bool isShowing() const { return bool(growing); }

  // ---- Called by its clips
  void AddCard();  // the card has grown
  void HideCallback();

 private:
  void OnDestroy() override;
  void Validate() const override;
  Routine MoveIndicatorCO();  // from the card that grows to the next one
  void HideIndicator();
  void ShowNextCardIndicator();
  CardElement* NextElement() const;  // null when all have grown

  Ref<SceneObject> visual;
  Ref<SceneObject> spawnEffectObj;  // stands where the card grows
  Ref<Sprite> spawnedCardRenderer;
  Ref<Particles> greenParticles;
  Ref<Template> nextCardIndicatorTemplate;
  Vec3 weedOffset{0}, indicatorOffset{0};

  Ref<BoardCard> mainCard;
  std::vector<CardElement*> weededCards;                // of the level being played
  std::map<const CardElement*, Card> weededCardToCard;  // faces for those that have none
  CardElement* growing = nullptr;
  Hold inputLock, cardToCome;  // until it has grown
  Ref<SceneObject> nextCardIndicator;
  bool isActive = false;
};
