/*
 * Keeps the tree of scene objects: parents own their children and components, and places are
 * stored relative to the parent. An object is awake while it and all above it are switched on in a
 * living tree; waking and sleeping run down from the object to its components and then its
 * children, calling their hooks. These hooks may change the tree at once, so loops go by index,
 * and flags are set before a hook is called. Destroying first lets the whole tree take its last
 * steps, then ends its lives, and leaves the memory to the App.
 */
#include "engine/SceneObject.h"

#include <algorithm>
#include <utility>

#include "engine/App.h"
#include "engine/Routine.h"
#include "engine/Scenes.h"
#include "engine/Timer.h"
#include "engine/Tween.h"
#include "engine/TypeName.h"

const Type SceneObject::type("SceneObject", &Object::type, {});

SceneObject::~SceneObject() = default;

SceneObject& SceneObject::Create(std::string name, SceneObject* parent) {
  // Without a parent it goes to the root of the active scene.
  SceneObject& home = parent ? *parent : App::State<Scenes>().ActiveRoot();
  SceneObject& object = home.Adopt(std::make_unique<SceneObject>(std::move(name)));
  // Under a home that sleeps it stays asleep until that one wakes. The home is told last, when the
  // child is ready.
  if (home.awake_) object.Wake();
  home.TellChildrenChanged();
  return object;
}

SceneObject& SceneObject::Instantiate(SceneObject* parent) const {
  SceneObject& home = parent ? *parent : App::State<Scenes>().ActiveRoot();
  SceneObject& object = home.Adopt(CopyTree());
  // The copy is complete, fields included, before any hook of its components runs.
  object.TellAttached();
  if (home.awake_) object.Wake();
  home.TellChildrenChanged();
  return object;
}

// ---- Copies

std::unique_ptr<SceneObject> SceneObject::CopyTree() const {
  // The whole shape comes first and each part is linked to its copy. When fields are copied after
  // that, a reference to a part further on in the tree already has a copy to go to. The links
  // serve this one copy and are then dropped.
  auto copy = CopyShape(*this);
  CopyTreeFields(*this, *copy);
  UnlinkCopies();
  return copy;
}

std::unique_ptr<SceneObject> SceneObject::CopyShape(const SceneObject& from) {
  auto to = std::make_unique<SceneObject>(from.name);
  to->tag = from.tag;
  to->layer = from.layer;
  to->active_ = from.active_;
  to->position = from.position;
  to->rotation = from.rotation;
  to->scale = from.scale;
  AnyRef::LinkCopy(from, *to);

  to->components_.reserve(from.components_.size());
  for (const auto& component : from.components_) {
    // What has ended isn't copied. CopyTreeFields and UnlinkCopies must pass over the same parts.
    if (!component->Alive()) continue;
    auto& copy = to->components_.emplace_back(static_cast<Component*>(component->GetType().make()));
    copy->object_ = to.get();
    AnyRef::LinkCopy(*component, *copy);
  }

  to->children_.reserve(from.children_.size());
  for (const auto& child : from.children_) {
    if (!child->Alive()) continue;
    to->children_.push_back(CopyShape(*child));
    to->children_.back()->parent_ = to.get();
  }
  return to;
}

void SceneObject::CopyTreeFields(const SceneObject& from, SceneObject& to) {
  // Counts the copies, which have no gaps: of three components whose second has ended, the third
  // belongs to copy number 1.
  size_t next = 0;
  for (const auto& component : from.components_) {
    if (!component->Alive()) continue;
    CopyFields(static_cast<const Object*>(component.get()),
        static_cast<Object*>(to.components_[next++].get()), component->GetType());
  }
  next = 0;
  for (const auto& child : from.children_) {
    if (child->Alive()) CopyTreeFields(*child, *to.children_[next++]);
  }
}

void SceneObject::UnlinkCopies() const {
  if (!Alive()) return;
  AnyRef::UnlinkCopy(*this);
  for (const auto& component : components_) {
    if (component->Alive()) AnyRef::UnlinkCopy(*component);
  }
  for (const auto& child : children_) child->UnlinkCopies();
}

// ---- The tree

// What belongs to parts that have ended lets go of all that it holds.
static void DropWhatEnded() {
  App::State<Routines>().DropEnded();
  App::State<Tweens>().DropMissing();
  App::State<Timers>().DropMissing();
}

// Only hangs it in. Telling components and waking are left to the caller, who may have more to
// prepare.
SceneObject& SceneObject::Adopt(std::unique_ptr<SceneObject> child) {
  child->parent_ = this;
  children_.push_back(std::move(child));
  return *children_.back();
}

// Needs a parent. The caller now owns the object, and it is destroyed if the result is dropped.
std::unique_ptr<SceneObject> SceneObject::Leave() {
  auto& siblings = parent_->children_;
  const auto self = std::ranges::find(siblings, this, &std::unique_ptr<SceneObject>::get);
  // Taken out before the erase, which would otherwise destroy this very object.
  std::unique_ptr<SceneObject> object = std::move(*self);
  siblings.erase(self);
  parent_ = nullptr;
  return object;
}

void SceneObject::SetParent(SceneObject* parent, Placement placement) {
  SceneObject& home = parent ? *parent : App::State<Scenes>().ActiveRoot();
  if (&home == parent_ || ending_) return;
  // IsBelow counts the object itself too, so it can't become its own parent either.
  if (home.IsBelow(*this)) {
    throw std::logic_error(name + " can't move below itself, to " + home.name);
  }
  for (const SceneObject* above = &home; above; above = above->parent_) {
    if (above->ending_) return Destroy();  // as all that stands there
  }

  // Read before the move, while the former parents still count.
  const Vec3 worldPosition = WorldPosition();
  const Quat worldRotation = WorldRotation();
  const Vec3 worldScale = WorldScale();

  SceneObject& formerHome = *parent_;
  home.Adopt(Leave());
  TellAttached();  // where a widget takes its place on the new parent
  if (placement == Placement::KeepWorld) {
    SetWorldPosition(worldPosition);
    SetWorldRotation(worldRotation);
    // Axis by axis: a world scale of 2 under a home of scale 4 becomes 0.5.
    scale = worldScale / home.WorldScale();
  }

  // Hooks run only if the move changes whether it is awake. From one awake home to another it
  // isn't switched off and on, and its routines go on.
  if (awake_ && !home.awake_) {
    Sleep();
    App::State<Routines>().DropEnded();
  }
  if (!awake_ && home.awake_) Wake();
  formerHome.TellChildrenChanged();
  home.TellChildrenChanged();
}

void SceneObject::KeepAcrossScenes() { SetParent(&WorldRoot(), Placement::KeepWorld); }

std::string SceneObject::Name() const {
  // A parent that is awake and has none above it is the world, which is left out of the name. A
  // sleeping one without a parent is the top of a separate tree and is named, as in "Chest/Lid".
  const bool isBelowOther = parent_ && (parent_->parent_ || !parent_->awake_);  // than the world
  const std::string above = isBelowOther ? parent_->Name() : "";
  return above.empty() ? name : above + "/" + name;
}

// Needs a parent. Ended siblings that are still in the list count too.
int SceneObject::SiblingIndex() const {
  const auto& siblings = parent_->children_;
  const auto self = std::ranges::find(siblings, this, &std::unique_ptr<SceneObject>::get);
  return static_cast<int>(self - siblings.begin());
}

void SceneObject::SetSiblingIndex(int index) {
  auto& siblings = parent_->children_;
  const auto from = siblings.begin() + SiblingIndex();
  // An index out of range means the nearest end: -1 is the first place, 99 among four the last.
  const auto to = siblings.begin() + std::clamp(index, 0, static_cast<int>(siblings.size()) - 1);
  if (from == to) return;
  // Turns only the stretch between the two places, so the others keep their order. In A B C D, A
  // moved to 2 gives B C A D, and D moved to 1 gives A D B C.
  if (from < to) {
    std::rotate(from, from + 1, to + 1);
  } else {
    std::rotate(to, from, from + 1);
  }
  parent_->TellChildrenChanged();
}

void SceneObject::SetAsLastSibling() { SetSiblingIndex(parent_->ChildCount() - 1); }

// An empty path leads to the object itself, and ".." at the top to null. Among children of the
// same name the first living one is taken, whether or not it is switched on.
Ref<SceneObject> SceneObject::At(std::string_view path) {
  SceneObject* object = this;
  while (object && !path.empty()) {
    // Without a slash, the rest is the last step. "Box/Lid" gives "Box" and leaves "Lid"; then the
    // end is 3, and the limit in the removal below keeps it from cutting 4 characters from 3.
    const size_t end = std::min(path.find('/'), path.size());
    const std::string_view step = path.substr(0, end);
    path.remove_prefix(std::min(end + 1, path.size()));
    if (step == "..") {
      object = object->parent_;
      continue;
    }
    const auto child = std::ranges::find_if(object->children_,
        [step](const auto& candidate) { return candidate->name == step && candidate->Alive(); });
    object = child == object->children_.end() ? nullptr : child->get();
  }
  return object;
}

bool SceneObject::IsBelow(const SceneObject& ancestor) const {
  for (const SceneObject* object = this; object; object = object->parent_) {
    if (object == &ancestor) return true;
  }
  return false;
}

void SceneObject::TellAttached() {
  ForAll([](SceneObject& object) {
    // The size is read anew each time, as a hook may add components. They are held by pointer, so
    // the reference survives when the list grows.
    for (size_t i = 0; i < object.components_.size(); ++i) {
      Component& component = *object.components_[i];
      if (component.Alive()) Guarded(component, [&] { component.OnAttach(); });
    }
  });
}

void SceneObject::TellChildrenChanged() {
  for (size_t i = 0; i < components_.size(); ++i) {
    Component& component = *components_[i];
    if (component.Alive()) Guarded(component, [&] { component.OnChildrenChanged(); });
  }
}

// ---- Components

Component& SceneObject::Add(const Type& type) {
  // Refuses a type that can't be made or isn't a component, before anything is changed.
  if (!type.make || !type.Is(Component::type)) {
    throw std::logic_error(std::string(type.name) + " can't be added to " + name);
  }
  components_.emplace_back(static_cast<Component*>(type.make()));
  Component& component = *components_.back();
  component.object_ = this;
  // Attaching comes before creation, as in Instantiate. An object without a parent is told later,
  // when it gets one.
  if (parent_) Guarded(component, [&] { component.OnAttach(); });
  if (awake_) WakeComponent(component);
  return component;
}

void SceneObject::Remove(Component& component) {
  if (component.ending_) return;
  TakeLastStepsOf(component);
  // Comes after the last steps, so that the component still counts as alive in its own hooks. It
  // isn't taken out of the list here, where a loop further up may be walking.
  component.EndLife();
  DropWhatEnded();
  App::Current().NoteEnded(*this);
}

void SceneObject::ThrowNoComponent(const std::type_info& type) const {
  throw std::logic_error("There is no " + TypeName(type) + " on " + name);
}

// ---- Activity

bool SceneObject::IsActive() const {
  // In a tree that was never woken, such as one only copied from, the switches up to the top
  // decide.
  return awake_ || (active_ && (!parent_ || parent_->IsActive()));
}

void SceneObject::SetActive(bool on) {
  if (active_ == on || ending_) return;
  active_ = on;
  if (on) {
    // Under a sleeping parent only the switch is kept, and Wake looks at it when the parent wakes.
    if (parent_ && parent_->awake_) Wake();
  } else if (awake_) {
    Sleep();
    // Sleep has only marked the routines as over; this frees those that wait.
    App::State<Routines>().DropEnded();
  }
  if (parent_) parent_->TellChildrenChanged();
}

// Children may come, go and change places in each step, so it always looks for the first one left.
template <class F>
void SceneObject::ForChildrenLeft(F isLeft, void (SceneObject::*step)()) {
  for (size_t i = 0; i < children_.size();) {
    SceneObject& child = *children_[i++];
    if (!isLeft(child)) continue;
    (child.*step)();
    // For this to end, a step must make `isLeft` false for its child: Wake sets `awake_`, Sleep
    // clears it, and TakeLastSteps sets `ended_`.
    i = 0;
  }
}

void SceneObject::Wake() {
  if (!active_ || ending_) return;
  // Set before the hooks, so that what they add is woken at once. The loop may then meet the same
  // component again, which its flags make harmless.
  awake_ = true;
  // Creation steps may add components and children, or switch this object off again.
  for (size_t i = 0; i < components_.size() && awake_; ++i) WakeComponent(*components_[i]);
  ForChildrenLeft(
      [this](const SceneObject& child) {
        // Asks for the own `awake_` too: if a child switches this object off, the remaining
        // children aren't woken.
        return awake_ && !child.awake_ && child.active_ && !child.ending_;
      },
      &SceneObject::Wake);
}

void SceneObject::WakeComponent(Component& component) {
  if (component.ending_) return;
  if (!component.listed_) {
    // Happens once in a component's life, even if it is disabled and does nothing yet.
    component.listed_ = true;
    App::Current().updating_.push_back(&component);
  }
  if (!component.created_) {
    // OnCreate comes once, at the first waking, and also for a component that isn't enabled.
    // OnEnable comes each time it begins to run.
    component.created_ = true;
    Guarded(component, [&] { component.OnCreate(); });
  }
  // Asked again after OnCreate, which may have removed the component, disabled it or put its
  // object to sleep.
  if (!component.ending_ && awake_ && component.enabled && !component.running_) {
    component.running_ = true;
    if (!component.started_) App::Current().starting_.push_back(&component);
    Guarded(component, [&] { component.OnEnable(); });
  }
}

void SceneObject::Sleep() {
  awake_ = false;
  // What is switched off may switch this object on again.
  for (size_t i = 0; i < components_.size() && !awake_; ++i) {
    Component& component = *components_[i];
    // Done for components that aren't running too, as they can have routines all the same.
    App::State<Routines>().End(component);
    if (std::exchange(component.running_, false)) {
      Guarded(component, [&] { component.OnDisable(); });
    }
  }
  ForChildrenLeft(
      [this](const SceneObject& child) { return !awake_ && child.awake_; }, &SceneObject::Sleep);
}

// Each component takes them once. One of them may destroy an object above this one, which then also
// does what is left to do here.
void SceneObject::TakeLastSteps() {
  // Set before any hook, so that a Destroy or SetActive from inside one returns at once.
  ending_ = true;
  awake_ = false;
  for (size_t i = 0; i < components_.size(); ++i) TakeLastStepsOf(*components_[i]);
  ForChildrenLeft(
      [](const SceneObject& child) { return !child.ended_; }, &SceneObject::TakeLastSteps);
  ended_ = true;
}

void SceneObject::TakeLastStepsOf(Component& component) {
  if (std::exchange(component.ending_, true)) return;
  App::State<Routines>().End(component);
  if (std::exchange(component.running_, false)) {
    Guarded(component, [&] { component.OnDisable(); });
  }
  // What was never created gets no OnDestroy, and a running component is always disabled first.
  if (component.created_) Guarded(component, [&] { component.OnDestroy(); });
}

// Runs only when all hooks of the tree are through, so that in OnDestroy parts can still reach
// each other by their references.
void SceneObject::End() {
  ForAll([](SceneObject& object) {
    for (const auto& component : object.components_) component->EndLife();
    object.EndLife();
    object.ending_ = true;
  });
}

void SceneObject::Destroy() {
  if (ending_) return;
  TakeLastSteps();
  End();
  // Now that the lives have ended, tweens, timers and routines that belong to them can be
  // recognized and dropped.
  DropWhatEnded();
  App::Current().NoteEnded(*this);
}

void SceneObject::DestroyAfter(float seconds) {
  After(seconds, Action(*this, [this] { Destroy(); }));
}

void SceneObject::DestroyAfterReal(float seconds) {
  AfterReal(seconds, Action(*this, [this] { Destroy(); }));
}

void SceneObject::Renew() {
  // Gathered first, since each pass below must be through with all parts before the next begins.
  std::vector<Object*> parts;
  ForAll([&parts](SceneObject& object) {
    if (!object.Alive()) return;
    parts.push_back(&object);
    for (const auto& component : object.components_) {
      if (!component->Alive()) continue;
      App::State<Routines>().End(*component);
      parts.push_back(component.get());
    }
  });

  for (Object* part : parts) part->MoveLife();
  // The references inside the tree move along.
  for (Object* part : parts) CopyFields(part, part, part->GetType());
  for (Object* part : parts) part->DropFormerLife();
  DropWhatEnded();
}

// ---- Its place

Mat4 SceneObject::LocalMatrix() const {
  // Scaling the columns of the rotation is the same as multiplying by a scale matrix on its right:
  // a point is scaled first, then turned, then moved.
  Mat4 matrix = glm::mat4_cast(rotation);
  matrix[0] *= scale.x;
  matrix[1] *= scale.y;
  matrix[2] *= scale.z;
  matrix[3] = Vec4(position, 1);
  return matrix;
}

Mat4 SceneObject::WorldMatrix() const {
  return parent_ ? parent_->WorldMatrix() * LocalMatrix() : LocalMatrix();
}

Vec3 SceneObject::ToWorld(Vec3 point) const {
  for (const SceneObject* object = this; object; object = object->parent_) {
    // With scale 2, a quarter turn about z and position (5, 0, 0), the point (1, 0, 0) becomes (2,
    // 0, 0), then (0, 2, 0), then (5, 2, 0).
    point = object->rotation * (point * object->scale) + object->position;
  }
  return point;
}

Vec3 SceneObject::ToLocal(Vec3 point) const {
  // Undoes ToWorld in reverse: the topmost object first, and in each the position, then the turn,
  // then the scale. The conjugate undoes a turn only if the rotation has length 1.
  if (parent_) point = parent_->ToLocal(point);
  const Vec3 turned = glm::conjugate(rotation) * (point - position);
  // A flattened object has no inside: its points all lie on its pivot.
  return {scale.x ? turned.x / scale.x : 0, scale.y ? turned.y / scale.y : 0,
      scale.z ? turned.z / scale.z : 0};
}

// The position is given in the parent's space, so the object's own turn and scale have no part in
// it.
Vec3 SceneObject::WorldPosition() const { return parent_ ? parent_->ToWorld(position) : position; }

void SceneObject::SetWorldPosition(Vec3 world) {
  position = parent_ ? parent_->ToLocal(world) : world;
}

Quat SceneObject::WorldRotation() const {
  return parent_ ? parent_->WorldRotation() * rotation : rotation;
}

void SceneObject::SetWorldRotation(const Quat& world) {
  // The parent's turn is undone on the left, as WorldRotation puts it there; the order matters for
  // turns.
  rotation = parent_ ? glm::conjugate(parent_->WorldRotation()) * world : world;
}

// Multiplied axis by axis, without regard to turns between the levels.
Vec3 SceneObject::WorldScale() const { return parent_ ? parent_->WorldScale() * scale : scale; }

// ---- Finding

template <class F>
static SceneObject* FindWhere(SceneObject& object, bool inactiveToo, const F& fits) {
  // An object that is passed over hides all below it, even children that are switched on
  // themselves.
  if (!object.Alive() || !(object.IsActiveSelf() || inactiveToo)) return nullptr;
  // A parent is tried before its children, and a child's whole branch before the next child, so
  // the first match in tree order wins.
  if (fits(object)) return &object;
  for (const auto& child : object.Children()) {
    if (SceneObject* found = FindWhere(*child, inactiveToo, fits)) return found;
  }
  return nullptr;
}

SceneObject* FindObject(std::string_view name, bool inactiveToo) {
  return FindWhere(
      WorldRoot(), inactiveToo, [name](const SceneObject& object) { return object.name == name; });
}

std::vector<Ref<SceneObject>> FindObjects(std::string_view name) {
  std::vector<Ref<SceneObject>> found;
  constexpr bool inactiveToo = true;
  // As the test never accepts, the search runs through the whole tree and gathers matches on the
  // way, also those switched off.
  FindWhere(WorldRoot(), inactiveToo, [&](SceneObject& object) {
    if (object.name == name) found.emplace_back(&object);
    return false;  // look further
  });
  return found;
}

SceneObject* FindTagged(std::string_view tag) {
  // Finds only what is switched on all the way up; null if there is none.
  return FindWhere(
      WorldRoot(), false, [tag](const SceneObject& object) { return object.tag == tag; });
}
