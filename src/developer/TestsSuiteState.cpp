/*
 * Puts an ImGui window over the game, with a row for closing and developer mode, a row of tabs and
 * the chosen tab's content. OnCreate gives DeveloperModeBehaviour the callbacks that open and
 * close it through the stack of states. StartState stops time and builds the tabs, OnPanels draws
 * them while draw is set, and FinishState lets time go on at its former speed.
 */
#include "developer/TestsSuiteState.h"

#include <imgui.h>

#include "developer/TestsTabs.h"
#include "engine/Screen.h"
#include "framework/BuildKind.h"
#include "framework/DeveloperModeBehaviour.h"
#include "framework/TimeScaleHelper.h"
#include "library/StringExtensions.h"
#include "screens/StateMachineManager.h"

DESCRIBE(TestsSuiteState)

// Pixels around the window, within it, and below each of its rows.
constexpr float MARGIN = 10;

void TestsSuiteState::OnCreate() {
  DeveloperModeBehaviour& developerMode = *DeveloperModeBehaviour::get();
  developerMode.showsSuite = Do(&TestsSuiteState::Show);
  developerMode.hidesSuite = Do(&TestsSuiteState::Hide);
  // What goes wrong does so before somebody opens it. Tools and tests show nobody anything.
  if (isDebugBuild && App::Current().draw) LogsTestsTab::KeepLines();
}

void TestsSuiteState::Show() {
  // Guards against a second suite on top of the first, whose StartState would remember a time
  // scale of 0.
  if (!TheScreens().IsCurrentStateA<TestsSuiteState>()) TheScreens().PushState<TestsSuiteState>();
}

void TestsSuiteState::Hide() {
  // Pops only its own state: with another one on top, Hide does nothing.
  if (TheScreens().IsCurrentStateA<TestsSuiteState>()) Return();
}

void TestsSuiteState::Return() { TheScreens().PopState(); }

void TestsSuiteState::StartState(StartParameterPtr) {
  // Has to be read before the next line sets it to 0, or FinishState would leave the game
  // standing.
  rememberedTimeScale = TimeScaleHelper::value();
  TimeScaleHelper::SetValue(0);
  tabs.clear();
  tabs.push_back(std::make_unique<LogsTestsTab>());
  tabs.push_back(std::make_unique<ShowModelTestsTab>());
  tabs.push_back(std::make_unique<IapTestsTab>());
  // choosenTab points into tabs without owning anything, so it is set anew when they are rebuilt.
  choosenTab = tabs.front().get();
  draw = true;
}

void TestsSuiteState::FinishState() {
  draw = false;
  TimeScaleHelper::SetValue(rememberedTimeScale);
}

void TestsSuiteState::OnPanels() {
  const Vec2 screen = App::State<Screen>().size;
  ImGui::SetNextWindowPos(ImVec2(MARGIN, MARGIN));
  ImGui::SetNextWindowSize(ImVec2(screen.x - 2 * MARGIN, screen.y - 2 * MARGIN));
  ImGui::PushStyleVar(ImGuiStyleVar_WindowPadding, ImVec2(MARGIN, MARGIN));
  ImGui::PushStyleVar(ImGuiStyleVar_ScrollbarSize, 0.05f * screen.x);
  ImGui::Begin("Tests suite", nullptr, ImGuiWindowFlags_NoDecoration);
  ShowButtons(0.2f * screen.y);
  ShowTabs(0.1f * screen.y);
  ImGui::BeginChild("Content");
  choosenTab->OnContentGUI();
  ImGui::EndChild();
  ImGui::End();
  ImGui::PopStyleVar(2);
}

// Buttons of one row, as wide as all of it.
static ImVec2 ButtonSize(size_t buttons, float height) {
  // Two buttons in 408 pixels with a spacing of 8 get 200 each.
  const float space = ImGui::GetStyle().ItemSpacing.x * static_cast<float>(buttons - 1);
  return {(ImGui::GetContentRegionAvail().x - space) / static_cast<float>(buttons), height};
}

void TestsSuiteState::ShowButtons(float height) {
  DeveloperModeBehaviour& developerMode = *DeveloperModeBehaviour::get();
  const ImVec2 size = ButtonSize(2, height);
  if (ImGui::Button("RETURN", size)) Return();
  ImGui::SameLine();
  if (ImGui::Button(developerMode.isDeveloper ? "Activated" : "Activate Developer Mode", size)) {
    Return();
    if (!developerMode.isDeveloper) developerMode.DeveloperOn();
  }
  ImGui::Dummy(ImVec2(0, MARGIN));
}

void TestsSuiteState::ShowTabs(float height) {
  const ImVec2 size = ButtonSize(tabs.size(), height);
  for (const auto& tab : tabs) {
    if (tab != tabs.front()) ImGui::SameLine();
    const std::string name = tab->name();
    const bool isChoosen = tab.get() == choosenTab;
    // The label is also ImGui's id for the button, so the tabs' names have to differ.
    const std::string label =
        isChoosen ? StringExtensions::ToUpper(name) : StringExtensions::ToLower(name);
    if (ImGui::Button(label.c_str(), size)) choosenTab = tab.get();
  }
  ImGui::Dummy(ImVec2(0, MARGIN));
}
