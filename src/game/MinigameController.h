#pragma once

#include "engine/Component.h"

// Base of the parts that the MinigameManager is made of; they stand beside it on its object.
class MinigameController : public Component {
  COMPONENT(MinigameController, Component)
};
