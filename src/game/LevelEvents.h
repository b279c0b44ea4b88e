#pragma once

#include <string>

#include "framework/GameEvent.h"

class BoardCard;
class Reward;

// The channels of a running level. Whoever raises one sets its fields just before.

class CardTakenGameEvent : public GameEvent {
  COMPONENT(CardTakenGameEvent, GameEvent)

 public:
  Ref<BoardCard> taken;
};

class CardUntakenGameEvent : public GameEvent {
  COMPONENT(CardUntakenGameEvent, GameEvent)

 public:
  Ref<BoardCard> untaken;
};

class RewardReceivedEvent : public GameEvent {
  COMPONENT(RewardReceivedEvent, GameEvent)

 public:
  Ref<Reward> received;
};

class RewardUnreceivedEvent : public GameEvent {
  COMPONENT(RewardUnreceivedEvent, GameEvent)

 public:
  Ref<Reward> unreceived;  // missing when the player had received it
  std::string unreceivedId;
};

class StarsObtainedEvent : public GameEvent {
  COMPONENT(StarsObtainedEvent, GameEvent)

 public:
  int stars = 0;   // of the level that was won
  int amount = 0;  // how many more than ever before; below 0 when it went better then
};
