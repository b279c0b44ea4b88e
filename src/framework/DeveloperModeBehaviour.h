#pragma once

#include "framework/ComponentSingleton.h"

// Whether this run shows more than players shall see: DeveloperModeBehaviour::get()->isDeveloper.
class DeveloperModeBehaviour : public ComponentSingleton<DeveloperModeBehaviour> {
  COMPONENT(DeveloperModeBehaviour, Component)

 public:
  bool isDeveloper = false;
};
