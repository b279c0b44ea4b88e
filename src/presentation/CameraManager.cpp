/*
 * Fits the view to the screen and moves the camera to elements and back. Init records the starting
 * size, position and field of view, from which the rest is derived. BeginBoard fixes the scale for
 * a board, and LateUpdate adapts the view if the screen's shape changes afterwards. While isNear
 * is set, the size belongs to the camera moves.
 */
#include "presentation/CameraManager.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "engine/Camera.h"
#include "presentation/CameraCache.h"
#include "presentation/TweeningManager.h"

DESCRIBE(CameraManager, splendorCamera, perspectiveCamera, cameraZoomOutEaseType,
    cameraZoomInEaseType, boosterZoomFactor)
OPTIONAL(CameraManager, perspectiveCamera)

namespace {

// A 4:3 screen gives 0.75; from 16:9 on it stays 1.
float ScreenScale() {
  constexpr float fullSizeAspect = 1.7777778f;
  return std::min(CameraCache::mainCamera()->Aspect() / fullSizeAspect, 1.0f);
}

}  // namespace

float CameraManager::GetAdjustedScale() {
  const Ref<CameraManager> cameras = Manager::Get<CameraManager>();
  return cameras && cameras->board ? cameras->boardScale : ScreenScale();
}

void CameraManager::BeginBoard(Component& newBoard) {
  board = newBoard;
  boardScale = ScreenScale();
  // Called at once so that originalSize already fits the new board.
  LateUpdate();
}

// Cards keep their places in the world, which flights and moves remember.
void CameraManager::LateUpdate() {
  // Without a board this is 1. If the board began at 0.75 and the screen now gives 1, the view
  // shrinks to 0.75 of its starting size.
  const float zoom = GetAdjustedScale() / ScreenScale();
  originalSize = startSize * zoom;
  if (!isNear) mainCamera->orthographicSize = originalSize;
  if (!perspectiveCamera) return;
  // The visible height grows with the tangent of half the angle, so the zoom is applied to that
  // and not to the angle.
  const float halfHeight = std::tan(glm::radians(startFieldOfView) / 2) * zoom;
  perspectiveCamera->fieldOfView = glm::degrees(2 * std::atan(halfHeight));
}

void CameraManager::Init() {
  mainCamera = CameraCache::mainCamera();
  startSize = originalSize = mainCamera->orthographicSize;
  originalPos = mainCamera->Owner().WorldPosition();
  if (perspectiveCamera) startFieldOfView = perspectiveCamera->fieldOfView;
}

void CameraManager::FocusOnElement(SceneObject& element, float targetSizeFactor, Action callback) {
  isNear = true;
  // A factor of 1.25 gives 0.75 of the original size, a factor of 1 leaves it.
  const float size = originalSize + (1 - targetSizeFactor) * originalSize;
  const float margin = std::max(originalSize - size, 0.0f);  // above and below the smaller view
  const float sideMargin = mainCamera->Aspect() * margin;
  const Vec3 target = element.WorldPosition();
  // Keeps the smaller view within the full one around the origin, even for an element at the edge.
  const Vec3 position(std::clamp(target.x, -sideMargin, sideMargin),
      std::clamp(target.y, -margin, margin), mainCamera->Owner().WorldPosition().z);
  MoveCamera(position, size, cameraZoomInEaseType, std::move(callback));
}

void CameraManager::FocusOnBooster(SceneObject& booster, Action callback) {
  FocusOnElement(booster, boosterZoomFactor, std::move(callback));
}

void CameraManager::ReturnCamera(Action callback) {
  // MoveCamera raises movesBegun, so this move's number is one more than now. If another move has
  // begun by the time it ends, the numbers differ and isNear stays set.
  const Action returned = Do([this, move = movesBegun + 1, callback = std::move(callback)] {
    if (move == movesBegun) isNear = false;  // it isn't on its way to the next element
    if (callback) callback();
  });
  MoveCamera(originalPos, originalSize, cameraZoomOutEaseType, returned);
}

void CameraManager::MoveCamera(Vec3 position, float size, TweenEaseType easeType, Action callback) {
  ++movesBegun;
  Manager::Get<TweeningManager>()->MoveCamera(mainCamera->Owner(), position,
      mainCamera->orthographicSize, size, easeType, Do(&CameraManager::SetCameraOrtSize),
      std::move(callback));
}

void CameraManager::SetCameraOrtSize(float size) { mainCamera->orthographicSize = size; }

void CameraManager::Validate() const {
  if (!splendorCamera) throw std::runtime_error("Splendor camera is not assigned");
}
