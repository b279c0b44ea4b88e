#pragma once

#include <string>

#include "engine/Ref.h"

class Picture;

// Who plays, as it was stored at the last login.
class PlayerId {
 public:
  static std::string GetId();           // "0" before the first login
  static std::string GetName();         // an avatar may follow behind an at sign
  static std::string GetDisplayName();  // without it
  static bool GetPlayerChangedName();
  static std::string GetPlayerFacebookName();

  // What this device alone knows of his way through the game: for who begins anew, or is somebody
  // else from now on.
  static void ForgetProgress();

  // The character whose picture stands for the player: the one named behind the at sign.
  static std::string GetPlayerCharacter();
  static Ref<Picture> GetPlayerSprite();

  // The small picture of any character, as lists of players show it; Ace's for one that has none.
  static Ref<Picture> GetSprite(const std::string& character);
};

// How often the game was started on this device.
class PlayerSession {
 public:
  static int GetSessionNo();
  static void IncrementSessionNo();
};
