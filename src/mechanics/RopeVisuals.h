#pragma once

#include <vector>

#include "engine/Ease.h"
#include "engine/Graphic.h"
#include "engine/Timer.h"

class HingeJoint;
class RigidBody;
class Sprite;

// The chain of a rope, which hangs and swings between two pins on the cards. No rule depends on it.
class RopeVisuals : public Component {
  COMPONENT(RopeVisuals, Component)

 public:
  void Generate(Vec3 start, Vec3 end, Color color);
  void MoveToCards(SceneObject& anchor1, SceneObject& anchor2);
  void MoveBackToCards();  // to where they were when it was laid
  void ShakeRope();
  void LockPins(bool locked);
  void ColorAlpha(float alpha);  // of the chain and its pins
  void SetSortingLayerAndOrder(int order, SortingLayer layer);
  void TurnOff();
  bool DistanceExtendesRopeLen() const;  // the cards are further apart than it is long

 private:
  void LateUpdate() override;
  void Validate() const override;
  void MovePins(float seconds);
  Vec3 PinPlace(Vec3 anchor) const;

  Ref<Template> chainPin, chainLink;
  float oneLinkLenght = 0.1f;
  Vec3 startGenerationPos{0};  // of the first pin, from where the rope flies to its cards
  float additionalSpace = 1;   // that it is longer than the way between the cards
  float shakeForce = 1000, shakeCooldown = 1;
  float additionalOffesetOnDistance = 0.25f;
  float moveToBoardOnStartTime = 1, moveToBoardOnUndoTime = 0.55f, fadeDuration = 0.25f;
  TweenEaseType moveTween = TweenEaseType::linear;
  float zOffsetAboveCard = 0.01f;
  Color lockColor{1, 0, 0, 1}, unlockColor{0, 1, 0, 1};

  struct Pin {
    Ref<SceneObject> object, anchor;
    Vec3 home{0};  // the anchor's place when the rope was laid
  };
  Pin pins[2];
  std::vector<Ref<RigidBody>> rigids;  // the links, from the first pin to the second
  struct Part {
    Ref<Sprite> sprite;
    int order;  // above the card
  };
  std::vector<Part> parts;  // all that is seen of it
  float distance = 0;       // the chain's length
  bool trackCards = false;
  Timer shakeTimer;
};
