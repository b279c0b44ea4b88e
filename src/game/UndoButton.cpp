/*
 * Plays the undo button in and out through its animator and accepts presses only while it is meant
 * to be seen. Both methods look at the animator's state first, so a repeated call changes nothing.
 */
#include "game/UndoButton.h"

#include <algorithm>

#include "engine/Animator.h"
#include "engine/Button.h"

DESCRIBE(UndoButton, animator, button)

static bool IsIn(const Animator& animator, std::initializer_list<std::string_view> states) {
  return std::ranges::find(states, animator.State().name) != states.end();
}

void UndoButton::Show() {
  if (IsIn(*animator, {"Show", "Pressed", "Highlighted"})) return;
  // A trigger stays set until it is used; a leftover "Hide" would send the button away again right
  // after it came.
  animator->ResetTrigger("Hide");
  animator->Trigger("Show");
  button->interactable = true;
}

void UndoButton::Hide() {
  if (IsIn(*animator, {"Hide", "HideOnStart"})) return;
  animator->ResetTrigger("Show");
  animator->Trigger("Hide");
  button->interactable = false;
}
