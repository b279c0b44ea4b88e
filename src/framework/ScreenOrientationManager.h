#pragma once

#include "framework/Manager.h"

enum class EOrientation { PORTRAIT, LANDSCAPE };
NAMES(EOrientation, PORTRAIT, LANDSCAPE)

// How the game may lie on a phone.
class ScreenOrientationManager : public Manager {
  COMPONENT(ScreenOrientationManager, Manager)

 public:
  void Init() override;

 private:
  EOrientation orientation = EOrientation::LANDSCAPE;
};
