#pragma once

#include <memory>
#include <vector>

#include "engine/Component.h"

class PanelList;

// Joined by components that show something to developers. In each frame they write it anew with the
// functions of <imgui.h>: boxes, buttons, labels, fields, scroll views. It is drawn above
// everything, works while game time stands still, and taps on it never reach the game.
//
//   void TestsSuite::OnPanels() {
//     ImGui::Begin("Tests");
//     if (ImGui::Button("Win")) Win();
//     ImGui::End();
//   }
//
// Lengths are pixels of the screen, and letters are 0.025 of its height.
class PanelEvents {
 public:
  PanelEvents();
  virtual ~PanelEvents();
  virtual bool HasPanels() const { return true; }  // there is something to show in this frame
  virtual void OnPanels() = 0;

 private:
  std::shared_ptr<PanelList> list_;
};

// Draws the panels of an App: App::State<Panels>().
class Panels {
 public:
  Panels();
  ~Panels();

  void Step();                          // at the end of each step
  bool Covers(Vec2 screenPoint) const;  // a panel lies there
  bool WantsKeys() const;               // one of its fields is being written in

 private:
  struct Context;
  std::unique_ptr<Context> context_;  // once there is a panel to draw
};
