#pragma once

#include "engine/Component.h"

// The vine on which a streak grows.
class StreakUI : public Component {
  COMPONENT(StreakUI, Component)

 public:
  void Init() {}
};
