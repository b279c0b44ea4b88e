/*
 * Keeps cameras by tag in a map in the app's state and searches the scene only while an entry is
 * empty.
 */
#include "presentation/CameraCache.h"

#include <map>

#include "engine/App.h"
#include "engine/Camera.h"

Ref<Camera> CameraCache::mainCamera() { return GetTaggedCamera("MainCamera"); }

Ref<Camera> CameraCache::GetTaggedCamera(const std::string& tag) {
  auto& tagCameras = App::State<std::map<std::string, Ref<Camera>>>();
  // A reference, so the camera found below lands in the map.
  Ref<Camera>& camera = tagCameras[tag];
  if (!camera) {
    const SceneObject* object = FindTagged(tag);
    camera = object ? object->Find<Camera>() : nullptr;
  }
  return camera;
}
