#pragma once

#include <vector>

#include "engine/Component.h"
#include "story/SagaManager.h"

class Animator;
class Image;
class Picture;
class SagaMap;
class SagaPlayerAvatar;
class SagaStarBehaviour;
class Template;

// What stands at a place of the map; there is one for each kind of place.
class SagaMapElementIcon : public Component {
  COMPONENT(SagaMapElementIcon, Component)

 public:
  virtual void ShowIcon(const SagaNode& node);
  virtual void HideIcon();
  virtual void Open() {}                         // it has just taken another icon's place
  virtual void ShowAvatar(int selectedLevel) {}  // the player goes to that level

  SagaNodeType sagaNodeType = SagaNodeType::LevelLocked;

 protected:
  void ShowNumber(int number);
  SagaMap& Map() const;

  SagaNode sagaNode;

 private:
  Ref<SceneObject> horizontalLayoutGroup;  // the number's digits
  std::vector<Ref<Template>> sagaDigits;   // 0 to 9
  int currentNumber = -1;
};

class SagaLockedMapElementIcon : public SagaMapElementIcon {
  COMPONENT(SagaLockedMapElementIcon, SagaMapElementIcon)

 public:
  void ShowIcon(const SagaNode& node) override;
};

// A level that can be played, with the stars won there.
class SagaUnlockedMapElementIcon : public SagaMapElementIcon {
  COMPONENT(SagaUnlockedMapElementIcon, SagaMapElementIcon)

 public:
  void ShowIcon(const SagaNode& node) override;
  void Open() override;
  void ShowAvatar(int selectedLevel) override;

  int Level() const { return sagaNode.levelNumber; }
  Vec3 StarPosition(int starIndex) const;
  void ShineStarAtIndex(int starIndex);  // a new star has come

 private:
  void OnCreate() override;

  Ref<SagaPlayerAvatar> playerAvatar;
  std::vector<Ref<SagaStarBehaviour>> stars;  // three
  Ref<Image> image;
  Ref<Picture> doneSprite, toDoSprite;
};

class SagaWheelMapElementIcon : public SagaMapElementIcon {
  COMPONENT(SagaWheelMapElementIcon, SagaMapElementIcon)

 public:
  void ShowIcon(const SagaNode& node) override;

 private:
  Ref<SceneObject> activeWheel, lockedWheel, doneWheel;
  Ref<Animator> wheelAnimator;
  bool isBumping = false;
};

class SagaMastersLeagueMapElementIcon : public SagaMapElementIcon {
  COMPONENT(SagaMastersLeagueMapElementIcon, SagaMapElementIcon)

 public:
  void ShowIcon(const SagaNode& node) override;
  void ShowAvatar(int selectedLevel) override;

 private:
  Ref<SagaPlayerAvatar> playerAvatar;
};

// The player's picture where he is.
class SagaPlayerAvatar : public Component {
  COMPONENT(SagaPlayerAvatar, Component)

 public:
  void EnableAvatar();
  void DisableAvatar();
  void ShowAvatar();  // it drops in
  void HideAvatar();  // it lifts off

 private:
  Ref<Image> avatarImage;
};

class SagaStarBehaviour : public Component {
  COMPONENT(SagaStarBehaviour, Component)

 public:
  void SetFull(bool isFull);
  void Shine();

 private:
  Ref<SceneObject> fullImage;
};
