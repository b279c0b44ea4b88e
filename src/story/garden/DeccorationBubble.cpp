/*
 * Puts decorations into the garden during a dialogue and lets the player pick a look when there
 * are several. ShowDecoration either settles the matter at once or stores the element and the
 * callback, opens the tray and waits. AcceptChoice then reads the same fields to save the look,
 * close the bubble and let the dialogue go on. Each path through showing and hiding ends with a
 * single 0 to the callback.
 */
#include "story/garden/DeccorationBubble.h"

#include "engine/Animator.h"
#include "engine/Button.h"
#include "engine/Log.h"
#include "framework/GameEvent.h"
#include "screens/ButtonExtension.h"
#include "sound/AudioManager.h"
#include "story/GardenManager.h"
#include "story/garden/DecorationTray.h"
#include "story/garden/RuntimeGardenElement.h"

DESCRIBE(DeccorationBubble, tray, partlyEventEater, decorationGameEvent)

static GardenManager& TheGarden() { return *Manager::Get<GardenManager>(); }

void DeccorationBubble::OnCreate() {
  ButtonExtension::AddClickListener(tray->acceptButton, Do(&DeccorationBubble::AcceptChoice), true);
}

void DeccorationBubble::ShowDecoration(const std::string& id, const std::string& group,
    AppearanceType appearance, float time, bool onTop, Callback<int> finish) {
  runtimeElement = TheGarden().GetRuntimeElement(id);
  const std::vector<int> looks =
      runtimeElement ? runtimeElement->LooksOf(group) : std::vector<int>();
  // An unknown id and a group without looks both let the dialogue go on; the log entry is for the
  // second case.
  if (looks.empty()) {
    if (runtimeElement) LogError(id + " has no look of the group " + group);
    return finish(0);
  }
  // A negative currentElement means that no look is set yet. It has to be read before
  // ChangeVisualization sets one.
  const bool isNew = runtimeElement->currentElement < 0;
  runtimeElement->ChangeVisualization(looks.front(), appearance, time);
  if (isNew) runtimeElement->Celebrate();
  // With a single look there is nothing to choose, so it is stored without opening the tray.
  if (looks.size() == 1) {
    TheGarden().SetDecoration(id, looks.front(), false);
    return finish(0);
  }
  // Kept until AcceptChoice, since the dialogue must wait for the player.
  onFinish = std::move(finish);
  isChoosing = true;
  isOnTop = onTop;
  // The first look already stands in the garden and is the one selected in the tray. Picking
  // another changes what is seen, but SetDecoration isn't called before the player accepts.
  tray->Offer(*runtimeElement, looks, looks.front(), Do([this, appearance, time](int look) {
    Manager::Get<AudioManager>()->PlaySound("general_article_switch");
    runtimeElement->ChangeVisualization(look, appearance, time);
  }));
  runtimeElement->GlowDecoration(true, true);
  Get<Animator>().Trigger(isOnTop ? "ShowTop" : "Show");
  Manager::Get<AudioManager>()->PlaySound("general_article_in");
  Manager::Get<AudioManager>()->PlaySound("general_article_switch");  // to the first look
  decorationGameEvent->Raise();
}

void DeccorationBubble::AcceptChoice() {
  // A second click, or a call while nothing is offered, ends here, so onFinish runs once for each
  // choice.
  if (!std::exchange(isChoosing, false)) return;
  tray->StopOffering();
  runtimeElement->GlowDecoration(false, true);
  runtimeElement->Celebrate();
  // currentElement is the look picked last, or the first one if the player changed nothing.
  TheGarden().SetDecoration(runtimeElement->id, runtimeElement->currentElement, true);
  // Must match the trigger that ShowDecoration used, which is why isOnTop is remembered.
  Get<Animator>().Trigger(isOnTop ? "HideTop" : "Hide");
  Manager::Get<AudioManager>()->PlaySound("general_article_use");
  // Comes last because the dialogue may go straight on to another ShowDecoration, which replaces
  // the element, the callback and isOnTop.
  onFinish(0);
}

void DeccorationBubble::HideDecoration(
    const std::string& id, AppearanceType appearance, float time, Callback<int> finish) {
  // An element that isn't found is skipped, and the callback still runs so that the dialogue
  // doesn't stop.
  if (RuntimeGardenElement* element = TheGarden().GetRuntimeElement(id)) {
    element->Hide(appearance, time);
    element->GlowDecoration(false, true);
    TheGarden().DeactivateDecoration(id);
  }
  finish(0);
}

void DeccorationBubble::ActivatePartlyEventEater(bool active) {
  partlyEventEater->SetActive(active);
}
