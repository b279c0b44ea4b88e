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
  void OnPointerEnter(const Pointer&) override;
  void OnPointerExit(const Pointer&) override;

 protected:
  void LateUpdate() override;
  void OnDisable() override;
  bool IsHeld() const { return held_ > 0; }

  float pressedScale = 0.95f;  // of its whole object, while a finger holds it; 1: it stays

 private:
  int held_ = 0, over_ = 0;  // fingers
  float press_ = 0;          // 0 to 1, on its way
};
