#pragma once

#include <initializer_list>
#include <vector>

#include "engine/Ease.h"

class Reader;
class Writer;

// A value drawn over time. Content writes it as a list of keys, [time, value] each:
//
//   "curve": [[0, 0], [0.3, 1.1], [1, 1]]
//
// It runs softly through its keys, never beyond two neighbours, and rests at the first, the last
// and every turning point. A third entry names an ease for the stretch that leads to the key:
// [1, 1, "linear"]. Two more numbers are the slopes into and out of it: [0.5, 1, 0, 2].
class Curve {
 public:
  struct Key {
    float time = 0, value = 0;
    TweenEaseType ease = TweenEaseType::notUsed;
    float slopeIn = 0, slopeOut = 0;  // value per time
    bool hasSlopes = false;           // given; otherwise they are found from the neighbours
  };

  Curve() = default;
  Curve(std::vector<Key> keys);
  Curve(std::initializer_list<Key> keys) : Curve(std::vector<Key>(keys)) {}

  float At(float time) const;  // outside, the nearest key's value; without any key, the time itself
  float Length() const { return keys_.empty() ? 0 : keys_.back().time; }
  const std::vector<Key>& Keys() const { return keys_; }
  bool IsEmpty() const { return keys_.empty(); }

 private:
  std::vector<Key> keys_;
};
void Read(Reader&, Curve&);
void Write(Writer&, const Curve&);
