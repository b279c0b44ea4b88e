#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/SceneObject.h"

// The place of an object in the world, and its relatives in the tree. Names are searched depth
// first, parents before children, from the object itself on.
class TransformExtensions {
 public:
  using Objects = std::vector<Ref<SceneObject>>;

  static void SetPositionX(SceneObject& t, float x);
  static void SetPositionY(SceneObject& t, float y);
  static void SetPositionZ(SceneObject& t, float z);
  static Vec3 SetPositionX(Vec3 position, float x) { return {x, position.y, position.z}; }
  static Vec3 SetPositionY(Vec3 position, float y) { return {position.x, y, position.z}; }
  static Vec3 SetPositionZ(Vec3 position, float z) { return {position.x, position.y, z}; }
  static float GetPositionX(const SceneObject& t) { return t.WorldPosition().x; }
  static float GetPositionY(const SceneObject& t) { return t.WorldPosition().y; }
  static float GetPositionZ(const SceneObject& t) { return t.WorldPosition().z; }

  static void DestroyAllChildren(SceneObject& t);  // they are counted until the frame ends
  static void DeactivateAllChildren(SceneObject& t);
  static void SetLayerRecursively(SceneObject& t, Layer layer);

  // Null at the top of a scene.
  static SceneObject* GetParent(const SceneObject& t);
  static std::string GetPath(const SceneObject& t);  // from the top: "Hud/Panel"

  // Null when there is none. With clearFromClone, a step may also be a child whose name contains it
  // and "Clone", and one that leads nowhere is left out.
  static SceneObject* GetChildByPath(
      SceneObject& t, std::string_view path, bool clearFromClone = false);

  static SceneObject* FindChildRecursively(SceneObject& t, std::string_view name);
  static SceneObject* FindParentRecursively(SceneObject& t, std::string_view name);
  static Objects FindChildrenRecursively(SceneObject& t, std::string_view name);
  static Objects FindChildrenContainingRecursively(SceneObject& t, std::string_view name);

  // The same, behind what is in the list.
  static void FindChildrenListRecursively(Objects& list, SceneObject& t, std::string_view name);
  static void FindChildrenContainingListRecursively(
      Objects& list, SceneObject& t, std::string_view name);
};
