#pragma once

#include "engine/Component.h"

class Button;

// Signs the player in, or out again: one of its buttons is shown.
class SocialPlatformButton : public Component {
  COMPONENT(SocialPlatformButton, Component)

 private:
  void OnStart() override;
  void Update() override;

  Ref<Button> logInButton, logOutButton;
};
