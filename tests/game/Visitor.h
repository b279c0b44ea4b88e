#pragma once

#include "engine/TestFinger.h"
#include "game/Garden.h"
#include "screens/StateMachineManager.h"
#include "screens/UIConnectedState.h"

// A player who looks around in the screens that open over the garden.
//
//   Visitor visitor;
//   visitor.Open("SettingsState").Press("Panel/Actions/Help");
//   CHECK(visitor.Place() == "HelpState");
class Visitor : public Garden {
 public:
  explicit Visitor(const Texts& texts = {}) : Garden(texts) { app.Play(1); }

  Visitor& Open(const char* screen, StartParameterPtr parameter = nullptr) {
    TheScreens().PushState(screen, std::move(parameter));
    return Wait();
  }
  Visitor& Tap(const std::string& widget) {
    TestFinger{app}.Tap(At(widget));
    return *this;
  }
  Visitor& Press(const std::string& widget) { return Tap(widget).Wait(); }
  Visitor& Wait(double seconds = 1) {  // until what opens or closes has done so
    app.Play(seconds);
    return *this;
  }

  std::string Place() const { return std::string(TheScreens().currentState()->GetType().name); }
  SceneObject& Layout() const {
    return *dynamic_cast<UILayoutState&>(*TheScreens().currentState()).instantiatedTemplate;
  }
  SceneObject& At(const std::string& widget) const {  // by its path in the screen on top
    if (const Ref object = Layout().At(widget)) return *object;
    throw std::runtime_error("There is no " + widget + " in " + Place());
  }
};
