#pragma once

#include "framework/ManagersContainer.h"

// A container that can bring along the managers that every game needs.
class AutoManagersContainer : public ManagersContainer {
  COMPONENT(AutoManagersContainer, ManagersContainer)

 public:
  std::vector<Ref<Manager>> AppendDefaultManagers() override;

  std::string gamename = "put game ID here";
};
