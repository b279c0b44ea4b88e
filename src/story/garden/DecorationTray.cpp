/*
 * Turns a list of looks into a row of tappable packets and passes the tapped look on to the
 * caller. Offer builds the row anew from the template, and SetButtonPressed keeps activeButton as
 * the one packet drawn as pressed. StopOffering leaves the packets in sight but takes their
 * listeners away.
 */
#include "story/garden/DecorationTray.h"

#include "engine/Animator.h"
#include "engine/Button.h"
#include "engine/Content.h"
#include "engine/Image.h"
#include "engine/Timer.h"
#include "screens/ButtonExtension.h"
#include "story/garden/RuntimeGardenElement.h"

DESCRIBE(DecorationTray, acceptButton, cancelButton, buttonParent, decorationButtonTemplate)

void DecorationTray::Offer(const RuntimeGardenElement& element, const std::vector<int>& looks,
    int chosen, Callback<int> onPick) {
  constexpr double secondsToHighlight = 0.1;
  for (const auto& packet : buttonParent->Children()) packet->Destroy();
  // The old packets are gone, so the next highlight must not send "Normal" to one of them.
  activeButton = nullptr;
  for (const int look : looks) {
    SceneObject& packet = decorationButtonTemplate->Instantiate(buttonParent.Get());
    packet.At("Body/Picture")->Get<Image>().SetPicture(element.elements[look].buttonIcon);
    const Ref<Animator> animator = packet.Get<Animator>();
    const auto pick = [this, animator, look, onPick] {
      SetButtonPressed(animator);
      onPick(look);
    };
    ButtonExtension::AddClickListener(packet.Get<Button>(), Do(pick), true);
    if (look == chosen) {
      After(secondsToHighlight, Do([this, animator] { SetButtonPressed(animator); }));
    }
  }
}

void DecorationTray::StopOffering() {
  for (const auto& packet : buttonParent->Children()) packet->Get<Button>().ClearListeners();
}

void DecorationTray::SetButtonPressed(Ref<Animator> packet) {
  // A second tap on the pressed packet restarts no animation, though pick still reports the look.
  if (!packet || activeButton == packet) return;
  if (activeButton) activeButton->Trigger("Normal");
  activeButton = packet;
  packet->Trigger("Pressed");
}
