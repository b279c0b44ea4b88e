#pragma once

#include <vector>

#include "engine/Action.h"
#include "engine/App.h"

// What travels on the bus below.
struct BusEvent {
  virtual ~BusEvent() = default;
};

// A second way to tell others, for code alone: everybody who listens hears every event.
class GameEventsManager {
 public:
  static std::vector<Callback<const BusEvent&>>& listeners() {
    return App::State<std::vector<Callback<const BusEvent&>>>();
  }
  static void Propagate(const BusEvent& ev) {
    for (const auto& listener : std::vector(listeners())) listener(ev);
  }
};
