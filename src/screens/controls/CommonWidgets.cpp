/*
 * Holds a button that changes its size while pressed, a number that climbs in bumps, and words of
 * a text that run handlers when tapped. The counter keeps a shown and a target value: Animate or
 * AnimateTo sets them, and Update bumps the one towards the other every 0.15 seconds of real time.
 * The button and the counter share PlayWidgetSound.
 */
#include "screens/controls/CommonWidgets.h"

#include <algorithm>
#include <stdexcept>

#include "engine/App.h"
#include "engine/Button.h"
#include "model/TranslationsManager.h"
#include "screens/controls/RepeatButtons.h"
#include "sound/ClipsManager.h"
#include "sound/MixersManager.h"
#include "sound/Sound.h"

DESCRIBE(CommonButtonController, scaleDownInsteadOfUp, useAudio, scaleChange)
DESCRIBE(AnimatedTextCounter, playCoinBumpSound)
DESCRIBE(ClickableWord, text, clickableWordsKeys, eventHandlers)
OPTIONAL(ClickableWord, text)

static void PlayWidgetSound(const char* clip) {
  const auto clips = Manager::Get<ClipsManager>();
  const auto mixers = Manager::Get<MixersManager>();
  // Without either manager the widget works on in silence.
  if (!clips || !mixers) return;
  Sound sound;
  sound.clip = clips->GetClipFor(clip);
  sound.mixerGroup = mixers->uiMixerGroup;
  sound.Play();
}

// ---- A button

void CommonButtonController::OnCreate() { scaleAtRest = Owner().scale; }

void CommonButtonController::OnPointerDown(const Pointer&) {
  const Button* button = Find<Button>();
  const SimpleRepeatButton* repeatButton = Find<SimpleRepeatButton>();
  // A button that takes no presses must not look or sound as if it did.
  if ((button && !button->IsInteractable()) || (repeatButton && !repeatButton->IsRunning())) return;
  // Worked out from the size at rest, so repeated presses don't add up; a change of 0.1 gives 1.1
  // or 0.9 times that size.
  Owner().scale = scaleAtRest * (1 + (scaleDownInsteadOfUp ? -scaleChange : scaleChange));
  if (useAudio) PlayWidgetSound("button_click");
}

void CommonButtonController::OnPointerUp(const Pointer&) { Owner().scale = scaleAtRest; }

// ---- A counter

void AnimatedTextCounter::OnCreate() { ShowCurrent(); }

void AnimatedTextCounter::Animate(int from, int to) {
  current = from;
  target = to;
}

void AnimatedTextCounter::AnimateTo(int to, bool immediate) {
  target = to;
  // Shows the first step at once; Update does the others.
  if (!immediate && current < to) return Bump();
  current = to;
  ShowCurrent();
}

void AnimatedTextCounter::Bump() {
  lastBump = App::Current().realNow;
  Owner().scale = {1.125f, 1.1f, 1};
  // Goes half of the way that is left, by at least 1 and not past the target: from 0 to 10 it
  // shows 5, 7, 8, 9, 10.
  current = std::min(current + std::max(1, (target - current) / 2), target);
  ShowCurrent();
  if (playCoinBumpSound) PlayWidgetSound("coin_bump");
}

void AnimatedTextCounter::Update() {
  constexpr double interval = 0.15;
  const double now = App::Current().realNow;
  if (current == target) {
    Owner().scale = Vec3(1);
  } else if (now - lastBump >= interval) {
    Bump();
  }
  if (Owner().scale.x <= 1) return;
  const auto settled = static_cast<float>(std::min((now - lastBump) / interval, 1.0));
  Owner().scale = {glm::mix(1.125f, 1.0f, settled) * 1.1f, glm::mix(1.1f, 1.0f, settled), 1};
}

// ---- A word

void ClickableWord::Validate() const {
  // OnPointerClick uses one index for both lists.
  if (clickableWordsKeys.size() != eventHandlers.size()) {
    throw std::runtime_error("needs as many event handlers as words");
  }
}

void ClickableWord::OnStart() {
  if (!text) text = Find<Text>();
  if (!text) SetEnabled(false);
}

void ClickableWord::OnPointerClick(const Pointer& pointer) {
  const std::string word = text ? text->WordAt(pointer.position) : "";
  // An empty word could otherwise match a key whose translation is empty.
  if (word.empty()) return;
  for (size_t i = 0; i < clickableWordsKeys.size(); ++i) {
    // Compares with the translation and not the key; of two keys with the same translation, the
    // first wins.
    if (Translate(clickableWordsKeys[i]) == word) return eventHandlers[i]();
  }
}
