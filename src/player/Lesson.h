#pragma once

#include <string>

#include "engine/Content.h"

// A tutorial, as the card game knows it: what it explains stays hidden until its time has come.
class Lesson : public Asset {
  COMPONENT(Lesson, Asset)

 public:
  virtual bool isDone() const = 0;
  virtual std::string ConnectedLevel() const = 0;  // in which the player gets it; "": in any
};
