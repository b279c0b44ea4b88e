#pragma once

#include <string>

class Hash {
 public:
  // 32 digits. Letters outside ASCII count as question marks. It names things; it keeps no secret.
  static std::string CalculateMD5Hash(const std::string& input);
};
