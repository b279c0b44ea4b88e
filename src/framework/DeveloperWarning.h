#pragma once

#include <string>

#include "engine/Panels.h"
#include "framework/ComponentSingleton.h"

// A red bar at the bottom of the screen: this is not what players get.
class DeveloperWarning : public ComponentSingleton<DeveloperWarning>, public PanelEvents {
  COMPONENT(DeveloperWarning, Component)

 public:
  void DuplicatedManagersContainer() { duplicatedManagersContainer = true; }

  bool usesDevsServer = false;  // it speaks with a server for developers

 private:
  std::string Reason() const;  // "" without one
  bool HasPanels() const override;
  void OnPanels() override;

  bool duplicatedManagersContainer = false;
};
