#pragma once

#include <string>

#include "framework/Manager.h"

// Links that open the game: "solitaire://…". Each acts once, as soon as the player's data are
// there, also when the game has to start anew before. Any program can open one, so they only ever
// ask.
class DeepLinkManager : public Manager {
  COMPONENT(DeepLinkManager, Manager)

 public:
  static constexpr const char* scheme = "solitaire://";

  void Init() override {}

  // From outside: the game was started with it, or runs and is handed one.
  static void SaveDeeplink(const std::string& url);

 private:
  void ProcessDeeplink();

  bool isPlayerHere = false;
};
