#pragma once

#include <vector>

#include "engine/Content.h"

class GameEvent;

class IGameEventListener {
 public:
  virtual ~IGameEventListener() = default;
  virtual void OnEventRaised(GameEvent& sender) = 0;
};

// A channel between who notices something (a card was taken, a dialogue finished) and who reacts.
// Both refer to the same asset. Subclasses carry what happened; whoever raises them sets it just
// before.
class GameEvent : public Event {
  COMPONENT(GameEvent, Event)

 public:
  void Raise();  // who registered last hears it first
  void RegisterListener(Ref<IGameEventListener> listener);
  void UnregisterListener(Ref<IGameEventListener> listener);

 private:
  std::vector<Ref<IGameEventListener>> listeners;
};

// Calls operations that content names when a channel is raised, while it is enabled:
//   "GameEventListener": { "Event": "events/BoardCardTaken",
//     "Response": ["SleepyFrog.OnCardTaken"] }
class GameEventListener : public Component, public IGameEventListener {
  COMPONENT(GameEventListener, Component)

 public:
  void OnEventRaised(GameEvent& sender) override;

 private:
  void OnEnable() override;
  void OnDisable() override;
  void Validate() const override;

  Ref<GameEvent> Event;
  std::vector<Binding> Response;
};
