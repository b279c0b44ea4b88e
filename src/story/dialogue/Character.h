#pragma once

#include <string>
#include <vector>

#include "engine/Component.h"

class Animator;
class Picture;
class Template;

namespace DialogueEngine {

// One look of a person, with all that moves in it. Its name is that of its object.
class Pose : public Component {
  COMPONENT(Pose, Component)

 public:
  void Disable();
  void Fade(bool enable);  // softly there or gone
  static constexpr float fadeSeconds = 0.3f;

  bool hasFullHands = false;  // then it lasts as long as he listens
};

// Somebody of the story: templates in content/templates/cast/, copied for each dialogue.
class Character : public Component {
  COMPONENT(Character, Component)

 public:
  void SetPose(const std::string& poseName);

  void Show();      // comes up from behind the flower bed
  void Hide();      // and leaves
  void Select();    // speaks
  void Deselect();  // hears somebody else's line, and calms down with the second one

  void DownloadPoses() const;  // those that come later than the game, if there are any

  std::string characterName;
  Ref<Picture> phoneSprite;  // the face on the phone
  Ref<Pose> activePose;

 private:
  void OnCreate() override;
  void LateUpdate() override;
  void Validate() const override;
  Pose* GetPose(const std::string& poseName) const;
  Pose* AddDownloadedPose(const std::string& poseName) const;

  Ref<Pose> defaultPose;  // in place of one that is missing
  Color color;            // of the light he stands in; a look that fades keeps its own
  double fadeEnd = 0;     // in game time
  int linesHeard = 0;     // since he took this pose

  // The folder of his bundle on the content host, without the version. Empty: he has none.
  std::string characterBundleUrl;
  int characterBundleVersion = 1;
};

// Everybody who can come into a dialogue.
class CharacterRepository : public Component {
  COMPONENT(CharacterRepository, Component)

 public:
  Character* GetCharacter(const std::string& charName) const;  // a new copy; null when unknown

 private:
  void Validate() const override;

  std::vector<Ref<Template>> characters;
};

}  // namespace DialogueEngine
