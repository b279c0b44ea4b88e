#pragma once

#include <string>
#include <vector>

#include "engine/Action.h"

class Button;
class NetworkManager;

// How screens wire their buttons: each click sounds, and is counted for the server.
class ButtonExtension {
 public:
  static void AddClickListener(Ref<Button> button, Action action, bool clearListeners = false);
  static void RemoveAllListeners(Ref<Button> button);

  static void AddToClickedButtons(const std::string& buttonName);

  // With checkBuffer: sends a full batch and forgets it. Without: whatever there is, for the end.
  static void SendButtons(NetworkManager& networkManager, bool checkBuffer);
};
