#pragma once

#include <vector>

#include "engine/SceneObject.h"

class Material;

// Triangles in space, and what a shader reads at their corners. The game itself is flat and has
// none.
struct Mesh {
  std::vector<Vec3> vertices;
  std::vector<std::vector<int>> subMeshes;  // three vertices a triangle, by their place in the list

  // One a vertex, or none.
  std::vector<Vec2> uv, uv2, uv3, uv4;
  std::vector<Vec3> normals;
  std::vector<Vec4> tangents;
};

struct CustomCombineInstance {
  const Mesh* mesh = nullptr;
  std::vector<Ref<Material>> materials;  // one a sub-mesh
  Ref<SceneObject> orginTransform;       // where it lies
};

// Makes one mesh of many, so that scenery which never moves is drawn at once.
class MeshCombiner {
 public:
  // With a sub-mesh for each material. Places are those in the world, or as seen from the top of
  // each object's tree.
  static Mesh CustomCombine(
      const std::vector<CustomCombineInstance>& combine, bool useOrginTransform);
  static std::vector<Ref<Material>> FindMaterials(
      const std::vector<CustomCombineInstance>& combine);  // in the order of their first use
};
