/*
 * Runs the effects that lie over the game: fades, the splendor of the garden, the prizes of a won
 * level, the stars on the map and the transitions of dialogues. Prizes work in two steps: an
 * Instatniate method makes a piece at an anchor and keeps a reference, and a Move method later
 * takes the reference, triggers the piece's animation and lets TweeningManager fly it. Splendor is
 * a tween that Update may cut short. Transitions are handed to the CustomTransiton of a registered
 * camera.
 */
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
#include "framework/PositionVariables.h"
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
    sagaStarsPositions, perspectiveCamera, keyPosition)

void ScreenEffectsManager::Validate() const {
  // The whole table is built before the first test, so the row for the material has to check
  // splendorEffect itself. The first row that fails gives the message.
  const std::pair<bool, const char*> needed[] = {
      {bool(fadeObj), "Fade object is not assigned"},
      {bool(splendorEffect), "Splendor effect is not assigned"},
      {splendorEffect && splendorEffect->EffectMat, "Splendor material is not assigned"},
      {bool(fadePanel), "Fade panel is not assigned"},
      {bool(sagaStarsPositions), "saga stars positions is not assigned"},
      {bool(perspectiveCamera), "Perspective camera is not assigned"},
      {bool(keyEffect), "Key effect is not assigned"},
      {bool(winLeagueEffect), "League win effect is not assigned"},
      {starEffect && specialItemEffect, "An effect of a won level is not assigned"},
      {!std::ranges::count(textureList, nullptr), "There is a testure missing in texture list"},
  };
  for (const auto& [isThere, message] : needed) {
    if (!isThere) throw std::runtime_error(message);
  }
}

void ScreenEffectsManager::Init() { mainCamera = CameraCache::mainCamera(); }

// ---- What belongs to the level that is played

template <class T>
static T* FindOnce(Ref<T>& cache, const char* tag) {
  // A search that finds nothing is not remembered, so the next call looks again. Callers may get
  // null.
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
  // Pairs with FadeIn, which does nothing unless a FadeOut came before it.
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
  // Without a minigame panel nothing fades, yet the callers still change isFaded.
  if (!image) return;
  // An older fade would go on writing the same alpha.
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
    // The clamp makes the last step land on exactly 0, which ends the loop and makes
    // IsScreenCovered false. At a fadeSpeed of 2 a full cover is gone in half a second.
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
  // A splendor that still runs, or its short fading after an early leave, would otherwise write
  // the same value and switch the new one off at its end.
  DropTweens(Owner());
  // Set before the effect is switched on, since the tween waits for its delay and an old value
  // would show until then.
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
  // Dropped without a call: the splendor has run its course, so nobody has left early.
  leftSplendorEarly = {};
  SetSplendorOn(false);
}

void ScreenEffectsManager::SetSplendorOn(bool on) {
  // The effect, its camera and its canvas go on and off together.
  splendorEffect->isSplendorInMotion = on;
  Manager::Get<CameraManager>()->splendorCamera->Owner().SetActive(on);
  Manager::Get<CanvasManager>()->splendorCanvas().Owner().SetActive(on);
}

void ScreenEffectsManager::Update() {
  // Publishes where the key is as long as this class holds it. MoveKey gives the reference up, so
  // the value then stays at the last place before the flight.
  if (keyInstance) keyPosition->value = keyInstance->WorldPosition();
  // What closes may have led the player to the can.
  if (!isSplendorInMotion || TheScreens().IsChanging()) return;
  const State* screen = TheScreens().currentState();
  if (screen && StateType("MainHubState").Matches(*screen)) return;

  // Cleared first, so the next Update does not cut the splendor short a second time.
  isSplendorInMotion = false;
  DropTweens(Owner());
  // The action is taken out before it is called, so it can run once at most.
  std::exchange(leftSplendorEarly, {})();
  // Starts from the value reached so far, so the light fades without a jump. OnSplendorFinish then
  // switches the parts off, as after a full run.
  const float value = splendorEffect->EffectMat->GetFloat("_Controller");
  ChangeValue(*this, value, 0, Do(&ScreenEffectsManager::ControlSplendor), {.seconds = 0.2f},
      Do(&ScreenEffectsManager::OnSplendorFinish));
}

// ---- What a won level gives

static SceneObject& MainCanvas() { return Manager::Get<CanvasManager>()->canvas().Owner(); }

static SceneObject& Make(
    Template& effect, const SceneObject& anchor, SceneObject& parent = MainCanvas()) {
  // The parent comes first, because the place and rotation are then set in world terms, while the
  // scale is relative to that parent.
  SceneObject& made = effect.Instantiate(&parent);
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
  // The first star makes a panel that the later ones share. MoveStars gives it up together with
  // the list, so the next win starts with a new one.
  if (!starPanel) {
    starPanel = SceneObject::Create("Won Stars", &MainCanvas());
    starPanel->Add<Widget>();
  }
  starInstances.push_back(Make(*starEffect, anchor, *starPanel));
}
void ScreenEffectsManager::InstatniateSpecialItemEffect(
    const SceneObject& anchor, Ref<Picture> sprite) {
  SceneObject& item = Make(*specialItemEffect, anchor);
  item.FindBelow<Image>()->SetPicture(sprite);
  specialItemsInstances.push_back(item);
}

void ScreenEffectsManager::MoveWinWinEffects(
    Vec3 keyPanelPos, Vec3 leaguePanelPos, Action callback) {
  // The callback goes to each kind of prize and runs once for each piece that arrives, not once
  // for the whole: two stars, a key and a special item make four calls. Kinds without a piece make
  // none.
  MoveStars(leaguePanelPos, callback);
  MoveKey(keyPanelPos, callback);
  MoveThrophy(leaguePanelPos, callback);
  MoveSpecialItems(leaguePanelPos, callback);
}

static void PlayNumbered(const std::string& key, int number) {
  Manager::Get<AudioManager>()->PlaySound(key + std::to_string(number));
}

void ScreenEffectsManager::MoveStars(Vec3 leaguePanelPos, Action callback) {
  constexpr double interval = 0.4;
  // Taking the list empties the member, so a second call finds no stars to move.
  const std::vector<Ref<SceneObject>> stars = std::exchange(starInstances, {});
  int number = 0;
  for (const Ref<SceneObject>& star : stars) {
    star->Get<Animator>().Trigger("Start");
    // Three stars start after 0, 0.4 and 0.8 seconds. The increment comes before the capture
    // below, so their sounds are numbered 1, 2 and 3.
    const double start = interval * number++;
    // The last star takes the shared panel along and destroys it on arrival. The stars before it
    // carry null.
    const Ref<SceneObject> goesToo = star == stars.back() ? std::exchange(starPanel, {}) : nullptr;
    After(start, Action(*star, [star, number, leaguePanelPos, goesToo, callback] {
      PlayNumbered("mains_league_star_", number);
      Manager::Get<TweeningManager>()->MoveTaskStar(
          *star, leaguePanelPos, Action(*star, [star, goesToo, callback] {
            star->Destroy();
            if (goesToo) goesToo->Destroy();
            callback();
          }));
    }));
  }
}

void ScreenEffectsManager::MoveSpecialItems(Vec3 leaguePanelPos, Action callback) {
  constexpr double interval = 1, restSeconds = 0.5;
  int number = 0;
  // The loop runs over the list that was taken out, while the member is already empty for the next
  // win.
  for (const Ref<SceneObject>& item : std::exchange(specialItemsInstances, {})) {
    const double start = interval * number++;
    After(start, Action(*item, [item, number, leaguePanelPos, callback] {
      item->Get<Animator>().Trigger("Start");
      PlayNumbered("mains_league_star_", number);
      Manager::Get<TweeningManager>()->MoveSpecialItemToPanel(
          *item, leaguePanelPos, Action(*item, [item, callback] {
            // The item stays for half a second after it has arrived, but the callback does not
            // wait for that.
            item->DestroyAfter(restSeconds);
            callback();
          }));
    }));
  }
}

static void FlyAlone(Ref<SceneObject> piece, const char* sound, Vec3 to, Action callback) {
  // No piece means no sound and no callback. A caller that needs an answer has to check first, as
  // HandOverKey does.
  if (!piece) return;
  piece->Get<Animator>().Trigger("Start");
  Manager::Get<AudioManager>()->PlaySound(sound);
  Manager::Get<TweeningManager>()->MoveTaskStar(*piece, to, Action(*piece, [piece, callback] {
    // The callback runs while the piece still exists, unlike in MoveStars, where the star is
    // destroyed first.
    callback();
    piece->Destroy();
  }));
}

void ScreenEffectsManager::MoveKey(Vec3 keyPanelPos, Action callback) {
  if (keyInstance) keyInstance->Get<DrawGroup>().sortsAlone = true;  // above popups that open now
  FlyAlone(std::exchange(keyInstance, {}), "mains_key_receive", keyPanelPos, std::move(callback));
}
void ScreenEffectsManager::HandOverKey(Vec3 keyPanelPos, Action callback) {
  // Without a key the callback comes at once, where MoveKey would stay silent.
  keyInstance ? MoveKey(keyPanelPos, std::move(callback)) : callback();
}
void ScreenEffectsManager::MoveThrophy(Vec3 leaguePanelPos, Action callback) {
  FlyAlone(
      std::exchange(throphyInstance, {}), "mains_quest_tap", leaguePanelPos, std::move(callback));
}

// ---- Stars on the map

void ScreenEffectsManager::InstatniateSagaStarEffect(const SceneObject& anchor) {
  sagaStarInstances.push_back(Make(*starEffect, anchor));
}

void ScreenEffectsManager::FadeSagaStars() {
  // A second call while the stars fade must not trigger Hide again.
  if (areSagaStarsFading) return;
  for (const Ref<SceneObject>& star : sagaStarInstances) star->Get<Animator>().Trigger("Hide");
  // Stays false without stars, because it is the landing of the last star that clears it. Set for
  // an empty list, it would block later fades and mute later stars.
  areSagaStarsFading = !sagaStarInstances.empty();
}

Vec3 ScreenEffectsManager::PlaceOfSagaStar(int star, const SceneObject& flying) const {
  const std::vector<Vec3>& places = sagaStarsPositions->value;
  // Places count from 0. With three places, star 4 is logged as star 5 and flies to the last
  // place; with no places at all it stays where it is.
  if (star < static_cast<int>(places.size())) return places[star];
  LogError("The map has no place for star " + std::to_string(star + 1));
  return places.empty() ? flying.WorldPosition() : places.back();
}

void ScreenEffectsManager::MoveSagaStars(
    bool shouldStarsFade, int previouslyCollectedStars, Callback<int> shine) {
  constexpr double interval = 0.4;
  if (shouldStarsFade) FadeSagaStars();
  int number = 0;
  // Loops over a copy, since landing stars erase themselves from the member list.
  for (const Ref<SceneObject>& star : std::vector(sagaStarInstances)) {
    // Fading stars have had their Hide trigger and must not be started as well.
    if (!areSagaStarsFading) star->Get<Animator>().Trigger("Start");
    const double start = interval * number;
    // With one star collected before and two new ones, the places are 1 and 2, the starts 0 and
    // 0.4 seconds. The place counts on from the earlier stars, while number, which picks the
    // sound, begins at 1 for each call.
    const int place = previouslyCollectedStars + number++;
    After(start, Do([this, star, number, place, shine] {
      // The star may have gone during the wait.
      if (!star) return;
      Manager::Get<AudioManager>()->PlaySound("mains_saga_stars_fly");
      Manager::Get<TweeningManager>()->MoveSagaStar(
          *star, PlaceOfSagaStar(place, *star), Do([this, star, number, place, shine] {
            // Read on landing, so a fade that begins during the flight silences this sound too.
            // The place is still reported to shine.
            if (!areSagaStarsFading) PlayNumbered("mains_saga_star_appear_", number);
            star->Destroy();
            std::erase(sagaStarInstances, star);
            if (sagaStarInstances.empty()) areSagaStarsFading = false;
            shine(place);
          }));
    }));
  }
}

// ---- Dialogues

void ScreenEffectsManager::RegisterDialgoueCamera(const Camera& camera) {
  // Null if the camera has no such component, for which CustomTransitionEffect checks.
  customTransition = camera.Find<CustomTransiton>();
}

std::shared_ptr<Texture> ScreenEffectsManager::GetTexture(const std::string& name) const {
  const auto isMeant = [&name](const Ref<Picture>& picture) {
    // A name like "circle" stands for the picture "transitions/circle".
    return picture->name == "transitions/" + name;
  };
  const auto found = std::ranges::find_if(textureList, isMeant);
  if (found != textureList.end()) return (*found)->texture;
  LogError("Cant find " + name + " from custom transition dialogue not in texture directionary");
  // StartTransition takes null as a plain fade, so a wrong name costs the shape but not the
  // transition.
  return nullptr;
}

static Color ColorOf(const std::string& hexColor) {
  try {
    return Misc::HexToColor(hexColor);
  } catch (const std::exception&) {
    LogError("Could not parse hex color from custom transition dialogue node");
    // A colour that can't be read becomes fully transparent, and the transition still runs to its
    // end and calls back.
    return {0, 0, 0, 0};
  }
}

void ScreenEffectsManager::CustomTransitionEffect(float duration, const std::string& textureName,
    const std::string& hexColor, float startCutoff, float endCutoff, float startAlpha,
    float endAlpha, bool distort, TweenEaseType tween, Callback<int> onFinish) {
  if (!customTransition) {
    LogError("Transition started byt custom transtion reference is null");
    // Without a dialogue camera the main one from Init is tried, and what is found there is kept
    // for later transitions.
    RegisterDialgoueCamera(*mainCamera);
  }
  if (!customTransition) {
    LogError("Transition started byt custom transtion reference is null !!!");
    // Whoever waits for the end of the transition gets the same 0 as after a real one and can go
    // on.
    return onFinish(0);
  }
  customTransition->StartTransition(duration, GetTexture(textureName), ColorOf(hexColor),
      startCutoff, endCutoff, startAlpha, endAlpha, distort, tween, std::move(onFinish));
}

void ScreenEffectsManager::EndCustomTransition() {
  // Also uncovers a picture that a finished transition has left covered, since Clear sets the
  // cutoff to 0.
  if (customTransition) customTransition->Clear();
}
