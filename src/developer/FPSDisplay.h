#pragma once

#include "engine/Component.h"

// In developer mode, in a corner of the screen: how long a frame takes, who plays, and how the line
// to the server is.
class FPSDisplay : public Component {
  COMPONENT(FPSDisplay, Component)

 private:
  void Update() override;

  float deltaTime = 0;  // seconds of a frame, smoothed
};
