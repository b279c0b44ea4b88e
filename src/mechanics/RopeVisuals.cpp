/*
 * Builds a chain of hinged links between two pins, flies it to two cards and holds the pins there
 * while physics swings the links. Generate must come first, because it fills the pins, the bodies
 * and the sprites that everything else works on. MoveToCards then records both cards and where
 * they lay, and undo flies the pins back to those places. The flag trackCards decides who places
 * the pins: a tween while they fly, LateUpdate once they have arrived.
 */
#include "mechanics/RopeVisuals.h"

#include <cmath>
#include <stdexcept>

#include "engine/Log.h"
#include "engine/RigidBody.h"
#include "engine/Sprite.h"
#include "engine/Tween.h"
#include "library/Utility.h"
#include "sound/AudioManager.h"

DESCRIBE(RopeVisuals, chainPin, chainLink, startGenerationPos, oneLinkLenght, additionalSpace,
    shakeForce, shakeCooldown, additionalOffesetOnDistance, moveToBoardOnStartTime,
    moveToBoardOnUndoTime, fadeDuration, moveTween, zOffsetAboveCard, lockColor, unlockColor)

void RopeVisuals::Validate() const {
  if (!chainPin || !chainLink) throw std::runtime_error("A rope needs pins and links");
}

static void Join(SceneObject& link, RigidBody& to, Vec2 anchor, Vec2 connectedAnchor) {
  HingeJoint& joint = link.Get<HingeJoint>();
  joint.connected = to;
  joint.anchor = anchor;
  joint.connectedAnchor = connectedAnchor;
}

void RopeVisuals::Generate(Vec3 start, Vec3 end, Color color) {
  // Measured without depth. Cards 2.05 apart with a spare length of 1 give 3.05, which links of
  // 0.1 fill with 31, since the count is rounded up.
  distance = glm::distance(Vec2(start), Vec2(end)) + additionalSpace;
  if (distance < 2 * oneLinkLenght) {
    return LogError("Distance between pined cards too low to create rope");
  }
  const auto make = [this](const Ref<Template>& part, Vec3 place) -> SceneObject& {
    SceneObject& object = part->Instantiate(&Owner());
    object.SetWorldPosition(place);
    Sprite& sprite = *object.FindBelow<Sprite>();
    // The template's own order is kept, so that each later sorting call adds to it afresh instead
    // of to the last result.
    parts.push_back({sprite, sprite.order});
    return object;
  };
  constexpr Vec2 linkStart(-0.16f, 0), linkEnd(0.16f, 0);  // in the link's own space
  const int count = static_cast<int>(std::ceil(distance / oneLinkLenght));
  pins[0].object = make(chainPin, startGenerationPos);
  RigidBody* before = pins[0].object->Find<RigidBody>();
  for (int i = 0; i < count; ++i) {
    const auto place = static_cast<float>(i);
    // Spreads the links evenly in depth: from 0 to 1, four links lie at 0, 0.25, 0.5 and 0.75.
    const float depth = std::lerp(start.z, end.z, place / static_cast<float>(count));
    SceneObject& link = make(chainLink, startGenerationPos + Vec3(place * oneLinkLenght, 0, depth));
    // The first link hangs at the middle of the pin, each later one at the far end of the link
    // before it.
    Join(link, *before, linkStart, i == 0 ? Vec2(0) : linkEnd);
    before = link.Find<RigidBody>();
    rigids.push_back(*before);
    parts.back().sprite->color = color;
  }
  pins[1].object = make(chainPin, startGenerationPos + Vec3(distance, 0, 0));
  Join(*pins[1].object, *before, Vec2(0), linkEnd);
}

// ---- On the cards

Vec3 RopeVisuals::PinPlace(Vec3 anchor) const { return anchor - Vec3(0, 0, zOffsetAboveCard); }

void RopeVisuals::MoveToCards(SceneObject& anchor1, SceneObject& anchor2) {
  if (!pins[1].object) return LogError("Trying to move rope which was not generated yet!");
  pins[0].anchor = anchor1;
  pins[1].anchor = anchor2;
  // Kept apart from the anchors, because the cards may have moved by the time of an undo.
  for (Pin& pin : pins) pin.home = pin.anchor->WorldPosition();
  MovePins(moveToBoardOnStartTime);
}

void RopeVisuals::MoveBackToCards() {
  if (pins[1].object) MovePins(moveToBoardOnUndoTime);
}

void RopeVisuals::MovePins(float seconds) {
  // LateUpdate would otherwise pull the pins onto the cards at once and spoil the flight.
  trackCards = false;
  for (const Pin& pin : pins) {
    MoveTo(pin.object, PinPlace(pin.home), {.seconds = seconds, .ease = moveTween},
        Do([this] { trackCards = true; }));
  }
}

void RopeVisuals::LateUpdate() {
  if (!trackCards) return;
  for (const Pin& pin : pins) {
    if (pin.anchor) pin.object->SetWorldPosition(PinPlace(pin.anchor->WorldPosition()));
  }
}

bool RopeVisuals::DistanceExtendesRopeLen() const {
  // With a card gone there is nothing left to span, which counts as too far.
  if (!pins[0].anchor || !pins[1].anchor) return true;
  const Vec2 way(pins[1].anchor->WorldPosition() - pins[0].anchor->WorldPosition());
  return glm::length(way) > distance + additionalOffesetOnDistance;
}

void RopeVisuals::TurnOff() { trackCards = false; }

// ---- How it looks

void RopeVisuals::ShakeRope() {
  if (rigids.empty() || shakeTimer.IsRunning()) return;
  Manager::Get<AudioManager>()->PlaySound("GAME_smechanic_chain_wiggle");
  const float side = static_cast<float>(Utility::DrawZeroOrOne());
  rigids[rigids.size() / 2]->Push({shakeForce * side, 0});
  // The empty action is enough: only the running timer matters, as it swallows further shakes
  // until the cooldown is over.
  shakeTimer = After(shakeCooldown, Do([] {}));
}

void RopeVisuals::LockPins(bool locked) {
  for (const Pin& pin : pins) {
    if (pin.object) pin.object->Get<Sprite>().color = locked ? lockColor : unlockColor;
  }
  if (!locked) Manager::Get<AudioManager>()->PlaySound("GAME_smechanic_chain_unlock");
}

void RopeVisuals::ColorAlpha(float alpha) {
  if (alpha == 0) Manager::Get<AudioManager>()->PlaySound("GAME_smechanic_chain_remove");
  TintTo(Owner(), {1, 1, 1, alpha}, ColorPart::Alpha, {.seconds = fadeDuration});
}

void RopeVisuals::SetSortingLayerAndOrder(int order, SortingLayer layer) {
  for (const Part& part : parts) {
    part.sprite->sortingLayer = layer;
    part.sprite->order = order + part.order;
  }
}
