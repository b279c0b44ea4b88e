/*
 * Keeps a canvas square before its camera and as large as what that camera shows. The setters
 * change a field and call Fit, which takes the camera from Viewer and the scale of a unit from
 * PixelsPerUnit, then writes place, rotation, scale and widget size. The canvases known by name
 * and the main camera are shared through the App's state.
 */
#include "engine/Canvas.h"

#include <algorithm>
#include <cmath>

#include "engine/App.h"
#include "engine/Camera.h"
#include "engine/Scenes.h"

DESCRIBE(Canvas, mode, referenceSize, match, distance)

namespace {

class Canvases {
 public:
  std::map<std::string, Ref<Canvas>> named;

  // Where there is none, canvases stand before one that never draws, at the usual place.
  Camera& MainCamera() {
    // When the known camera is inactive and no object has the tag, the known one stays in use.
    if (!camera_ || !camera_->Owner().IsActive()) {
      const SceneObject* object = FindTagged("MainCamera");
      if (object) camera_ = object->Get<Camera>();
    }
    if (!camera_) {
      SceneObject& object = SceneObject::Create("No Camera", &WorldRoot());
      object.SetActive(false);
      object.position = {0, 0, -10};
      camera_ = object.Add<Camera>();
    }
    return *camera_;
  }

 private:
  Ref<Camera> camera_;
};

}  // namespace

Canvas& Canvas::Named(const std::string& name) {
  Ref<Canvas>& known = App::State<Canvases>().named[name];
  if (known) return *known;

  const SceneObject* object = FindObject(name, true);
  known = object ? object->Find<Canvas>() : nullptr;
  if (!known) {
    known = SceneObject::Create("Canvas").Add<Canvas>();
    known->mode = Mode::Overlay;
    known->referenceSize = {1280, 1024};
    known->Fit();
  }
  return *known;
}

// ---- Its place

void Canvas::OnAttach() {
  // Fit sets the widget's size, so there must be one before it runs.
  if (!Find<Widget>()) Owner().Add<Widget>();
  Fit();
}

Camera& Canvas::Viewer() const {
  return camera && !IsOverlay() ? *camera : App::State<Canvases>().MainCamera();
}

float Canvas::PixelsPerUnit() const {
  // With 1280 x 720 as reference, a screen of 1600 x 720 fits 1.25 and 1 times. Without a match
  // the smaller counts, 1; a match of 0 gives 1.25, and 0.5 gives about 1.12.
  const Vec2 fits = Viewer().PixelSize() / referenceSize;
  if (!match) return std::min(fits.x, fits.y);
  return std::pow(fits.x, 1 - *match) * std::pow(fits.y, *match);
}

void Canvas::Fit() {
  Camera& viewer = Viewer();
  aboveCameras = IsOverlay();
  const float depth = distance > 0 ? distance : viewer.nearest * 1.01f;
  const Rect view = viewer.ViewAt(depth);
  const Vec2 size = viewer.PixelSize() / PixelsPerUnit();

  SceneObject& object = Owner();
  object.SetWorldPosition(viewer.Owner().ToWorld(Vec3(view.Center(), depth)));
  object.SetWorldRotation(viewer.Owner().WorldRotation());
  object.scale = Vec3(view.height / size.y);
  Widget& widget = Get<Widget>();
  // Fit runs in Update and LateUpdate alike, so a size that is the same isn't set again.
  if (widget.Size() != size) widget.SetSize(size);
}

void Canvas::SetMode(Mode to) {
  if (mode == to) return;
  mode = to;
  // Back in Camera mode, it begins with the main camera until SetCamera names another.
  camera = nullptr;
  Fit();
}

void Canvas::SetCamera(Ref<Camera> to) {
  mode = Mode::Camera;
  camera = to;
  Fit();
}

void Canvas::SetReferenceSize(Vec2 units) {
  referenceSize = units;
  Fit();
}

void Canvas::SetMatch(float to) {
  match = to;
  Fit();
}

// ---- Pixels

Vec2 Canvas::ToScreen(Vec3 world) const { return Viewer().WorldToScreen(world); }

Vec3 Canvas::ToWorld(Vec2 screenPoint) const {
  const Camera& viewer = Viewer();
  return viewer.ScreenToWorld(screenPoint, viewer.DepthOf(Owner().WorldPosition()));
}
