#pragma once

#include "engine/Component.h"

// For what only developers shall see: its object goes unless the game talks to a development
// server.
class CheckConnectionInfoLink : public Component {
  COMPONENT(CheckConnectionInfoLink, Component)

  void OnCreate() override;
};
