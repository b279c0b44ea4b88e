#pragma once

#include <initializer_list>
#include <map>
#include <string>
#include <vector>

#include "engine/Component.h"

class Button;

// The root script of a screen's layout: it holds the widgets that the screen fills, and says which
// of its buttons does what.
class UIConnector : public Component {
  COMPONENT(UIConnector, Component)

 public:
  // The screen's operations, each with the buttons that call it:
  // { "PlayAgain": "Panel/Again", "Close": ["Panel/Close", "Panel/Garden"] }.
  std::map<std::string, std::vector<Ref<Button>>> clicks;

  // For so long its layout stays when its screen has closed, while it plays "Hide": so it leaves
  // softly over or under the next one. It takes no taps any more.
  float secondsToLeave = 0;

 protected:
  void AssertNotNull(std::initializer_list<AnyRef> references) const;  // throws when one is missing
};

// Screens that the system's back key closes.
class IClosableUIState {
 public:
  virtual ~IClosableUIState() = default;
  virtual void CloseStateOnSystemButton() = 0;
};
