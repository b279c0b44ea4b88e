#include "presentation/ScreenEffectsManager.h"

#include <algorithm>
#include <stdexcept>

#include "engine/Camera.h"
#include "engine/Image.h"
#include "engine/Tween.h"
#include "engine/Widget.h"
#include "presentation/CameraCache.h"
#include "presentation/TweeningManager.h"

DESCRIBE(ScreenEffectsManager, fadeObj, fadePanel, fadeSpeed, perspectiveCamera)

void ScreenEffectsManager::Init() {
  mainCamera = CameraCache::mainCamera();
  if (!perspectiveCamera) perspectiveCamera = mainCamera;
}

// ---- What belongs to the level that is played

template <class T>
static T* FindOnce(Ref<T>& cache, const char* tag) {
  if (!cache) {
    const SceneObject* object = FindTagged(tag);
    cache = object ? object->Find<T>() : nullptr;
  }
  return cache.Get();
}

Widget* ScreenEffectsManager::background() { return FindOnce(_background, "Minigame Background"); }
Image* ScreenEffectsManager::minigameFadePanel() {
  return FindOnce(_minigameFadePanel, "Minigame Fade Panel");
}

// ---- Fades

void ScreenEffectsManager::FadeOut(bool overlay, float time, float target, float start) {
  Fade(overlay, time, target, start);
  isFaded = true;
}

void ScreenEffectsManager::FadeIn(bool overlay, float time, float target, float start) {
  if (!isFaded) return;
  Fade(overlay, time, target, start);
  isFaded = false;
}

void ScreenEffectsManager::Fade(bool overlay, float time, float target, float start) {
  fadeObj->SetAsLastSibling();
  Image* image = overlay ? fadeObj->Find<Image>() : minigameFadePanel();
  if (!image) return;
  DropTweens(image->Owner());
  image->color.a = start;
  Color end = image->color;
  end.a = target;
  TintTo(*image, end, ColorPart::Alpha, {.seconds = time});
}

Routine ScreenEffectsManager::FadeInScreenCO() {
  while (fadePanel->color.a > 0) {
    const float alpha = fadePanel->color.a - App::Current().frameTime * fadeSpeed;
    fadePanel->color.a = std::clamp(alpha, 0.0f, 1.0f);
    co_await NextFrame();
  }
}

void ScreenEffectsManager::ZoomInBackground() {
  Manager::Get<TweeningManager>()->ZoomInBackground(background());
}
void ScreenEffectsManager::ZoomOutBackground() {
  Manager::Get<TweeningManager>()->ZoomOutBackground(background());
}

void ScreenEffectsManager::Validate() const {
  if (!fadeObj) throw std::runtime_error("Fade object is not assigned");
  if (!fadePanel) throw std::runtime_error("Fade panel is not assigned");
}
