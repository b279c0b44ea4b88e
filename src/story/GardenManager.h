#pragma once

#include <string>

#include "framework/Manager.h"

class InitialData;

// The gardens that the player has made. It keeps what the server says; what stands in them is still
// to come.
class GardenManager : public Manager {
  COMPONENT(GardenManager, Manager)

 public:
  void Init() override {}

  // ---- At the start of the game
  void SetGarden(InitialData& data);
  void OnInit() {}

  std::string GetGardensJson() const { return gardens; }

  std::string currentGarden;
  int currnetBackgroundIndex = 0;

 private:
  std::string gardens;
};
