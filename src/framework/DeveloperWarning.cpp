/*
 * Draws a half-transparent red bar along the bottom edge while there is a reason to warn. Reason
 * decides both whether the panel exists and what its second line says, so a new cause needs only a
 * branch there.
 */
#include "framework/DeveloperWarning.h"

#include <imgui.h>

#include "engine/Screen.h"
#include "framework/BuildKind.h"

DESCRIBE(DeveloperWarning)

std::string DeveloperWarning::Reason() const {
  // The first cause that holds hides the later ones, so the gravest stands first.
  if (duplicatedManagersContainer) return "more than one ManagersContainer (wrong!)";
  if (isDebugBuild) return "development build";
  if (usesDevsServer) return "build uses 'devs' server";
  return "";
}

// Tests and tools have no picture that could be mistaken for the real game's.
bool DeveloperWarning::HasPanels() const { return App::Current().draw && !Reason().empty(); }

void DeveloperWarning::OnPanels() {
  const Vec2 screen = App::State<Screen>().size;
  const float height = std::floor(screen.y / 10);
  // A screen 1080 high gets a bar of 108 that begins at 972.
  ImGui::SetNextWindowPos(ImVec2(0, screen.y - height));
  ImGui::SetNextWindowSize(ImVec2(screen.x, height));
  ImGui::PushStyleColor(ImGuiCol_WindowBg, ImVec4(1, 0, 0, 0.5f));
  ImGui::Begin("Warning", nullptr, ImGuiWindowFlags_NoDecoration | ImGuiWindowFlags_NoInputs);
  for (const std::string& line :
      {std::string("NON-PRODUCTION INSTANCE!"), "(reason: " + Reason() + ")"}) {
    // Centres each line by its own width: text 200 wide on a screen of 1000 starts at 400.
    ImGui::SetCursorPosX((screen.x - ImGui::CalcTextSize(line.c_str()).x) / 2);
    ImGui::TextUnformatted(line.c_str());
  }
  ImGui::End();
  ImGui::PopStyleColor();
}
