#include "story/dialogue/Character.h"

#include <algorithm>
#include <stdexcept>

#include "engine/Animator.h"
#include "engine/App.h"
#include "engine/CanvasGroup.h"
#include "engine/Log.h"
#include "engine/Picture.h"
#include "engine/Tween.h"
#include "story/dialogue/CopyByName.h"

namespace DialogueEngine {

DESCRIBE(Pose)
DESCRIBE(Character, characterName, phoneSprite, defaultPose)
DESCRIBE(CharacterRepository, characters)

// ---- Looks

void Pose::Disable() {
  DropTweens(Owner());
  Get<CanvasGroup>().alpha = 0;
  Owner().SetActive(false);
}

// The new look lies over the old one, which goes a little later: so nobody sees through the two.
void Pose::Fade(bool enable) {
  constexpr float seconds = 0.3f;
  DropTweens(Owner());
  CanvasGroup& group = Get<CanvasGroup>();
  Owner().SetActive(true);
  if (!enable) Owner().SetSiblingIndex(0);
  const Timing timing{.seconds = enable ? seconds / 2 : seconds,
      .ease = enable ? TweenEaseType::easeOutQuad : TweenEaseType::easeInCubic};
  ChangeValue(Owner(), group.alpha, enable ? 1 : 0,
      Do([&group](float alpha) { group.alpha = alpha; }), timing,
      Do([this, enable] { Owner().SetActive(enable); }));
}

// ---- People

void Character::OnCreate() {
  constexpr bool inactiveToo = true;
  for (const Ref<Pose>& pose : Owner().FindAllBelow<Pose>(inactiveToo)) pose->Disable();
}

void Character::Validate() const {
  if (characterName.empty()) throw std::runtime_error("There is no character name provided");
  if (!defaultPose) throw std::runtime_error("The default pose is not assigned");
  Get<Animator>().NeedsStates({"Show", "Shown", "Hide", "selected", "deselected"});
}

void Character::SetPose(const std::string& poseName) {
  if (activePose && activePose->Owner().name == poseName) return;
  Pose* pose = GetPose(poseName);
  if (activePose == Ref(pose)) return;
  const Ref<Pose> former = std::exchange(activePose, pose);
  if (!former) {
    pose->Owner().SetActive(true);
    pose->Get<CanvasGroup>().alpha = 1;
    return;
  }
  former->Fade(false);
  pose->Fade(true);
}

Pose* Character::GetPose(const std::string& poseName) const {
  SceneObject* own = Owner().At(poseName);
  if (Pose* pose = own ? own->Find<Pose>() : AddDownloadedPose(poseName)) return pose;
  LogError("Didn't find pose " + poseName + " for character " + characterName);
  return defaultPose.Get();
}

// Some looks come later than the game, as templates like "cast/Alice_dancing".
Pose* Character::AddDownloadedPose(const std::string& poseName) const {
  const std::string name = "cast/" + characterName + "_" + poseName;
  if (poseName.empty() || !App::State<Content>().Has<Template>(name)) return nullptr;
  SceneObject& added = App::State<Content>().Get<Template>(name).Instantiate(&Owner());
  added.name = poseName;
  Pose& pose = added.Find<Pose>() ? added.Get<Pose>() : added.Add<Pose>();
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
  if (state == "Shown" || state == "deselected") Get<Animator>().Play("selected");
}

void Character::Deselect() {
  if (Get<Animator>().State().name != "deselected") Get<Animator>().Play("deselected");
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
