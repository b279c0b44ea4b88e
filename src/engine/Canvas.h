#pragma once

#include <optional>
#include <string>

#include "engine/Graphic.h"
#include "engine/Widget.h"

// What widgets lie on. One rule holds for all canvases: a canvas stands in the world, square before
// its camera, and fills what that camera shows. So a widget's WorldPosition is where the player
// sees it, a coin flies from a widget to a card or to a widget of another canvas without any
// conversion, and a camera turns the place into pixels and back.
//
// A canvas unit is an art unit: a picture of 90 x 126 has that size here, whatever the screen. The
// object's place, scale and size belong to the canvas, which keeps them right when the screen or
// the camera changes. An overlay canvas differs in one thing: it is drawn above all cameras, so no
// effect of theirs touches it.
class Canvas : public DrawGroup {
  COMPONENT(Canvas, DrawGroup)

 public:
  enum class Mode { Overlay, Camera };

  // The canvas with this name. If there is none, an overlay of 1280 x 1024 is made for it.
  static Canvas& Named(const std::string& name);

  void SetMode(Mode to);
  bool IsOverlay() const { return mode == Mode::Overlay; }
  void SetCamera(Ref<Camera> to);  // null: the main camera
  void SetReferenceSize(Vec2 units);
  void SetMatch(float to);
  Vec2 ReferenceSize() const { return referenceSize; }

  Vec2 Size() const { return Get<Widget>().Size(); }  // in its own units
  float PixelsPerUnit() const;                        // screen pixels
  Vec3 ToWorld(Vec2 screenPoint) const;               // the place on this canvas under a pixel
  Vec2 ToScreen(Vec3 world) const;                    // the pixel over a place

  void Fit();  // to the screen and the camera of this moment; done at the start of each step

 private:
  Camera& Viewer() const;
  void OnAttach() override;
  void OnEnable() override { Fit(); }
  void Update() override { Fit(); }
  void LateUpdate() override { Fit(); }

  Mode mode = Mode::Camera;
  Vec2 referenceSize{1280, 720};
  // On a screen of another shape: 0 keeps the reference's width, 1 its height. Without a value the
  // whole reference area stays visible, and there is more beside it.
  std::optional<float> match;
  float distance = 0;  // from the camera, in world units; 0: just behind its near end
};
NAMES(Canvas::Mode, Overlay, Camera)
