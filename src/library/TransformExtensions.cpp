/*
 * Moves objects along one world axis, acts on their children, and finds relatives by name or path.
 * Ways up go through GetParent, which hides the world and the scene roots, so paths and searches
 * upwards end at the top of a scene. Ways down visit the object itself before its children. What
 * may change the list of children while it runs goes through a copy of it.
 */
#include "library/TransformExtensions.h"

#include <algorithm>

#include "engine/App.h"
#include "engine/Scenes.h"
#include "library/ComponentExtensions.h"

void TransformExtensions::SetPositionX(SceneObject& t, float x) {
  // The inner call is the overload for a Vec3, which replaces one coordinate and keeps the other
  // two.
  t.SetWorldPosition(SetPositionX(t.WorldPosition(), x));
}
void TransformExtensions::SetPositionY(SceneObject& t, float y) {
  t.SetWorldPosition(SetPositionY(t.WorldPosition(), y));
}
void TransformExtensions::SetPositionZ(SceneObject& t, float z) {
  t.SetWorldPosition(SetPositionZ(t.WorldPosition(), z));
}

// A child may leave its parent, or others may come, while it is told to go.
static TransformExtensions::Objects PresentChildren(const SceneObject& t) {
  // The copy holds references, not owners, so callers test each one before use: an earlier call in
  // the same loop may have removed a later child.
  TransformExtensions::Objects children;
  for (const auto& child : t.Children()) children.push_back(*child);
  return children;
}

void TransformExtensions::DestroyAllChildren(SceneObject& t) {
  for (const Ref<SceneObject>& child : PresentChildren(t)) {
    if (child) child->Destroy();
  }
}

void TransformExtensions::DeactivateAllChildren(SceneObject& t) {
  for (const Ref<SceneObject>& child : PresentChildren(t)) {
    if (child) child->SetActive(false);
  }
}

void TransformExtensions::SetLayerRecursively(SceneObject& t, Layer layer) {
  ComponentExtensions::RunActionOnMeAndChildren(
      t, [layer](SceneObject& object) { object.layer = layer; });
}

SceneObject* TransformExtensions::GetParent(const SceneObject& t) {
  const Scenes& scenes = App::State<Scenes>();
  SceneObject* parent = t.Parent();
  // An object right below a scene root counts as top, just like one without a parent, so the
  // root's name never gets into a path through here.
  const bool isTop = !parent || parent == &scenes.World() || scenes.IsSceneRoot(*parent);
  return isTop ? nullptr : parent;
}

std::string TransformExtensions::GetPath(const SceneObject& t) {
  const SceneObject* parent = GetParent(t);
  return parent ? GetPath(*parent) + "/" + t.name : t.name;
}

// Takes one step of the path per round, split at either slash. For "Hud/Panel" the first step is
// "Hud" and "Panel" remains; the second uses up the rest. An empty path gives the object itself.
SceneObject* TransformExtensions::GetChildByPath(
    SceneObject& t, std::string_view path, bool clearFromClone) {
  SceneObject* current = &t;
  while (current && !path.empty()) {
    const size_t end = std::min(path.find_first_of("/\\"), path.size());
    const std::string_view step = path.substr(0, end);
    // The last step has no slash behind it, so end + 1 would be one more than is left, which
    // remove_prefix doesn't allow.
    path.remove_prefix(std::min(end + 1, path.size()));

    SceneObject* next = current->At(step).Get();
    if (!next && clearFromClone) {
      const auto isClone = [step](const auto& child) {
        return child->name.find(step) != step.npos && child->name.find("Clone") != step.npos;
      };
      const auto clone = std::ranges::find_if(current->Children(), isClone);
      // Step "Enemy" also finds "Enemy(Clone)". Where no child fits, the search stays where it is
      // and tries the next step from there, so with clearFromClone the result is never null; a
      // wholly unknown path gives back the first object.
      next = clone == current->Children().end() ? current : clone->get();
    }
    current = next;
  }
  return current;
}

SceneObject* TransformExtensions::FindChildRecursively(SceneObject& t, std::string_view name) {
  if (t.name == name) return &t;
  for (const auto& child : t.Children()) {
    // A match deep below the first child wins over a second child that has the name itself.
    if (SceneObject* found = FindChildRecursively(*child, name)) return found;
  }
  return nullptr;
}

// Begins with the object itself, and gives null once GetParent has reached the top.
SceneObject* TransformExtensions::FindParentRecursively(SceneObject& t, std::string_view name) {
  SceneObject* object = &t;
  while (object && object->name != name) object = GetParent(*object);
  return object;
}

TransformExtensions::Objects TransformExtensions::FindChildrenRecursively(
    SceneObject& t, std::string_view name) {
  Objects found;
  FindChildrenListRecursively(found, t, name);
  return found;
}

TransformExtensions::Objects TransformExtensions::FindChildrenContainingRecursively(
    SceneObject& t, std::string_view name) {
  Objects found;
  FindChildrenContainingListRecursively(found, t, name);
  return found;
}

void TransformExtensions::FindChildrenListRecursively(
    Objects& list, SceneObject& t, std::string_view name) {
  ComponentExtensions::RunActionOnMeAndChildren(t, [&](SceneObject& object) {
    if (object.name == name) list.push_back(object);
  });
}

void TransformExtensions::FindChildrenContainingListRecursively(
    Objects& list, SceneObject& t, std::string_view name) {
  ComponentExtensions::RunActionOnMeAndChildren(t, [&](SceneObject& object) {
    // An empty name is contained in every name, so it lists the whole tree.
    if (object.name.find(name) != name.npos) list.push_back(object);
  });
}
