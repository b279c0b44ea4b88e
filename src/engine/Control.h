#pragma once

#include "engine/Graphic.h"
#include "engine/PointerEvents.h"

// What buttons, switches, sliders and fields have in common: they can be switched off, and they
// answer a finger at once by how they look.
class Control : public DrawScope, public PointerEvents {
  COMPONENT(Control, DrawScope)

 public:
  bool interactable = true;
  bool IsInteractable() const;  // with all canvas groups above it

  void BeginDraw(DrawList& list) override;
  void OnPointerDown(const Pointer&) override;
  void OnPointerUp(const Pointer&) override;

 protected:
  void OnDisable() override;

 private:
  float Press() const;  // how deep it is pressed: 1 is fully, and it swings a little when let go

  float pressedScale = 0.94f;  // how small it becomes; nothing but its look changes
  int fingers_ = 0;            // that hold it
  double changedAt_ = -100;    // real time of the last press or release
  float pressThen_ = 0;
};
