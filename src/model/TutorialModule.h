/*
 * Tells from the model's settings whether the tutorial is switched on.
 */
#pragma once

#include "model/ModelModule.h"

class TutorialModule : public ModelModule {
 public:
  bool IsTutorialEnabled() const { return IsOne("tutorialEnabled"); }
};
