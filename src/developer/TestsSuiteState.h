#pragma once

#include <memory>
#include <vector>

#include "engine/Panels.h"
#include "screens/State.h"

// For developers: it lies above the game, which stands still meanwhile, and shows what was logged,
// what the model says, and what the store has sold. DeveloperModeBehaviour opens it.
class TestsSuiteState : public State, public PanelEvents {
  COMPONENT(TestsSuiteState, State)

 public:
  class TestsTab {
   public:
    virtual ~TestsTab() = default;
    virtual const char* name() const = 0;
    virtual void OnContentGUI() = 0;  // in each frame
  };

  void StartState(StartParameterPtr) override;
  void UpdateState() override {}
  void FreezeState() override { draw = false; }
  void UnfreezeState() override { draw = true; }
  void FinishState() override;
  void Return();

 private:
  void OnCreate() override;
  void Show();
  void Hide();

  bool HasPanels() const override { return draw; }
  void OnPanels() override;
  void ShowButtons(float height);
  void ShowTabs(float height);

  bool draw = false;
  float rememberedTimeScale = 1;
  std::vector<std::unique_ptr<TestsTab>> tabs;
  TestsTab* choosenTab = nullptr;
};
