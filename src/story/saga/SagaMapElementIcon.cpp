/*
 * Draws what stands at a place of the map: a locked or unlocked level, a wheel or the masters'
 * gate. ShowIcon of the base class switches the object on and keeps a copy of the node, which
 * later taps and avatar moves rely on, so each override calls it first. The icons then ask the
 * SagaMap above them whether the level is the newest and whether the player is there. Avatar and
 * stars are small components that can change at once or with a clip.
 */
#include "story/saga/SagaMapElementIcon.h"

#include "engine/Animator.h"
#include "engine/Button.h"
#include "engine/Image.h"
#include "framework/PlayerId.h"
#include "screens/ButtonExtension.h"
#include "story/saga/SagaMap.h"

// Of the icons here, just the two for levels draw a number, so the others can do without the
// digits' group.
DESCRIBE(SagaMapElementIcon, sagaNodeType, horizontalLayoutGroup, sagaDigits)
OPTIONAL(SagaMapElementIcon, horizontalLayoutGroup)
DESCRIBE(SagaLockedMapElementIcon)
DESCRIBE(SagaUnlockedMapElementIcon, playerAvatar, stars, image, doneSprite, toDoSprite)
DESCRIBE(SagaWheelMapElementIcon, activeWheel, lockedWheel, doneWheel, wheelAnimator)
DESCRIBE(SagaMastersLeagueMapElementIcon, playerAvatar)
DESCRIBE(SagaPlayerAvatar, avatarImage)
DESCRIBE(SagaStarBehaviour, fullImage)

// ---- All

void SagaMapElementIcon::ShowIcon(const SagaNode& node) {
  Owner().SetActive(true);
  sagaNode = node;
}
void SagaMapElementIcon::HideIcon() { Owner().SetActive(false); }

void SagaMapElementIcon::ShowNumber(int number) {
  // Spares rebuilding the digits when the number is unchanged. The start value of -1 lets the
  // first one through.
  if (std::exchange(currentNumber, number) == number) return;
  for (int i = 0; i < horizontalLayoutGroup->ChildCount(); ++i) {
    horizontalLayoutGroup->Child(i).Destroy();
  }
  for (const char digit : std::to_string(number)) {
    // One template for each character, from left to right: 12 makes copies of entries 1 and 2. A
    // negative number would throw here, as its minus sign has no entry.
    sagaDigits.at(digit - '0')->Instantiate(&*horizontalLayoutGroup);
  }
}

// An icon has to lie below a SagaMap, since the result is used without a test.
SagaMap& SagaMapElementIcon::Map() const { return *FindAbove<SagaMap>(); }

// ---- Levels

void SagaLockedMapElementIcon::ShowIcon(const SagaNode& node) {
  SagaMapElementIcon::ShowIcon(node);
  // Levels count from 0 inside and from 1 on the map: level 11 is drawn as 12.
  ShowNumber(node.levelNumber + 1);
}

void SagaUnlockedMapElementIcon::OnCreate() {
  // The node is read at the moment of the tap, so one listener serves whatever level the icon
  // shows by then.
  ButtonExtension::AddClickListener(
      Get<Button>(), Do([this] { Map().OnLevelTapped(sagaNode); }), true);
}

void SagaUnlockedMapElementIcon::ShowIcon(const SagaNode& node) {
  SagaMapElementIcon::ShowIcon(node);
  ShowNumber(node.levelNumber + 1);
  image->SetPicture(Map().IsNewest(node) ? toDoSprite : doneSprite);
  // With 2 stars won, entries 0 and 1 are full and entry 2 is empty.
  for (int i = 0; i < std::ssize(stars); ++i) stars[i]->SetFull(i < node.stars);
  if (Map().IsPlayerAt(node)) {
    // Sets the avatar down without a show; ShowAvatar and HideAvatar are for a move that the
    // player watches.
    playerAvatar->EnableAvatar();
  } else {
    playerAvatar->DisableAvatar();
  }
}

void SagaUnlockedMapElementIcon::Open() { Get<Animator>().Trigger("Open"); }

void SagaUnlockedMapElementIcon::ShowAvatar(int selectedLevel) {
  if (selectedLevel == sagaNode.levelNumber) {
    playerAvatar->ShowAvatar();
  } else {
    playerAvatar->HideAvatar();
  }
}

Vec3 SagaUnlockedMapElementIcon::StarPosition(int starIndex) const {
  return stars.at(starIndex)->Owner().WorldPosition();
}
void SagaUnlockedMapElementIcon::ShineStarAtIndex(int starIndex) { stars.at(starIndex)->Shine(); }

// ---- The wheel of fortune, the masters' gate

void SagaWheelMapElementIcon::ShowIcon(const SagaNode& node) {
  SagaMapElementIcon::ShowIcon(node);
  activeWheel->SetActive(node.wheelLockedType == SagaWheelType::Active);
  lockedWheel->SetActive(node.wheelLockedType == SagaWheelType::Locked);
  doneWheel->SetActive(node.wheelLockedType == SagaWheelType::Done);
  // Bumps the first time the wheel is active; showing the icon again doesn't repeat the trigger.
  if (activeWheel->IsActiveSelf() && !std::exchange(isBumping, true)) {
    wheelAnimator->Trigger("Bump");
  }
}

void SagaMastersLeagueMapElementIcon::ShowIcon(const SagaNode& node) {
  SagaMapElementIcon::ShowIcon(node);
  if (Map().IsPlayerAt(node)) {
    playerAvatar->EnableAvatar();
  } else {
    playerAvatar->DisableAvatar();
  }
}

void SagaMastersLeagueMapElementIcon::ShowAvatar(int selectedLevel) {
  if (selectedLevel == sagaNode.levelNumber) playerAvatar->ShowAvatar();
}

// ---- The player

void SagaPlayerAvatar::EnableAvatar() {
  Owner().SetActive(true);
  avatarImage->SetPicture(PlayerId::GetPlayerSprite());
  // Puts the animator back to rest, whichever clip it played last.
  Get<Animator>().Play("Rest");
}
void SagaPlayerAvatar::DisableAvatar() { Owner().SetActive(false); }

void SagaPlayerAvatar::ShowAvatar() {
  EnableAvatar();
  Get<Animator>().Trigger("Show");
}
void SagaPlayerAvatar::HideAvatar() {
  // An avatar that isn't there has nothing to lift off, and most icons hear of a move without
  // having had the player.
  if (Owner().IsActiveSelf()) Get<Animator>().Trigger("Hide");
}

// ---- A star

void SagaStarBehaviour::SetFull(bool isFull) { fullImage->SetActive(isFull); }

void SagaStarBehaviour::Shine() {
  SetFull(true);
  Get<Animator>().Trigger("Show");
}
