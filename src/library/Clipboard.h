#pragma once

#include <string>

// What the player has copied, also in other programs.
class Clipboard {
 public:
  static std::string clipBoard();
  static void SetClipBoard(const std::string& text);
};
