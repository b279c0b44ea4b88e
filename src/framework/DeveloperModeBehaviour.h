#pragma once

#include <vector>

#include "framework/ComponentSingleton.h"

// Whether this run shows more than players shall see: DeveloperModeBehaviour::get()->isDeveloper.
//
// Developers get there by ten taps, each on the left or the right half of the screen: they open the
// tests suite, and that has a button for it. Developer mode lasts until the game is closed.
class DeveloperModeBehaviour : public ComponentSingleton<DeveloperModeBehaviour> {
  COMPONENT(DeveloperModeBehaviour, Component)

 public:
  void Init() override;

  void DeveloperOn();
  void DeveloperOff();
  void AddOnActivatedCallback(Action callback);  // runs once, when it is switched on

  void ShowSuite() { showsSuite(); }
  void HideSuite() { hidesSuite(); }

  bool isDeveloper = false;
  Action showsSuite, hidesSuite;  // the suite is a screen, and brings them

 private:
  void Update() override;
  void SetDeveloper(bool on);

  std::vector<Action> onActivatedCallbacks;
  int currentCorrectSequenceIndex = -1;  // of the last tap that was right
};
