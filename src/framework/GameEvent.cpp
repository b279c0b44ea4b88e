/*
 * Passes a raised event to its registered listeners, and lets a listener component turn it into
 * the operations it is bound to. The component is registered from OnEnable to OnDisable, and both
 * use Event without a check, so it must be assigned.
 */
#include "framework/GameEvent.h"

#include <algorithm>
#include <stdexcept>

DESCRIBE(GameEvent)
DESCRIBE(GameEventListener, Event, Response)

void GameEvent::Raise() {
  // Listeners may come and go meanwhile: each that is still there is called once, new ones are not.
  const std::vector<Ref<IGameEventListener>> heard = listeners;
  for (size_t i = heard.size(); i-- > 0;) {
    // Looks in the live list, since a listener called earlier in this loop may have unregistered
    // this one.
    const bool stillListens = std::ranges::find(listeners, heard[i]) != listeners.end();
    if (heard[i] && stillListens) {
      Guarded(*heard[i].GetObject(), [&] { heard[i]->OnEventRaised(*this); });
    }
  }
  // Dead references go only now; the loop above skips them.
  std::erase_if(listeners, [](const Ref<IGameEventListener>& listener) { return !listener; });
}

void GameEvent::RegisterListener(Ref<IGameEventListener> listener) {
  // Registering twice keeps the first place and still gives one call per raise.
  if (std::ranges::find(listeners, listener) == listeners.end()) listeners.push_back(listener);
}

void GameEvent::UnregisterListener(Ref<IGameEventListener> listener) {
  std::erase(listeners, listener);
}

void GameEventListener::OnEnable() { Event->RegisterListener(this); }
void GameEventListener::OnDisable() { Event->UnregisterListener(this); }

void GameEventListener::OnEventRaised(GameEvent& sender) {
  for (const Binding& response : Response) response(&sender);
}

void GameEventListener::Validate() const {
  if (!Event) throw std::runtime_error("Event is not assigned");
  if (Response.empty()) throw std::runtime_error("Response is not assigned");
  for (const Binding& response : Response) {
    // A binding must accept this event's type, as OnEventRaised passes the event itself as the
    // sender.
    if (response.Accepts(Event->GetType())) continue;
    throw std::runtime_error(response.Text() + " can't be called by " + Event->name);
  }
}
