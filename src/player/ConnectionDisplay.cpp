/*
 * Puts waiting signs and final popups on the overlay canvas, above the game's screens. The
 * indicator and the throbber are each made from a template when shown, and kept in a reference
 * that tells whether there is one to take away. The indicator is also reported to the server as a
 * popup with a start and a finish. The two final popups block the screens behind them, and their
 * button restarts or quits.
 */
#include "player/ConnectionDisplay.h"

#include "engine/App.h"
#include "engine/Canvas.h"
#include "engine/SceneObject.h"
#include "library/Misc.h"
#include "net/NetworkManager.h"
#include "player/ThrobberStateConnector.h"
#include "screens/CanvasManager.h"
#include "screens/GenericPopupState.h"
#include "screens/StateMachineManager.h"

DESCRIBE(ConnectionDisplay, indicator, throbber)

namespace {

constexpr const char* popupName = "WiFi Indicator";  // in the server's statistics
constexpr float fadeSeconds = 0.5f;

// Start and finish are matched by this id, so startTimeStamp must stay the same from ShowIndicator
// to HideIndicator.
std::string PopupId(double startTimeStamp) {
  return TheScreens().GetPopupStringId(popupName, startTimeStamp);
}

}  // namespace

void ConnectionDisplay::ShowIndicator() {
  CanvasManager& canvases = *Get<CanvasManager>();
  canvases.FadeInOverlayBlend(0.5f, fadeSeconds);
  startTimeStamp = Misc::GetTimeStampDouble();
  Get<NetworkManager>()->SendPopupStartedEvent(PopupId(startTimeStamp), popupName, true);
  indicatorInstance = indicator->Instantiate(&canvases.overlayCanvas().Owner());
}

void ConnectionDisplay::HideIndicator() {
  Get<CanvasManager>()->FadeOutOverlayBlend(0, fadeSeconds);
  if (!indicatorInstance) return;
  // The reference is emptied here, so a second call stops above and one start never gets two
  // finishes.
  std::exchange(indicatorInstance, nullptr)->Destroy();
  Get<NetworkManager>()->SendPopupFinishedEvent(PopupId(startTimeStamp), popupName, true);
}

void ConnectionDisplay::ShowThrobberWindow() {
  if (throbberInstance) return;
  SceneObject& canvas = Get<CanvasManager>()->overlayCanvas().Owner();
  throbberInstance = throbber->Instantiate(&canvas).Get<ThrobberStateConnector>();
}

void ConnectionDisplay::HideThrobberWindow() {
  // Emptied before Hide(), so that ShowThrobberWindow can make a new window from then on, whatever
  // the old one still has to do.
  const Ref<ThrobberStateConnector> hiding = std::exchange(throbberInstance, nullptr);
  if (hiding) hiding->Hide();
}

// ---- What only a new start helps against

// Nothing else opens any more.
static void ShowLastPopup(const GenericPopupStateParameter::Builder& popup) {
  popup.Push();
  TheScreens().blockStateMachine = true;
}

void ConnectionDisplay::ShowReconnectionPopup() {
  // Ends a running indicator and reports its finish; without one, only the overlay's blend fades
  // out.
  HideIndicator();
  ShowLastPopup(
      GenericPopupStateParameter::Builder("reconnection.generic.popup.title",
          "reconnection.generic.popup.description", UIStateCanvas::OverlayCanvas)
          .SetAcceptButton("ok", {}, Do([] { Get<NetworkManager>()->ReconnectByRestarting(); }))
          .SetCharacter(CharacterPosition::Left, 6)
          .DontPlayHideAnimation());
}

void ConnectionDisplay::ShowDoubleSessionPopup() {
  ShowLastPopup(GenericPopupStateParameter::Builder("socialplatform.doublesession.title",
      "socialplatform.doublesession.description", UIStateCanvas::OverlayCanvas)
                    .SetAcceptButton("ok", {}, Do([] { App::Current().Quit(); }))
                    .SetCharacter(CharacterPosition::Left, 3));
}
