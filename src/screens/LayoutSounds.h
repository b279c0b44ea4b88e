#pragma once

#include <string>

#include "engine/Component.h"

// What is heard when a layout opens and when it hides. It lies beside the layout's connector; a
// popup has it from its template.
class LayoutSounds : public Component {
  COMPONENT(LayoutSounds, Component)

 public:
  std::string show, hide;
};
