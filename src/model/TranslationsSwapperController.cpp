/*
 * Turns keys and touches into single steps through the languages of the TranslationsManager.
 * Update does so only in a debug build or for a developer, and looks at the keys before the
 * fingers.
 */
#include "model/TranslationsSwapperController.h"

#include <SDL_keycode.h>

#include "engine/App.h"
#include "engine/Input.h"
#include "engine/SceneObject.h"
#include "framework/BuildKind.h"
#include "framework/DeveloperModeBehaviour.h"
#include "model/TranslationsManager.h"

DESCRIBE(TranslationsSwapperController)

// Pixels between two frames: a finger that only rests moves less.
constexpr float THIRD_TOUCH_DELTA_TO_APPLY = 25;

void TranslationsSwapperController::Next() { Get<TranslationsManager>().DownloadNextLanguage(); }

void TranslationsSwapperController::Previous() {
  Get<TranslationsManager>().DownloadPreviousLanguage();
}

void TranslationsSwapperController::Update() {
  if (!isDebugBuild && !DeveloperModeBehaviour::get()->isDeveloper) return;
  FollowKeys();
  FollowThirdFinger();
}

void TranslationsSwapperController::FollowKeys() {
  const Input& input = App::State<Input>();
  if (!input.WasPressed(SDLK_t)) return;
  // The left Ctrl is asked first, so with both held it leads back.
  if (input.IsDown(SDLK_LCTRL)) {
    Previous();
  } else if (input.IsDown(SDLK_RCTRL)) {
    Next();
  }
}

void TranslationsSwapperController::FollowThirdFinger() {
  const auto touches = App::State<Input>().Touches();
  if (touches.size() != 3) {
    lastHeight.reset();
    fingerThatSwitched.reset();
    return;
  }
  const Touch& third = touches[2];
  // A finger that has switched is passed over from here on, so one long swipe does not run through
  // several languages.
  if (fingerThatSwitched == third.finger) return;

  // The first frame has no height before it and counts as no movement. Heights of 100, 110 and 140
  // give 0, 10 and 30, and only the 30 passes the threshold.
  const float moved = third.position.y - lastHeight.value_or(third.position.y);
  if (moved < -THIRD_TOUCH_DELTA_TO_APPLY) Previous();
  if (moved > THIRD_TOUCH_DELTA_TO_APPLY) Next();
  if (std::abs(moved) > THIRD_TOUCH_DELTA_TO_APPLY) fingerThatSwitched = third.finger;
  lastHeight = third.position.y;
}
