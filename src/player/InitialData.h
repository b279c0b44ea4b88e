#pragma once

#include "framework/GameEvent.h"
#include "protocol/MessageTypes.h"

// Raised once a start, when the server has told where the player stands. Whoever keeps a part of it
// takes that part, in the order of content/templates/managers/InitialData.json.
class InitialData : public GameEvent {
  COMPONENT(InitialData, GameEvent)

 public:
  void Raise(const messages::InitResponse& answer);
  const messages::InitResponse& operator*() const { return *answer; }  // while it is raised
  const messages::InitResponse* operator->() const { return answer; }

 private:
  const messages::InitResponse* answer = nullptr;
};
