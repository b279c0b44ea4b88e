#pragma once

#include <memory>

// What is taken for a while: an input lock, a flight in the air, a busy flag. It is given back when
// the last copy goes, wherever that was kept: in a tween, a routine, a callback or a screen.
using Hold = std::shared_ptr<const void>;

// Hands out holds and knows how many are out.
class HoldCounter {
 public:
  Hold Take() const { return std::make_shared<std::shared_ptr<char>>(anchor_); }
  int Count() const { return static_cast<int>(anchor_.use_count()) - 1; }
  bool IsFree() const { return Count() == 0; }

 private:
  std::shared_ptr<char> anchor_ = std::make_shared<char>();
};
