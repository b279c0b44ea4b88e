/*
 * Keeps the developer flag and opens the suite, by call or by a series of taps. SetDeveloper
 * changes the flag together with a key in the app's legacy entries, from which Init restores it.
 * The taps are followed in Update, in debug builds only, and they open the suite without switching
 * the mode on.
 */
#include "framework/DeveloperModeBehaviour.h"

#include <algorithm>

#include "engine/Input.h"
#include "engine/PointerEvents.h"
#include "engine/Screen.h"
#include "framework/BuildKind.h"

DESCRIBE(DeveloperModeBehaviour, isDeveloper)

namespace {

constexpr const char* legacyName = "developer mode";

constexpr bool L = false, R = true;
constexpr bool leftRightTapCheatSequence[] = {L, R, R, L, R, L, L, L, R, R};

}  // namespace

void DeveloperModeBehaviour::Init() {
  // The key's presence counts, not its value, so switching off has to erase it.
  if (App::Current().legacy.contains(legacyName)) isDeveloper = true;
  App::State<Pointers>().explains = isDebugBuild;
}

void DeveloperModeBehaviour::SetDeveloper(bool on) {
  isDeveloper = on;
  if (on) {
    App::Current().legacy[legacyName] = true;
  } else {
    App::Current().legacy.erase(legacyName);
  }
}

void DeveloperModeBehaviour::AddOnActivatedCallback(Action callback) {
  if (std::ranges::find(onActivatedCallbacks, callback) == onActivatedCallbacks.end()) {
    onActivatedCallbacks.push_back(std::move(callback));
  }
}

void DeveloperModeBehaviour::DeveloperOn() {
  SetDeveloper(true);
  // The list is emptied before the calls, so a callback that registers again waits for the next
  // activation.
  for (const Action& callback : std::exchange(onActivatedCallbacks, {})) callback();
  ShowSuite();
}

void DeveloperModeBehaviour::DeveloperOff() {
  SetDeveloper(false);
  HideSuite();
}

void DeveloperModeBehaviour::Update() {
  if (!isDebugBuild) return;
  const std::span<const Touch> touches = App::State<Input>().Touches();
  if (touches.empty() || touches.front().phase != TouchPhase::Began) return;

  const bool tap = touches.front().position.x > std::floor(App::State<Screen>().size.x / 2);
  int& index = currentCorrectSequenceIndex;
  ++index;
  // A wrong tap on the left may still begin a new try: after L, R a further L sets the index to 0,
  // while L, R, R, R sets it to -1.
  if (tap != leftRightTapCheatSequence[index]) index = tap == leftRightTapCheatSequence[0] ? 0 : -1;
  if (index < static_cast<int>(std::size(leftRightTapCheatSequence)) - 1) return;
  index = -1;
  ShowSuite();
}
