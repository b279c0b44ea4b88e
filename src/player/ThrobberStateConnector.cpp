/*
 * Reports the waiting window to the server as opened when it starts and as closed when Hide is
 * called.
 */
#include "player/ThrobberStateConnector.h"

#include "engine/Animator.h"
#include "engine/Timer.h"
#include "library/Misc.h"
#include "net/NetworkManager.h"
#include "screens/StateMachineManager.h"

DESCRIBE(ThrobberStateConnector)

void ThrobberStateConnector::OnStart() {
  // Must be set before Report, which builds the popup's id from it; the same value later gives the
  // closing report its matching id.
  startTimeStamp = Misc::GetTimeStampDouble();
  Report(true);
}

void ThrobberStateConnector::Hide() {
  Report(false);
  Get<Animator>().Trigger("Hide");
  // The object stays for half a second of real time after the trigger.
  AfterReal(0.5, Do([this] { Owner().Destroy(); }));
}

void ThrobberStateConnector::Report(bool opened) const {
  NetworkManager* network = Manager::Get<NetworkManager>();
  if (!network) return;
  const std::string name = "Throbber Window";
  const std::string id = TheScreens().GetPopupStringId(name, startTimeStamp);
  opened ? network->SendPopupStartedEvent(id, name, true)
         : network->SendPopupFinishedEvent(id, name, true);
}
