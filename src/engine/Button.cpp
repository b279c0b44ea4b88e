/*
 * Runs what a click does, first the bindings of content and then the listeners of code, each in
 * the order of its list.
 */
#include "engine/Button.h"

DESCRIBE(Button, click, Press)

void Button::SetListener(Action listener) { listeners_ = {std::move(listener)}; }
void Button::AddListener(Action listener) { listeners_.push_back(std::move(listener)); }
void Button::ClearListeners() { listeners_.clear(); }

void Button::Press() {
  if (!IsInteractable()) return;
  // A listener may change the lists, or destroy the button.
  const std::vector<Binding> bindings = click;
  const std::vector<Action> listeners = listeners_;
  // A listener added during these loops is first called by the next press.
  for (const Binding& binding : bindings) binding();
  for (const Action& listener : listeners) listener();
}
