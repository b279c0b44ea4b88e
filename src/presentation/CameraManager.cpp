#include "presentation/CameraManager.h"

#include <algorithm>
#include <stdexcept>

#include "engine/Camera.h"
#include "presentation/CameraCache.h"
#include "presentation/TweeningManager.h"

DESCRIBE(
    CameraManager, splendorCamera, cameraZoomOutEaseType, cameraZoomInEaseType, boosterZoomFactor)

float CameraManager::GetAdjustedScale() {
  constexpr float fullSizeAspect = 1.7777778f;
  return std::min(CameraCache::mainCamera()->Aspect() / fullSizeAspect, 1.0f);
}

void CameraManager::Init() {
  mainCamera = CameraCache::mainCamera();
  originalSize = mainCamera->orthographicSize;
  originalPos = mainCamera->Owner().WorldPosition();
}

void CameraManager::FocusOnElement(SceneObject& element, float targetSizeFactor, Action callback) {
  const float size = originalSize + (1 - targetSizeFactor) * originalSize;
  const float margin = std::max(originalSize - size, 0.0f);  // above and below the smaller view
  const float sideMargin = mainCamera->Aspect() * margin;
  const Vec3 target = element.WorldPosition();
  const Vec3 position(std::clamp(target.x, -sideMargin, sideMargin),
      std::clamp(target.y, -margin, margin), mainCamera->Owner().WorldPosition().z);
  MoveCamera(position, size, cameraZoomInEaseType, std::move(callback));
}

void CameraManager::FocusOnBooster(SceneObject& booster, Action callback) {
  FocusOnElement(booster, boosterZoomFactor, std::move(callback));
}

void CameraManager::ReturnCamera(Action callback) {
  MoveCamera(originalPos, originalSize, cameraZoomOutEaseType, std::move(callback));
}

void CameraManager::MoveCamera(Vec3 position, float size, TweenEaseType easeType, Action callback) {
  Manager::Get<TweeningManager>()->MoveCamera(mainCamera->Owner(), position,
      mainCamera->orthographicSize, size, easeType, Do(&CameraManager::SetCameraOrtSize),
      std::move(callback));
}

void CameraManager::SetCameraOrtSize(float size) { mainCamera->orthographicSize = size; }

void CameraManager::Validate() const {
  if (!splendorCamera) throw std::runtime_error("Splendor camera is not assigned");
}
