#pragma once

#include <string>

#include "engine/Component.h"

class Image;

// A character whose picture the player can choose for himself.
class PlayerAvatarSlot : public Component {
  COMPONENT(PlayerAvatarSlot, Component)

 public:
  void Init(const std::string& characterName, bool unlocked, Action onSelected);
  void ShowSelected(bool selected);

  std::string characterName;
  Ref<Image> avatarImage;

 private:
  Ref<SceneObject> activeFrame, padlock, lockedText;
  Color disabledColor{0.5f, 0.5f, 0.5f, 1};
};
