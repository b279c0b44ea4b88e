#pragma once

#include <string>

#include "engine/Content.h"
#include "framework/Manager.h"
#include "screens/State.h"

class Canvas;
class Image;
class Picture;

// The six canvases of the game, found by the names of their objects.
class CanvasManager : public Manager {
  COMPONENT(CanvasManager, Manager)

 public:
  void Init() override;

  Canvas& canvas();            // "Canvas": screens
  Canvas& backgroundCanvas();  // "Background Canvas": what lies behind a level's cards
  Canvas& gardenCanvas();      // "Garden Canvas"
  Canvas& splendorCanvas();    // "Splendor Canvas"
  Canvas& overlayCanvas();     // "Overlay Canvas": popups
  Canvas& dialogueCanvas();    // "DialogueCanvas"
  SceneObject& GetCanvasTransform(UIStateCanvas canvasType);

  Vec2 GetRefResolution();
  void ChangeReferenceRes(Vec2 res);

  void InitBackgroundCanavas();  // it is drawn by the main camera
  void SetBgCanvasToCameraSpace();
  void SetLevelBg(const std::string& name);  // behind a level; "bed" or none is the built-in one

  static Ref<Picture> FindEventSplash();  // today's, for the loading screen; null: it has its own
  void OnLogin();                         // when the loading screen didn't know it yet

  // A full-screen colour over the game. A new fade takes the place of a running one.
  void FadeInOverlayBlend(float alpha, float time);
  void FadeOutOverlayBlend(float alpha, float time);

  Ref<Image> fullScreenImage;  // a full-screen picture that dialogue scenes fill

 private:
  void Update() override { FitToScreen(); }
  void FitToScreen();
  Canvas& Find(Ref<Canvas>& cache, const char* name);

  Ref<Canvas> _canvas, _backgroundCanvas, _gardenCanvas, _splendorCanvas, _minigamePopupCanvas,
      _dialogueCanvas;
  Ref<Image> overlayBlend;
  Ref<Picture> builtInBg;
  float canvasHeightMatch = -1;  // 1: they scale with the screen's height, 0: with its width
};
