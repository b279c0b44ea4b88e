#pragma once

#include "engine/Component.h"

// Lets a drawing cover the widget that it hangs in, on a screen of any shape: it grows evenly, and
// no more than it must. It hangs in the middle; its own size is the smallest.
//
//   { "name": "Garden", "Widget": { "size": [1280, 720] }, "Cover": { "drawn": [1600, 960] } }
class Cover : public Component {
  COMPONENT(Cover, Component)

 private:
  void OnEnable() override { Fit(); }
  void LateUpdate() override { Fit(); }
  void Fit();

  Vec2 drawn{0};  // how far it reaches, when that is more than its widget
  // On higher screens it stands on the lower edge, and something else is to be seen above it.
  float largest = 10;

  float scale_ = 1, lower_ = 0;  // what it has changed so far
};
