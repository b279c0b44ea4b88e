/*
 * Puts the people of a dialogue on the stage and changes their looks. SetPose asks GetPose for a
 * look, which comes from the figure itself, else from a downloaded bundle, else from defaultPose,
 * and fades it in over the former one, if any; LateUpdate tints it once the fade is over. Show,
 * Hide, Select and Deselect steer the Animator, and Deselect also counts towards the return to the
 * default pose. CharacterRepository hands out the figures by name.
 */
#include "story/dialogue/Character.h"

#include <algorithm>
#include <stdexcept>

#include "engine/Animator.h"
#include "engine/App.h"
#include "engine/CanvasGroup.h"
#include "engine/Image.h"
#include "engine/Log.h"
#include "engine/Picture.h"
#include "engine/Tween.h"
#include "engine/Widget.h"
#include "library/StringExtensions.h"
#include "net/downloads/AssetBundleManager.h"
#include "story/StoryManager.h"
#include "story/dialogue/CopyByName.h"

namespace DialogueEngine {

DESCRIBE(Pose, hasFullHands)
DESCRIBE(Character, characterName, phoneSprite, defaultPose, color, characterBundleUrl,
    characterBundleVersion)
DESCRIBE(CharacterRepository, characters)

// ---- Looks

void Pose::Disable() {
  DropTweens(Owner());
  Get<CanvasGroup>().alpha = 0;
  Owner().SetActive(false);
}

// The new look lies over the old one, which goes a little later: so nobody sees through the two.
void Pose::Fade(bool enable) {
  DropTweens(Owner());
  CanvasGroup& group = Get<CanvasGroup>();
  Owner().SetActive(true);
  if (!enable) Owner().SetSiblingIndex(0);
  // Starting from 0 and 1, the new look stands at 0.75 halfway through and the old one still at
  // 0.875.
  const Timing timing{.seconds = fadeSeconds,
      .ease = enable ? TweenEaseType::easeOutQuad : TweenEaseType::easeInCubic};
  // The old look stays active until its fade is over; deactivated sooner, it would vanish at once.
  ChangeValue(Owner(), group.alpha, enable ? 1 : 0,
      Do([&group](float alpha) { group.alpha = alpha; }), timing,
      Do([this, enable] { Owner().SetActive(enable); }));
}

// ---- People

void Character::OnCreate() {
  if (!Manager::Contains<StoryManager>()) return;  // he is only looked at
  constexpr bool inactiveToo = true;
  for (const Ref<Pose>& pose : Owner().FindAllBelow<Pose>(inactiveToo)) pose->Disable();
}

void Character::Validate() const {
  if (characterName.empty()) throw std::runtime_error("There is no character name provided");
  if (!defaultPose) throw std::runtime_error("The default pose is not assigned");
  // Show, Hide, selected and deselected are played below, while Shown is only read, in Select.
  Get<Animator>().NeedsStates({"Show", "Shown", "Hide", "selected", "deselected"});
}

void Character::SetPose(const std::string& poseName) {
  // Set back even if the look stays the same, so each call gives it a new term before Deselect
  // takes it away.
  linesHeard = 0;
  if (activePose && activePose->Owner().name == poseName) return;
  Pose* pose = GetPose(poseName);
  // An unknown look falls back to defaultPose, which may be the active one already; without this
  // check it would be faded out and in at the same time.
  if (activePose == Ref(pose)) return;
  const Ref<Pose> former = std::exchange(activePose, pose);
  if (!former) {
    pose->Owner().SetActive(true);
    pose->Get<CanvasGroup>().alpha = 1;
    return;
  }
  former->Fade(false);
  pose->Fade(true);
  fadeEnd = App::Current().now + Pose::fadeSeconds;
}

void Character::LateUpdate() {
  if (activePose && App::Current().now >= fadeEnd) activePose->Get<CanvasGroup>().tint = color;
}

Pose* Character::GetPose(const std::string& poseName) const {
  const Ref own = Owner().At(poseName);
  if (Pose* pose = own ? own->Find<Pose>() : AddDownloadedPose(poseName)) return pose;
  LogError("Didn't find pose " + poseName + " for character " + characterName);
  return defaultPose.Get();
}

// ---- Looks that come later than the game, in a bundle that bears his name

void Character::DownloadPoses() const {
  if (characterBundleUrl.empty()) return;
  AssetBundleManager::instance().GetAssetBundle(StringExtensions::ToLower(characterName),
      characterBundleUrl + std::to_string(characterBundleVersion), characterBundleVersion, {});
}

// "Alice_dancing" is a template, with all that moves in it, or a picture. One that was drawn anew
// is called "Alice_dancingNew": older games go on with the other.
Pose* Character::AddDownloadedPose(const std::string& poseName) const {
  const AssetBundleManager& bundles = AssetBundleManager::instance();
  const std::string name = characterName + "_" + poseName;
  SceneObject* added = nullptr;
  if (const auto figure = bundles.GetFileFromBundle<Template>(characterName, name)) {
    added = &figure->Instantiate(&Owner());
  } else {
    Ref<Picture> picture = bundles.GetFileFromBundle<Picture>(characterName, name + "New");
    if (!picture) picture = bundles.GetFileFromBundle<Picture>(characterName, name);
    if (!picture) return nullptr;
    added = &SceneObject::Create(poseName, &Owner());
    added->Add<Widget>().FillParent();
    Image& image = added->Add<Image>();
    image.keepsAspect = true;
    image.SetPicture(picture);
  }
  // Under this name GetPose finds it as a child next time and doesn't build it again.
  added->name = poseName;
  // Disable, Fade and SetPose all work on the group's alpha, so it has to exist before Disable is
  // called.
  if (!added->Find<CanvasGroup>()) added->Add<CanvasGroup>();
  Pose& pose = added->Find<Pose>() ? added->Get<Pose>() : added->Add<Pose>();
  pose.Disable();
  return &pose;
}

void Character::Show() {
  Owner().SetActive(true);
  Get<Animator>().Play("Show");
}

void Character::Hide() { Get<Animator>().Play("Hide"); }

void Character::Select() {
  const std::string_view state = Get<Animator>().State().name;
  // While he is still coming in or going, that animation isn't broken off for this one.
  if (state == "Shown" || state == "deselected") Get<Animator>().Play("selected");
}

void Character::Deselect() {
  if (Get<Animator>().State().name != "deselected") Get<Animator>().Play("deselected");
  // The first call after SetPose makes it 1 and keeps the look; the second makes it 2 and brings
  // back the default one, unless his hands are full. SetPose then starts the count again.
  if (++linesHeard > 1 && !activePose->hasFullHands) SetPose(defaultPose->Owner().name);
}

Character* CharacterRepository::GetCharacter(const std::string& charName) const {
  if (SceneObject* copy = CopyByName(characters, charName)) return &copy->Get<Character>();
  LogError("There is no character named: " + charName + " in characters repo");
  return nullptr;
}

void CharacterRepository::Validate() const {
  if (std::ranges::count(characters, nullptr)) throw std::runtime_error("A character is missing");
}

}  // namespace DialogueEngine
