#include "presentation/ScreenEffectsManager.h"

#include <algorithm>
#include <stdexcept>

#include "engine/Animator.h"
#include "engine/Camera.h"
#include "engine/Canvas.h"
#include "engine/Image.h"
#include "engine/Tween.h"
#include "engine/Widget.h"
#include "presentation/CameraCache.h"
#include "presentation/CustomTransiton.h"
#include "presentation/TweeningManager.h"
#include "library/Misc.h"
#include "screens/CanvasManager.h"
#include "sound/AudioManager.h"

DESCRIBE(ScreenEffectsManager, fadeObj, fadePanel, fadeSpeed, keyEffect, perspectiveCamera)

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

bool ScreenEffectsManager::IsScreenCovered() const { return fadePanel->color.a > 0; }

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

// ---- What a won level gives

void ScreenEffectsManager::InstatniateKeyEffect(const SceneObject& anchor) {
  SceneObject& canvas = Manager::Get<CanvasManager>()->canvas().Owner();
  SceneObject& key = keyEffect->Instantiate(&canvas);
  key.SetWorldPosition(anchor.WorldPosition());
  key.SetWorldRotation(anchor.WorldRotation());
  key.scale = Vec3(anchor.scale.x, anchor.scale.y, 1);
  keyInstance = key;
}

void ScreenEffectsManager::MoveWinWinEffects(Vec3 keyPanelPos, Vec3, Action callback) {
  MoveKey(keyPanelPos, std::move(callback));
}

void ScreenEffectsManager::MoveKey(Vec3 keyPanelPos, Action callback) {
  if (!keyInstance) return;
  keyInstance->Get<Animator>().Trigger("Start");
  Manager::Get<AudioManager>()->PlaySound("mains_key_receive");
  const Ref<SceneObject> key = std::exchange(keyInstance, {});
  Manager::Get<TweeningManager>()->MoveTaskStar(*key, keyPanelPos, Do([key, callback] {
    callback();
    key->Destroy();
  }));
}

void ScreenEffectsManager::Validate() const {
  if (!fadeObj) throw std::runtime_error("Fade object is not assigned");
  if (!fadePanel) throw std::runtime_error("Fade panel is not assigned");
}

// ---- Dialogues

void ScreenEffectsManager::RegisterDialgoueCamera(const Camera& camera) {
  customTransition = camera.Find<CustomTransiton>();
}

void ScreenEffectsManager::CustomTransitionEffect(float duration, const std::string& hexColor,
    float startCutoff, float endCutoff, float startAlpha, float endAlpha, bool distort,
    TweenEaseType tween, Callback<int> onFinish) {
  if (!customTransition) {
    LogError("Transition started byt custom transtion reference is null");
    return onFinish(0);
  }
  customTransition->StartTransition(duration, nullptr, Misc::HexToColor(hexColor), startCutoff,
      endCutoff, startAlpha, endAlpha, distort, tween, std::move(onFinish));
}

void ScreenEffectsManager::EndCustomTransition() {
  if (customTransition) customTransition->Clear();
}
