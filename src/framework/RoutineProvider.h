#pragma once

#include "engine/Component.h"

// A component to run timers and routines on for who has none of his own. It survives scene changes.
class RoutineProvider : public Component {
  COMPONENT(RoutineProvider, Component)

 public:
  static RoutineProvider& instance();

 private:
  void OnCreate() override;  // the last one created is the instance
};
