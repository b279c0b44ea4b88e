/*
 * Turns the object tree into a picture, once a frame. Search flattens the tree into items, masks
 * and cameras; for each camera the items it sees are sorted and added to one draw list, which the
 * Gpu draws into a texture. Passes then swap a frame's two textures, so the result is whichever is
 * in its now. The list, the world and shownMasks are shared by all these steps: a list is begun
 * before each new picture, and the world's pointers into the tree hold only until the tree
 * changes, so it is collected anew.
 */
#include "engine/Renderer.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <tuple>

#include "engine/App.h"
#include "engine/Camera.h"
#include "engine/DrawList.h"
#include "engine/GlyphAtlas.h"
#include "engine/Gpu.h"
#include "engine/RenderPass.h"
#include "engine/Screen.h"
#include "engine/Sprite.h"
#include "engine/SpriteMask.h"
#include "engine/Window.h"

#ifdef __GLIBC__
#include <malloc.h>
#endif

namespace {

using Clock = std::chrono::steady_clock;

double SecondsSince(Clock::time_point start) {
  return std::chrono::duration<double>(Clock::now() - start).count();
}

// Adds the time until it goes.
class Stopwatch {
 public:
  explicit Stopwatch(double& seconds) : seconds(seconds) {}
  ~Stopwatch() { seconds += SecondsSince(start); }

 private:
  double& seconds;
  const Clock::time_point start = Clock::now();
};

struct DebugLine {
  Vec3 from, to;
  Color color;
  int frame;  // that it comes from
  double until;
};
struct DebugLines {
  std::vector<DebugLine> lines;
};

// One thing in the world: a graphic, or a group with all that lies below it.
struct Item {
  const SceneObject* object;
  Mat4 matrix;
  Graphic* graphic = nullptr;
  DrawGroup* group = nullptr;
  SortingLayer layer;
  int order;
};

// An item as one camera sees it. What comes first is drawn first.
struct Seen {
  const Item* item;
  float depth = 0;

  friend bool operator<(const Seen& a, const Seen& b) {
    // Within a layer and order the greater depth comes first: 5 before 2, since -5 < -2. Equal
    // ones are settled by their address in the world's items, which is the order of the tree, so
    // they don't swap places between frames.
    return std::tuple(a.item->layer, a.item->order, -a.depth, a.item) <
           std::tuple(b.item->layer, b.item->order, -b.depth, b.item);
  }
};

struct PlacedMask {
  const SpriteMask* mask;
  Mat4 matrix;
};

// What there is to be drawn in this frame.
struct World {
  std::vector<Item> items;  // in the order of the tree
  std::vector<PlacedMask> masks;
  std::vector<Camera*> cameras;  // in their own order

  void Collect(const SceneObject& root) {
    items.clear();
    masks.clear();
    cameras.clear();
    Visit(root, root.LocalMatrix(), false);
  }

 private:
  void Visit(const SceneObject& object, const Mat4& matrix, bool inGroup) {
    for (const auto& component : object.Components()) {
      const Type& type = component->GetType();
      // Groups are looked at before the test for running: one that is stopped ends the visit, and
      // nothing below it is collected, while any other stopped component is just skipped.
      if (type.Is(DrawGroup::type)) {
        auto& group = static_cast<DrawGroup&>(*component);
        if (!group.IsRunning()) return;
        // Such a group is drawn by the outer one, in AddTree. An item of its own would draw it
        // twice.
        if (inGroup && !group.sortsAlone) continue;
        items.push_back({.object = &object,
            .matrix = matrix,
            .group = &group,
            .layer = group.sortingLayer,
            .order = group.order});
        // From here on graphics belong to the group and are no items. The flag is passed by value,
        // so siblings of this object don't notice. Masks and cameras below are still collected.
        inGroup = true;
      } else if (!component->IsRunning()) {
        continue;
      } else if (type.Is(Graphic::type)) {
        if (inGroup) continue;
        auto& graphic = static_cast<Graphic&>(*component);
        items.push_back({.object = &object,
            .matrix = matrix,
            .graphic = &graphic,
            .layer = graphic.sortingLayer,
            .order = graphic.order});
      } else if (type.Is(SpriteMask::type)) {
        masks.push_back({static_cast<SpriteMask*>(component.get()), matrix});
      } else if (type.Is(Camera::type)) {
        auto* camera = static_cast<Camera*>(component.get());
        // Goes behind cameras of equal order, which keeps those in the order of the tree: a second
        // 0 put into 0, 1 lands between them.
        cameras.insert(
            std::ranges::upper_bound(cameras, camera->order, {}, &Camera::order), camera);
      }
    }
    for (const auto& child : object.Children()) {
      if (child->Alive() && child->IsActiveSelf()) {
        Visit(*child, matrix * child->LocalMatrix(), inGroup);
      }
    }
  }
};

bool SeesLayer(const Camera& camera, const SceneObject& object) {
  return std::ranges::find(camera.layers, object.layer) != camera.layers.end();
}

bool HasPasses(const Camera& camera) {
  return std::ranges::any_of(camera.Owner().Components(), [](const auto& component) {
    return component->IsRunning() && component->GetType().Is(RenderPass::type) &&
           !static_cast<const RenderPass&>(*component).IsNeutral();
  });
}

// A group inside another one is seen by the same camera.
const Camera* CameraOf(const DrawGroup& group) {
  // Starts at the group's own object, so its own camera wins over one named further up. Null means
  // that none is named, and the layers decide.
  for (const SceneObject* object = &group.Owner(); object; object = object->Parent()) {
    const auto* above = object->Find<DrawGroup>();
    if (above && above->camera) return above->camera.Get();
  }
  return nullptr;
}

bool Sees(const Camera& camera, const Item& item) {
  // A group with a named camera is seen by that one alone, whatever layers the cameras have.
  const Camera* own = item.group ? CameraOf(*item.group) : nullptr;
  return own ? own == &camera : SeesLayer(camera, *item.object);
}

}  // namespace

void DrawDebugLine(Vec3 from, Vec3 to, Color color, float seconds) {
  const App& app = App::Current();
  App::State<DebugLines>().lines.push_back({from, to, color, app.frame, app.realNow + seconds});
}

// ---- One frame

struct Renderer::Drawing {
  // A picture on its way through passes: each draws it anew into the other texture.
  struct Frame {
    std::shared_ptr<Texture> now, spare;
    Vec2 pixels;
  };

  void Search();
  void DrawIntoTarget(const Camera& camera);
  void DrawScreen(const std::vector<const Camera*>& cameras, Vec2 pixels);
  void DrawChanges(Color background);
  void DrawCamera(const Camera& camera, Frame& frame, bool clears);
  void DrawPasses(const Camera& camera, Frame& frame, std::shared_ptr<Texture> source = nullptr);
  void AddCamera(const Camera& camera, Vec2 pixels);
  void AddAboveCameras(Vec2 pixels);
  void AddItem(const Item& item);
  void AddGroup(const Item& item);
  void AddTree(const SceneObject& object, const Mat4& matrix, const DrawGroup* top);
  void AddGraphic(Graphic& graphic, const Mat4& matrix);
  void MaskSprite(const Graphic& graphic);
  void AddDebugLines(const Camera& camera);
  void BeginList();
  void SeeFrom(const Camera& camera, Vec2 pixels);
  void Fit(std::shared_ptr<Texture>& texture, Vec2 pixels);

  Gpu gpu;
  World world;
  DrawList list;
  std::vector<const SpriteMask*> shownMasks;  // those in the stencil
  Frame screen;
  std::shared_ptr<Texture> plain;  // what no pass has touched
  // What lies there.
  struct Shown {
    uint64_t texture = 0;  // its number
    Color background;
    std::vector<DrawnShape> shapes;
  };
  Shown shown;
  // Carries a picture unchanged from one texture to another.
  std::unique_ptr<Material> copy = Material::Of("Sprite");
  double searchSeconds = 0, passSeconds = 0;
};

void Renderer::Drawing::Search() {
  const Stopwatch stopwatch(searchSeconds);
  world.Collect(WorldRoot());
}

void Renderer::Drawing::Fit(std::shared_ptr<Texture>& texture, Vec2 pixels) {
  // Keeps a texture of the right size. Otherwise a new one takes its place, and nothing of the old
  // picture is carried over.
  if (texture && texture->Width() == pixels.x && texture->Height() == pixels.y) return;
  texture = Texture::Target(pixels.x, pixels.y);
}

void Renderer::Drawing::BeginList() {
  list.Begin();
  shownMasks.clear();
}

void Renderer::Drawing::SeeFrom(const Camera& camera, Vec2 pixels) {
  // Masks in the stencil were placed as the earlier camera saw them, so they go before the view
  // changes. Clearing shownMasks makes the next masked sprite set its own again.
  if (!shownMasks.empty()) list.SetSpriteMasks({});
  shownMasks.clear();
  list.SeeFrom({.projection = camera.ProjectionMatrix(pixels.x / pixels.y) * camera.ViewMatrix(),
      .facing = camera.Owner().WorldRotation(),
      .pixels = pixels});
}

void Renderer::Drawing::AddCamera(const Camera& camera, Vec2 pixels) {
  const Stopwatch stopwatch(searchSeconds);
  std::vector<Seen> seen;
  const Mat4 view = camera.ViewMatrix();
  for (const Item& item : world.items) {
    // These wait for AddAboveCameras, after all cameras and their passes.
    if (item.group && item.group->aboveCameras) continue;
    // Column 3 of the matrix is the object's origin, so a large object is sorted by that point and
    // not by its nearest edge.
    const float depth = (view * item.matrix[3]).z;
    // What a failed calculation has put nowhere can't be sorted.
    if (std::isfinite(depth) && Sees(camera, item)) seen.push_back({&item, depth});
  }
  std::sort(seen.begin(), seen.end());

  SeeFrom(camera, pixels);
  for (const Seen& next : seen) AddItem(*next.item);
  // Debug lines come last, on top of this camera's items, and count as being on the layer of the
  // root.
  if (SeesLayer(camera, WorldRoot())) AddDebugLines(camera);
}

void Renderer::Drawing::DrawCamera(const Camera& camera, Frame& frame, bool clears) {
  BeginList();
  AddCamera(camera, frame.pixels);
  gpu.Begin(frame.now);
  // Without clearing, the list is drawn over what earlier cameras have left in the frame.
  if (clears) {
    gpu.DrawAreas(list, {&everywhere, 1}, camera.background);
  } else {
    gpu.Draw(list);
  }
  DrawPasses(camera, frame);
}

// With a source, the frame begins as that picture, which stays as it is.
void Renderer::Drawing::DrawPasses(
    const Camera& camera, Frame& frame, std::shared_ptr<Texture> source) {
  const Stopwatch stopwatch(passSeconds);
  for (const auto& component : camera.Owner().Components()) {
    if (!component->IsRunning() || !component->GetType().Is(RenderPass::type)) continue;
    auto& pass = static_cast<RenderPass&>(*component);
    if (pass.IsNeutral()) continue;
    // Made only here, so a frame whose passes are all neutral needs no second texture.
    Fit(frame.spare, frame.pixels);
    Guarded(pass, [&] {
      // With a source P and textures A and B, the first pass reads P and writes B, the second
      // reads B and writes A. If a pass throws, the swap is left out and the next one gets the
      // same input.
      pass.Draw(source ? source : frame.now, frame.spare);
      std::swap(frame.now, frame.spare);
      source = nullptr;
    });
  }
  if (source) gpu.DrawThrough(*copy, source, frame.now);  // they have all failed
}

// Those that no pass touches: each is seen from its camera as if that one drew last.
void Renderer::Drawing::AddAboveCameras(Vec2 pixels) {
  const Stopwatch stopwatch(searchSeconds);
  std::vector<Seen> groups;
  for (const Item& item : world.items) {
    // The depth stays 0 for all of them, so layer, order and place in the tree decide.
    if (item.group && item.group->aboveCameras) groups.push_back({&item});
  }
  std::sort(groups.begin(), groups.end());
  for (const Seen& group : groups) {
    // The first camera on the screen that sees the group gives the view. A group that none sees is
    // left out.
    const auto camera = std::ranges::find_if(world.cameras,
        [&group](const Camera* camera) { return !camera->target && Sees(*camera, *group.item); });
    if (camera == world.cameras.end()) continue;
    SeeFrom(**camera, pixels);
    AddGroup(*group.item);
  }
}

void Renderer::Drawing::AddItem(const Item& item) {
  if (item.group) return AddGroup(item);
  MaskSprite(*item.graphic);
  AddGraphic(*item.graphic, item.matrix);
  // Back to none, since graphics inside groups are added without MaskSprite and would otherwise
  // inherit the masking of the sprite before them.
  list.SetMasking(DrawList::Masking::None);
}

void Renderer::Drawing::AddGraphic(Graphic& graphic, const Mat4& matrix) {
  list.matrix = matrix;
  list.color = graphic.color;
  list.material = graphic.material.Get();
  // The depth is noted so that whatever a graphic leaves open, for instance by throwing halfway,
  // is closed before the next one draws.
  const DrawList::Depth depth = list.GetDepth();
  Guarded(graphic, [&] { graphic.Draw(list); });
  list.ReturnTo(depth);
}

void Renderer::Drawing::MaskSprite(const Graphic& graphic) {
  if (!graphic.GetType().Is(Sprite::type)) return;
  const Sprite::Masking masking = static_cast<const Sprite&>(graphic).masking;
  if (masking == Sprite::Masking::None) return;

  std::vector<const SpriteMask*> masks;
  std::vector<DrawList::SpriteMaskPlace> places;
  for (const PlacedMask& placed : world.masks) {
    if (!placed.mask->picture || !placed.mask->Covers(graphic)) continue;
    masks.push_back(placed.mask);
    places.push_back({placed.mask->picture.Get(), placed.matrix});
  }
  // Neighbours in the drawing order that share the same masks share the stencil as well; it is set
  // again only when the masks differ.
  if (masks != shownMasks) list.SetSpriteMasks(places);
  shownMasks = std::move(masks);
  list.SetMasking(masking == Sprite::Masking::VisibleInside ? DrawList::Masking::Inside
                                                            : DrawList::Masking::Outside);
}

// ---- Groups

void Renderer::Drawing::AddGroup(const Item& item) {
  // What clips, masks or fades the objects above it counts for a group inside another one, too.
  std::vector<DrawScope*> scopes;
  // Collected from the nearest parent outwards. They are begun in reverse, the outermost first,
  // and ended as collected, so that they nest as in the tree.
  for (const SceneObject* object = item.object->Parent(); object; object = object->Parent()) {
    for (const auto& component : object->Components()) {
      if (component->IsRunning() && component->GetType().Is(DrawScope::type)) {
        scopes.push_back(static_cast<DrawScope*>(component.get()));
      }
    }
  }
  // The tint starts neutral, as the scopes above apply theirs anew; what an earlier group has left
  // must not fade this one.
  list.tint = {};
  for (auto scope = scopes.rbegin(); scope != scopes.rend(); ++scope) {
    list.matrix = (*scope)->Owner().WorldMatrix();
    Guarded(**scope, [&] { (*scope)->BeginDraw(list); });
  }
  AddTree(*item.object, item.matrix, item.group);
  for (DrawScope* scope : scopes) {
    list.matrix = scope->Owner().WorldMatrix();
    Guarded(*scope, [&] { scope->EndDraw(list); });
  }
  list.tint = {};
}

void Renderer::Drawing::AddTree(
    const SceneObject& object, const Mat4& matrix, const DrawGroup* top) {
  // Tint and depth are put back at the end, so what a scope does to this branch doesn't reach the
  // siblings.
  const Color tint = list.tint;
  const DrawList::Depth depth = list.GetDepth();
  std::vector<DrawScope*> scopes;
  for (const auto& component : object.Components()) {
    if (!component->GetType().Is(DrawScope::type)) continue;
    if (component->GetType().Is(DrawGroup::type)) {
      const auto& group = static_cast<DrawGroup&>(*component);
      // A nested group that sorts alone is an item itself and is drawn in its own turn. The scopes
      // are gathered before any is begun, so leaving here has nothing to undo.
      if (!group.IsRunning() || (&group != top && group.sortsAlone)) return;
    }
    if (component->IsRunning()) scopes.push_back(static_cast<DrawScope*>(component.get()));
  }
  Mat4 place = matrix;
  for (DrawScope* scope : scopes) {
    list.matrix = place;
    Guarded(*scope, [&] { scope->BeginDraw(list); });
    // A scope may change the matrix as it begins; the next scopes, the graphics and the children
    // all take over the changed one.
    place = list.matrix;
  }
  for (const auto& component : object.Components()) {
    if (component->IsRunning() && component->GetType().Is(Graphic::type)) {
      AddGraphic(static_cast<Graphic&>(*component), place);
    }
  }
  for (const auto& child : object.Children()) {
    if (child->Alive() && child->IsActiveSelf()) {
      AddTree(*child, place * child->LocalMatrix(), top);
    }
  }
  // The children are already drawn here, so the scopes have covered them too. The last one begun
  // is ended first.
  for (auto scope = scopes.rbegin(); scope != scopes.rend(); ++scope) {
    list.matrix = place;
    Guarded(**scope, [&] { (*scope)->EndDraw(list); });
  }
  list.ReturnTo(depth);
  list.tint = tint;
}

void Renderer::Drawing::AddDebugLines(const Camera& camera) {
  const App& app = App::Current();
  auto& lines = App::State<DebugLines>().lines;
  // Frames that nobody has drawn may have left some.
  std::erase_if(lines, [&app](const DebugLine& line) {
    // A line for zero seconds is out of date at once, yet must be seen. At frame 10 with 2 steps,
    // lines from frame 8 on are kept for drawing even if their time is up.
    return line.until <= app.realNow && line.frame < app.frame - app.stepsOfFrame;
  });
  if (lines.empty()) return;
  list.matrix = Mat4(1);
  list.material = nullptr;
  list.color = {};
  const float width = 2 * camera.ViewAt(1).height / camera.PixelSize().y;  // two pixels
  for (const DebugLine& line : lines) list.AddLine(line.from, line.to, width, line.color);
  std::erase_if(lines, [&app](const DebugLine& line) { return line.until <= app.realNow; });
}

// ---- All cameras

void Renderer::Drawing::DrawIntoTarget(const Camera& camera) {
  Frame frame{camera.target, nullptr, camera.PixelSize()};
  DrawCamera(camera, frame, true);
  // An odd number of passes that worked leaves the picture in the spare texture, and it is copied
  // back. After an even number it already lies in the target.
  if (frame.now != camera.target) gpu.DrawThrough(*copy, frame.now, camera.target);
}

void Renderer::Drawing::DrawScreen(const std::vector<const Camera*>& cameras, Vec2 pixels) {
  // All cameras up to the first one with passes share a picture.
  auto next = cameras.begin();
  bool hasPasses = false;
  BeginList();
  // Stops before a later camera that clears, since that one needs a fresh background; DrawCamera
  // gives it one below.
  while (next != cameras.end() && !hasPasses && !(next != cameras.begin() && (*next)->clears)) {
    AddCamera(**next, pixels);
    // Moves on after the camera just added, so next[-1] is the one whose passes are still to run.
    hasPasses = HasPasses(**next++);
  }
  // With three cameras of which the second has passes, the loop takes two, and the third is drawn
  // over the result of the passes. Only if nothing remains and no pass runs can the groups above
  // join the same list.
  const bool isAll = next == cameras.end() && !hasPasses;
  if (isAll) AddAboveCameras(pixels);
  Fit(plain, pixels);
  gpu.Begin(plain);
  // Without a camera the screen is black.
  DrawChanges(cameras.empty() ? Color{0, 0, 0, 1} : cameras[0]->background);
  if (isAll) {
    screen = {plain, nullptr, pixels};
    return;
  }

  // After a frame without passes, screen.now is plain itself. Passes must not write into it,
  // because DrawChanges counts on finding there exactly what it drew last.
  if (screen.now == plain) screen.now = nullptr;
  screen.pixels = pixels;
  Fit(screen.now, pixels);
  if (hasPasses) DrawPasses(*next[-1], screen, plain);
  for (; next != cameras.end(); ++next) DrawCamera(**next, screen, (*next)->clears);
  // The groups get a list of their own, drawn when the last pass is done, so no pass changes them.
  BeginList();
  AddAboveCameras(pixels);
  gpu.Begin(screen.now);
  gpu.Draw(list);
}

// Little moves from one frame to the next. What has stayed as it was is not drawn again.
void Renderer::Drawing::DrawChanges(Color background) {
  // The remembered shapes tell what lies in the texture only if it is the same texture on the same
  // background. After a change of size, for example, plain is a new one and everything is drawn.
  const bool isKnown = shown.texture == plain->number && shown.background == background;
  const auto areas =
      isKnown ? ChangedAreas(shown.shapes, list.Shapes()) : std::vector<Vec4>{everywhere};
  shown.texture = 0;  // if it fails, the next picture is drawn as a whole
  gpu.DrawAreas(list, areas, background);
  shown.texture = plain->number;
  shown.background = background;
  // Copied, since the list is begun anew for the next picture while these are still needed for
  // comparing in the next frame.
  shown.shapes.assign(list.Shapes().begin(), list.Shapes().end());
}

Renderer::Renderer(Window& window) : window_(window), drawing_(std::make_unique<Drawing>()) {
#ifdef __GLIBC__
  // What is as large as a picture goes back to the system at once. Else the gaps that pictures
  // leave behind would grow with each level.
  mallopt(M_MMAP_THRESHOLD, 1 << 17);
  // The sizes are 128 KiB above and 2 MiB here. Setting them also keeps glibc from raising the
  // first by itself when large blocks are freed.
  mallopt(M_TRIM_THRESHOLD, 2 << 20);  // but not what each frame needs anew
#endif
}
Renderer::~Renderer() = default;

void Renderer::Attach(App& app) {
  App::State<Screen>().renderer = this;
  App::State<Screen>().size = window_.PixelSize();
  // Holds both the renderer and the app without owning them, so both must live as long as this may
  // be called.
  app.draw = [this, &app] { Draw(app); };
}

void Renderer::Draw(App& app) {
  const Clock::time_point start = Clock::now();
  Drawing& drawing = *drawing_;
  // The stopwatches only add, so each frame starts them from zero.
  drawing.searchSeconds = drawing.passSeconds = 0;
  Gpu& gpu = drawing.gpu;
  gpu.BeginFrame(::Picture::ContentTextures());
  App::State<GlyphAtlas>().BeginFrame();
  drawing.Search();

  std::vector<const Camera*> onScreen;
  // Cameras with a target go first, so whatever shows their textures on the screen has the picture
  // of this frame.
  for (const Camera* camera : drawing.world.cameras) {
    if (camera->target) {
      drawing.DrawIntoTarget(*camera);
    } else {
      onScreen.push_back(camera);
    }
  }
  drawing.DrawScreen(onScreen, window_.PixelSize());
  // A hidden window gets no picture, but the frame is drawn all the same and can be read by
  // Picture.
  if (!window_.IsHidden()) gpu.Show(drawing.screen.now);
  gpu.EndFrame();
  // The time for drawing is what remains: of 10 ms, with 2 for searching and 3 for passes, it is
  // 5.
  figures = {.drawCalls = gpu.drawCalls,
      .triangles = gpu.triangles,
      .searchSeconds = drawing.searchSeconds,
      .drawSeconds = SecondsSince(start) - drawing.searchSeconds - drawing.passSeconds,
      .passSeconds = drawing.passSeconds};
}

std::string Renderer::GpuName() const { return drawing_->gpu.Name(); }
int Renderer::GpuVersion() const { return drawing_->gpu.Version(); }

Pixels Renderer::Picture() {
  // Reads what the last Draw has left, with passes and the groups above, so a frame must have been
  // drawn before.
  drawing_->gpu.Begin(drawing_->screen.now);
  return drawing_->gpu.Read();
}

Pixels Renderer::Photograph(const Camera& camera, int width, int height) {
  // Searches again, as the tree may have changed since the last frame. The picture goes into a
  // texture of its own, so the one on the screen and what DrawChanges remembers stay as they are.
  // Groups above the cameras are not in it.
  drawing_->Search();
  Drawing::Frame frame{Texture::Target(width, height), nullptr, {width, height}};
  drawing_->DrawCamera(camera, frame, true);
  // The passes may have swapped the textures, so the frame is asked which one holds the result.
  drawing_->gpu.Begin(frame.now);
  return drawing_->gpu.Read();
}

void Renderer::DrawThrough(const Material& material, const std::shared_ptr<Texture>& from,
    const std::shared_ptr<Texture>& to) {
  drawing_->gpu.DrawThrough(material, from, to);
}
