#pragma once

#include <string>

// Who plays, as it was stored at the last login.
class PlayerId {
 public:
  static std::string GetId();    // "0" before the first login
  static std::string GetName();  // an avatar may follow behind an at sign
  static bool GetPlayerChangedName();
  static std::string GetPlayerFacebookName();

  // The character whose picture stands for the player: the one named behind the at sign.
  static std::string GetPlayerCharacter();
};

// How often the game was started on this device.
class PlayerSession {
 public:
  static int GetSessionNo();
  static void IncrementSessionNo();
};
