/*
 * Switches components on and off, ends their routines and builds their names.
 */
#include "engine/Component.h"

#include "engine/Routine.h"
#include "engine/SceneObject.h"

DESCRIBE(Component, enabled)

std::string Component::Name() const {
  const std::string own(GetType().name);
  return object_ ? object_->Name() + ":" + own : own;
}

void Component::SetEnabled(bool on) {
  if (enabled == on) return;
  enabled = on;
  // Until its object is awake, only the flag changes.
  if (!Alive() || !object_->awake_) return;
  if (on) {
    object_->WakeComponent(*this);
  } else if (running_) {
    // Cleared first, so IsRunning is already false within OnDisable.
    running_ = false;
    Guarded(*this, [this] { OnDisable(); });
  }
}

void Component::StopRoutines() {
  App::State<Routines>().End(*this);
  App::State<Routines>().DropEnded();
}
