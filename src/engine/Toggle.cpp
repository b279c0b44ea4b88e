/*
 * Keeps a switch and its two looks in step: a click flips the state, Show follows, then the
 * bindings and last the listener are called.
 */
#include "engine/Toggle.h"

DESCRIBE(Toggle, on, onLook, offLook, changed, SetOn)
OPTIONAL(Toggle, onLook, offLook)

void Toggle::OnCreate() { Show(); }

void Toggle::SetOn(bool to) {
  if (on == to) return;
  on = to;
  Show();
  // Copied like the bindings, since a binding may replace the listener or remove this toggle.
  const Callback<bool> listener = listener_;
  for (const Binding& binding : std::vector(changed)) binding();
  listener(to);
}

void Toggle::SetListener(Callback<bool> newListener) { listener_ = std::move(newListener); }

void Toggle::OnPointerClick(const Pointer&) {
  if (IsInteractable()) SetOn(!on);
}

void Toggle::Show() {
  if (onLook) onLook->SetActive(on);
  if (offLook) offLook->SetActive(!on);
}
