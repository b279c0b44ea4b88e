#pragma once

#include <memory>

#include "engine/Graphic.h"

// Joined by components that show something to developers. Each frame they write it anew with the
// functions of <imgui.h>: boxes, buttons, labels, fields, scroll views. It is drawn above
// everything, works while game time stands still, and taps on it never reach the game.
//
//   void TestsSuite::OnPanels() {
//     ImGui::Begin("Tests");
//     if (ImGui::Button("Win")) Win();
//     ImGui::End();
//   }
class PanelEvents {
 public:
  virtual ~PanelEvents() = default;
  virtual void OnPanels() = 0;
};
