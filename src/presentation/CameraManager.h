#pragma once

#include "engine/Tween.h"
#include "framework/Manager.h"

class Camera;

// The camera that shows the board: how large the board is on this screen, and the zoom onto what a
// booster aims at.
class CameraManager : public Manager {
  COMPONENT(CameraManager, Manager)

 public:
  // What x, y and sizes of a level file are multiplied by: below 1 on screens narrower than 16:9.
  // As long as a board lies, it stays what it was then, and the camera follows a changed window.
  static float GetAdjustedScale();
  void BeginBoard(Component& board);

  // Half the height that the camera shows, in world units: of a board at its full size, and of this
  // one, when the camera is at its place.
  float FullSize() const { return startSize; }
  float RestingSize() const { return originalSize; }

  void Init() override;

  // A factor of 1.25 shows three quarters as much. The view stays inside what was seen before.
  void FocusOnElement(SceneObject& element, float targetSizeFactor, Action callback);
  void FocusOnBooster(SceneObject& booster, Action callback);
  void ReturnCamera(Action callback);
  void SetCameraOrtSize(float size);

  Ref<Camera> mainCamera;
  Ref<Camera> splendorCamera;     // on while the splendor effect runs
  Ref<Camera> perspectiveCamera;  // sees what flies before the board

 private:
  void Validate() const override;
  void LateUpdate() override;
  void MoveCamera(Vec3 position, float size, TweenEaseType easeType, Action callback);

  Ref<Component> board;
  float boardScale = 1;
  bool isNear = false;  // it has left its place for an element
  int movesBegun = 0;
  float startSize = 5, originalSize = 5;
  float startFieldOfView = 60;
  Vec3 originalPos{0};
  TweenEaseType cameraZoomOutEaseType = TweenEaseType::easeInOutSine;
  TweenEaseType cameraZoomInEaseType = TweenEaseType::easeInOutSine;
  float boosterZoomFactor = 1.25f;
};
