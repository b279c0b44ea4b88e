/*
 * Opens the choice of looks when a finger rests long enough on a thing. OnPointerDown starts a
 * wait, ShowLoader then puts up the animated flower and starts a second wait, and
 * ChangeDecorationEvent pushes the screen. Both waits share one timer, so StopLoader can break off
 * either stage when the finger lifts or the button is disabled.
 */
#include "story/garden/GardenItemPresser.h"

#include <algorithm>

#include "engine/Animator.h"
#include "engine/Canvas.h"
#include "engine/Content.h"
#include "framework/Manager.h"
#include "screens/CanvasManager.h"
#include "screens/StateMachineManager.h"
#include "story/GardenManager.h"
#include "story/garden/DecorationState.h"
#include "story/garden/RuntimeGardenElement.h"

DESCRIBE(GardenItemPresser, element, itemPresserTemplate, showLoaderHoldTime, offset)

void GardenItemPresser::OnPointerDown(const Pointer& pointer) {
  Button::OnPointerDown(pointer);
  const auto isHeld = [](const Ref<GardenItemPresser>& thing) {
    return thing->waiting.IsRunning();
  };
  // One hold at a time: a second finger finds the timer of the first still running and starts
  // nothing.
  const bool isAnotherHeld = std::ranges::any_of(FindAllInWorld<GardenItemPresser>(), isHeld);
  if (isAnotherHeld || !Manager::Get<GardenManager>()->TakesPresses()) return;
  const Vec2 finger = pointer.position;
  waiting = After(showLoaderHoldTime, Do([this, finger] { ShowLoader(finger); }));
}

void GardenItemPresser::OnPointerUp(const Pointer& pointer) {
  Button::OnPointerUp(pointer);
  StopLoader();
}

void GardenItemPresser::OnDisable() {
  Button::OnDisable();
  StopLoader();
}

void GardenItemPresser::ShowLoader(Vec2 finger) {
  const Canvas& canvas = Manager::Get<CanvasManager>()->canvas();
  loader = itemPresserTemplate->Instantiate(&canvas.Owner());
  loader->SetWorldPosition(canvas.ToWorld(finger) + Vec3(offset, 0));
  // The animation sets the length of the second wait. With a hold time of 0.5 seconds and a clip
  // of 1 second the screen opens after 1.5 seconds.
  waiting = After(
      loader->Get<Animator>().FirstClipLength(), Do(&GardenItemPresser::ChangeDecorationEvent));
}

void GardenItemPresser::StopLoader() {
  waiting.Cancel();
  if (loader) loader->Destroy();
}

void GardenItemPresser::ChangeDecorationEvent() {
  StopLoader();
  // Asked again, because the answer may have changed while the finger was held.
  if (!Manager::Get<GardenManager>()->TakesPresses()) return;
  TheScreens().PushState<DecorationState>(std::make_shared<DecorationStateParam>(*element));
}
