/*
 * Merges several meshes into one, grouping triangles by material. CustomCombine opens a sub-mesh
 * for each distinct material, and AddSubMesh appends the matching source parts to it, copying
 * vertices and renumbering corners. Attribute lists are evened out at the end, and normals are
 * computed from the combined triangles, not taken from the sources.
 */
#include "library/MeshCombiner.h"

#include <algorithm>
#include <map>

#include "engine/Material.h"
#include "library/TransformExtensions.h"

namespace {

Vec3 PlaceOf(Vec3 vertex, const SceneObject& object, bool inWorld) {
  const Vec3 place = object.ToWorld(vertex);
  if (inWorld) return place;
  const SceneObject* top = &object;
  while (const SceneObject* parent = TransformExtensions::GetParent(*top)) top = parent;
  // Takes out the top object's position and rotation, but its scale stays in the result.
  return glm::inverse(top->WorldRotation()) * (place - top->WorldPosition());
}

// What one source lacks and another one has is 0.
template <class T>
void CopyAttribute(std::vector<T> Mesh::*list, const Mesh& from, int vertex, Mesh& to) {
  // A list stays empty until a source has the attribute. The resize then gives earlier vertices 0,
  // and counts on the new vertex being in the list of vertices already.
  if ((from.*list).empty()) return;
  (to.*list).resize(to.vertices.size(), T(0));
  (to.*list).back() = (from.*list).at(vertex);
}

void AddVertex(const Mesh& from, int vertex, Vec3 place, Mesh& to) {
  to.vertices.push_back(place);
  for (const auto list : {&Mesh::uv, &Mesh::uv2, &Mesh::uv3, &Mesh::uv4}) {
    CopyAttribute(list, from, vertex, to);
  }
  CopyAttribute(&Mesh::tangents, from, vertex, to);
}

// Only the vertices that the sub-mesh uses come along, each once.
void AddSubMesh(const CustomCombineInstance& source, size_t subMesh, bool inWorld, Mesh& to) {
  // Made anew for each call, so vertices are shared within one source sub-mesh but never across
  // two. Into an empty mesh, corners 7, 8, 9, 9, 8, 4 become 0, 1, 2, 2, 1, 3.
  std::map<int, int> places;  // in the new mesh, by those in the old one
  for (const int vertex : source.mesh->subMeshes.at(subMesh)) {
    // The size before adding is the index that the new vertex will get.
    const auto [known, isNew] = places.try_emplace(vertex, static_cast<int>(to.vertices.size()));
    if (isNew) {
      const Vec3 place = source.mesh->vertices.at(vertex);
      AddVertex(*source.mesh, vertex, PlaceOf(place, *source.orginTransform, inWorld), to);
    }
    to.subMeshes.back().push_back(known->second);
  }
}

// Each vertex looks away from the triangles around it, the large ones above all.
void CalculateNormals(Mesh& mesh) {
  mesh.normals.assign(mesh.vertices.size(), Vec3(0));
  for (const std::vector<int>& corners : mesh.subMeshes) {
    for (size_t i = 0; i + 2 < corners.size(); i += 3) {
      const Vec3 first = mesh.vertices[corners[i]];
      // The cross product is as long as twice the triangle's area, so unscaled sums weigh large
      // triangles more.
      const Vec3 normal =
          glm::cross(mesh.vertices[corners[i + 1]] - first, mesh.vertices[corners[i + 2]] - first);
      for (size_t corner = i; corner < i + 3; ++corner) mesh.normals[corners[corner]] += normal;
    }
  }
  for (Vec3& normal : mesh.normals) {
    // A vertex with only degenerate triangles keeps 0, since normalizing that would divide by
    // zero.
    if (normal != Vec3(0)) normal = glm::normalize(normal);
  }
}

}  // namespace

std::vector<Ref<Material>> MeshCombiner::FindMaterials(
    const std::vector<CustomCombineInstance>& combine) {
  std::vector<Ref<Material>> materials;
  for (const CustomCombineInstance& source : combine) {
    for (const Ref<Material>& material : source.materials) {
      if (!std::ranges::count(materials, material)) materials.push_back(material);
    }
  }
  return materials;
}

Mesh MeshCombiner::CustomCombine(
    const std::vector<CustomCombineInstance>& combine, bool useOrginTransform) {
  Mesh combined;
  for (const Ref<Material>& material : FindMaterials(combine)) {
    // Must come before the sources are added, because AddSubMesh writes to the last sub-mesh.
    combined.subMeshes.emplace_back();
    for (const CustomCombineInstance& source : combine) {
      // Material i belongs to sub-mesh i. Sub-meshes beyond the list of materials are left out; a
      // material without a sub-mesh makes at() throw.
      for (size_t i = 0; i < source.materials.size(); ++i) {
        if (source.materials[i] == material) AddSubMesh(source, i, useOrginTransform, combined);
      }
    }
  }
  // Sources without an attribute may have come last, leaving its list short; this fills the rest
  // with 0.
  const size_t count = combined.vertices.size();
  for (const auto list : {&Mesh::uv, &Mesh::uv2, &Mesh::uv3, &Mesh::uv4}) {
    if (!(combined.*list).empty()) (combined.*list).resize(count, Vec2(0));
  }
  if (!combined.tangents.empty()) combined.tangents.resize(count, Vec4(0));
  CalculateNormals(combined);
  return combined;
}
