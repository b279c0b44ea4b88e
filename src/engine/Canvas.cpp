#include "engine/Canvas.h"

#include <algorithm>
#include <cmath>

#include "engine/App.h"
#include "engine/Camera.h"
#include "engine/Scenes.h"

DESCRIBE(Canvas, mode, referenceSize, screenMatch, match, distance)

namespace {

// Overlay canvases have a camera of their own: it sees what the main camera sees, and draws after
// all others. It also stands in where there is no main camera.
class Canvases {
 public:
  std::map<std::string, Ref<Canvas>> named;

  Camera* Main() {
    if (!main_ || !main_->Owner().IsActive()) {
      const SceneObject* object = FindTagged("MainCamera");
      main_ = object ? object->Find<Camera>() : nullptr;
    }
    return main_.Get();
  }

  Camera& Overlay() {
    if (!overlay_) {
      SceneObject& object = SceneObject::Create("Overlay Camera", &WorldRoot());
      object.position = {0, 0, -10};
      overlay_ = object.Add<Camera>();
      overlay_->layers.clear();
      overlay_->order = 1000;
    }
    if (const Camera* main = Main()) {
      overlay_->Owner().position = main->Owner().WorldPosition();
      overlay_->Owner().rotation = main->Owner().WorldRotation();
      overlay_->orthographic = main->orthographic;
      overlay_->orthographicSize = main->orthographicSize;
      overlay_->fieldOfView = main->fieldOfView;
      overlay_->nearest = main->nearest;
      overlay_->farthest = main->farthest;
    }
    return *overlay_;
  }

 private:
  Ref<Camera> main_, overlay_;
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
    known->screenMatch = ScreenMatch::Expand;
    known->Fit();
  }
  return *known;
}

// ---- Its place

void Canvas::OnAttach() {
  if (!Find<Widget>()) Owner().Add<Widget>();
  Fit();
}

Camera& Canvas::Viewer() const {
  Canvases& canvases = App::State<Canvases>();
  if (mode == Mode::Overlay) return canvases.Overlay();
  if (camera) return *camera;
  Camera* main = canvases.Main();
  return main ? *main : canvases.Overlay();
}

float Canvas::PixelsPerUnit() const {
  const Vec2 fits = Viewer().PixelSize() / referenceSize;
  if (screenMatch == ScreenMatch::Expand) return std::min(fits.x, fits.y);
  return std::pow(fits.x, 1 - match) * std::pow(fits.y, match);
}

void Canvas::Fit() {
  Camera& viewer = Viewer();
  if (mode == Mode::Overlay) camera = viewer;
  const float depth = distance > 0 ? distance : viewer.nearest * 1.01f;
  const Rect view = viewer.ViewAt(depth);
  const Vec2 size = viewer.PixelSize() / PixelsPerUnit();

  SceneObject& object = Owner();
  object.SetWorldPosition(viewer.Owner().ToWorld(Vec3(view.Center(), depth)));
  object.SetWorldRotation(viewer.Owner().WorldRotation());
  object.scale = Vec3(view.height / size.y);
  Widget& widget = Get<Widget>();
  if (widget.Size() != size) widget.SetSize(size);
}

void Canvas::SetMode(Mode to) {
  if (mode == to) return;
  mode = to;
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
  screenMatch = ScreenMatch::WidthOrHeight;
  match = to;
  Fit();
}

// ---- Pixels

Vec3 Canvas::ToWorld(Vec2 screenPoint) const {
  const Camera& viewer = Viewer();
  return viewer.ScreenToWorld(screenPoint, viewer.DepthOf(Owner().WorldPosition()));
}

Vec2 Canvas::ToCanvas(Vec2 screenPoint) const { return Owner().ToLocal(ToWorld(screenPoint)); }
