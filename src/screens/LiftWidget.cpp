/*
 * Moves a widget below another parent and returns a Hold that undoes this, unless the widget or
 * its former parent is gone by then.
 */
#include "screens/LiftWidget.h"

#include "engine/SceneObject.h"

Hold LiftWidget(SceneObject& widget, SceneObject& parent) {
  // Place and scale are captured before the move, because KeepWorld may change both.
  const auto putBack = [lifted = Ref(widget), former = Ref(widget.Parent()),
                           place = widget.position, scale = widget.scale](const void*) {
    if (!lifted || !former) return;
    lifted->SetParent(&*former);
    lifted->position = place;
    lifted->scale = scale;
  };
  widget.SetParent(&parent, SceneObject::Placement::KeepWorld);
  return Hold(&widget, putBack);
}
