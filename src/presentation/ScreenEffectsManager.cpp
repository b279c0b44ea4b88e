#include "presentation/ScreenEffectsManager.h"

#include <algorithm>
#include <stdexcept>

#include "engine/Animator.h"
#include "engine/Camera.h"
#include "engine/Canvas.h"
#include "engine/Image.h"
#include "engine/Timer.h"
#include "engine/Tween.h"
#include "engine/Widget.h"
#include "library/Misc.h"
#include "presentation/CameraCache.h"
#include "presentation/CameraManager.h"
#include "presentation/CustomTransiton.h"
#include "presentation/ImageEffect.h"
#include "presentation/TweeningManager.h"
#include "screens/CanvasManager.h"
#include "screens/StateMachineManager.h"
#include "sound/AudioManager.h"

DESCRIBE(ScreenEffectsManager, fadeObj, fadePanel, fadeSpeed, textureList, splendorEffect,
    splendorTime, splendorValue, keyEffect, starEffect, winLeagueEffect, specialItemEffect,
    perspectiveCamera)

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

// ---- The splendor of a watered garden

void ScreenEffectsManager::ShowSplendor(Action leftEarly) {
  constexpr float delay = 1.5f;  // the can pours first
  leftSplendorEarly = std::move(leftEarly);
  DropTweens(Owner());
  ControlSplendor(0);
  SetSplendorOn(true);
  isSplendorInMotion = true;
  ChangeValue(*this, 0, splendorValue, Do(&ScreenEffectsManager::ControlSplendor),
      {.seconds = splendorTime,
          .ease = TweenEaseType::easeOutCubic,
          .delay = delay,
          .loop = Loop::ThereAndBack},
      Do(&ScreenEffectsManager::OnSplendorFinish));
}

void ScreenEffectsManager::ControlSplendor(float value) {
  splendorEffect->EffectMat->SetFloat("_Controller", value);
}

void ScreenEffectsManager::OnSplendorFinish() {
  isSplendorInMotion = false;
  leftSplendorEarly = {};
  SetSplendorOn(false);
}

void ScreenEffectsManager::SetSplendorOn(bool on) {
  splendorEffect->isSplendorInMotion = on;
  Manager::Get<CameraManager>()->splendorCamera->Owner().SetActive(on);
  Manager::Get<CanvasManager>()->splendorCanvas().Owner().SetActive(on);
}

void ScreenEffectsManager::Update() {
  if (!isSplendorInMotion) return;
  const State* screen = Manager::Get<StateMachineManager>()->currentState();
  if (screen && StateType("MainHubState").Matches(*screen)) return;

  isSplendorInMotion = false;
  DropTweens(Owner());
  std::exchange(leftSplendorEarly, {})();
  const float value = splendorEffect->EffectMat->GetFloat("_Controller");
  ChangeValue(*this, value, 0, Do(&ScreenEffectsManager::ControlSplendor), {.seconds = 0.2f},
      Do(&ScreenEffectsManager::OnSplendorFinish));
}

// ---- What a won level gives

SceneObject& ScreenEffectsManager::Make(Template& effect, const SceneObject& anchor) {
  SceneObject& made = effect.Instantiate(&Manager::Get<CanvasManager>()->canvas().Owner());
  made.SetWorldPosition(anchor.WorldPosition());
  made.SetWorldRotation(anchor.WorldRotation());
  made.scale = Vec3(anchor.scale.x, anchor.scale.y, 1);
  return made;
}

void ScreenEffectsManager::InstatniateKeyEffect(const SceneObject& anchor) {
  keyInstance = Make(*keyEffect, anchor);
}
void ScreenEffectsManager::InstatniateThrophyEffect(const SceneObject& anchor) {
  throphyInstance = Make(*winLeagueEffect, anchor);
}
void ScreenEffectsManager::InstatniateStarEffect(const SceneObject& anchor) {
  starInstances.push_back(Make(*starEffect, anchor));
}
void ScreenEffectsManager::InstatniateSpecialItemEffect(
    const SceneObject& anchor, Ref<Picture> sprite) {
  SceneObject& item = Make(*specialItemEffect, anchor);
  item.FindBelow<Image>()->SetPicture(sprite);
  specialItemsInstances.push_back(item);
}

void ScreenEffectsManager::MoveWinWinEffects(
    Vec3 keyPanelPos, Vec3 leaguePanelPos, Action callback) {
  MoveStars(leaguePanelPos, callback);
  MoveKey(keyPanelPos, callback);
  MoveThrophy(leaguePanelPos, callback);
  MoveSpecialItems(leaguePanelPos, callback);
}

static void PlayNumbered(int number) {
  Manager::Get<AudioManager>()->PlaySound("mains_league_star_" + std::to_string(number));
}

void ScreenEffectsManager::MoveStars(Vec3 leaguePanelPos, Action callback) {
  constexpr double interval = 0.4;
  int number = 0;
  for (const Ref<SceneObject>& star : std::exchange(starInstances, {})) {
    star->Get<Animator>().Trigger("Start");
    const double start = interval * number++;
    After(start, Action(*star, [star, number, leaguePanelPos, callback] {
      PlayNumbered(number);
      Manager::Get<TweeningManager>()->MoveTaskStar(
          *star, leaguePanelPos, Action(*star, [star, callback] {
            star->Destroy();
            callback();
          }));
    }));
  }
}

void ScreenEffectsManager::MoveSpecialItems(Vec3 leaguePanelPos, Action callback) {
  constexpr double interval = 1, restSeconds = 0.5;
  int number = 0;
  for (const Ref<SceneObject>& item : std::exchange(specialItemsInstances, {})) {
    const double start = interval * number++;
    After(start, Action(*item, [item, number, leaguePanelPos, callback] {
      item->Get<Animator>().Trigger("Start");
      PlayNumbered(number);
      Manager::Get<TweeningManager>()->MoveSpecialItemToPanel(
          *item, leaguePanelPos, Action(*item, [item, callback] {
            item->DestroyAfter(restSeconds);
            callback();
          }));
    }));
  }
}

static void FlyAlone(Ref<SceneObject> piece, const char* sound, Vec3 to, Action callback) {
  if (!piece) return;
  piece->Get<Animator>().Trigger("Start");
  Manager::Get<AudioManager>()->PlaySound(sound);
  Manager::Get<TweeningManager>()->MoveTaskStar(*piece, to, Action(*piece, [piece, callback] {
    callback();
    piece->Destroy();
  }));
}

void ScreenEffectsManager::MoveKey(Vec3 keyPanelPos, Action callback) {
  FlyAlone(std::exchange(keyInstance, {}), "mains_key_receive", keyPanelPos, std::move(callback));
}
void ScreenEffectsManager::MoveThrophy(Vec3 leaguePanelPos, Action callback) {
  FlyAlone(
      std::exchange(throphyInstance, {}), "mains_quest_tap", leaguePanelPos, std::move(callback));
}

void ScreenEffectsManager::Validate() const {
  if (!fadeObj) throw std::runtime_error("Fade object is not assigned");
  if (!fadePanel) throw std::runtime_error("Fade panel is not assigned");
}

// ---- Dialogues

void ScreenEffectsManager::RegisterDialgoueCamera(const Camera& camera) {
  customTransition = camera.Find<CustomTransiton>();
}

std::shared_ptr<Texture> ScreenEffectsManager::GetTexture(const std::string& name) const {
  const auto isMeant = [&name](const Ref<Picture>& picture) {
    return picture->name == "transitions/" + name;
  };
  const auto found = std::ranges::find_if(textureList, isMeant);
  return found == textureList.end() ? nullptr : (*found)->texture;
}

void ScreenEffectsManager::CustomTransitionEffect(float duration, const std::string& textureName,
    const std::string& hexColor, float startCutoff, float endCutoff, float startAlpha,
    float endAlpha, bool distort, TweenEaseType tween, Callback<int> onFinish) {
  if (!customTransition) {
    LogError("Transition started byt custom transtion reference is null");
    return onFinish(0);
  }
  customTransition->StartTransition(duration, GetTexture(textureName), Misc::HexToColor(hexColor),
      startCutoff, endCutoff, startAlpha, endAlpha, distort, tween, std::move(onFinish));
}

void ScreenEffectsManager::EndCustomTransition() {
  if (customTransition) customTransition->Clear();
}
