/*
 * Runs the life of a screen built from a template. StartState places a copy on the canvas,
 * connects it, plays its "Show" animation and reports the opening; FreezeState and UnfreezeState
 * hide and show it; FinishState destroys it and reports the closing. The start time links the two
 * reports, and isReported keeps them in pairs.
 */
#include "framework/UIConnectedState.h"

#include <algorithm>

#include "engine/App.h"
#include "engine/Input.h"
#include "framework/CanvasManager.h"
#include "framework/StateMachineManager.h"
#include "framework/utils/Misc.h"
#include "net/NetworkManager.h"

DESCRIBE(UIConnector)
DESCRIBE(UILayoutState, uiTemplate, uiTemplateResource, uiStateCanvas)

void UIConnector::AssertNotNull(std::initializer_list<AnyRef> references) const {
  // One empty reference is enough to throw, and the message names the class but not the field.
  if (std::ranges::all_of(references, [](const AnyRef& reference) { return bool(reference); })) {
    return;
  }
  throw std::runtime_error("All params in " + std::string(GetType().name) + " has to be filled!");
}

void UILayoutState::StartState(StartParameterPtr startParameter) {
  // Without a parameter the canvas set before stays in use.
  if (startParameter) uiStateCanvas = startParameter->canvas;
  instantiatedTemplate = CreateConnector();
  FindConnector();
  InitConnector();
  // Must be set before Report, which makes the popup's id from it. The closing report uses the
  // same stamp.
  startTimeStamp = Misc::GetTimeStampDouble();
  isReported = true;
  Report(true, startParameter && startParameter->openedAutomatically);
}

SceneObject& UILayoutState::CreateConnector() {
  // A template assigned directly wins; the resource name is only tried without one.
  if (!uiTemplate) LoadStateFromResources();
  if (!uiTemplate) {
    throw std::runtime_error("No layout template was provided for " + std::string(GetType().name));
  }
  SceneObject& canvas = Manager::Get<CanvasManager>()->GetCanvasTransform(uiStateCanvas);
  return uiTemplate->Instantiate(&canvas);
}

void UILayoutState::LoadStateFromResources() {
  const size_t start = uiTemplateResource.find_first_not_of(" \t\n");
  // A blank name leaves the template null, and CreateConnector then throws.
  if (start == std::string::npos) return;
  const size_t end = uiTemplateResource.find_last_not_of(" \t\n");
  // Cuts the blanks around the name: in " ui/Shop\n" start is 1 and end is 7, so 7 characters
  // remain.
  const std::string name = uiTemplateResource.substr(start, end - start + 1);
  Content& content = App::State<Content>();
  if (content.Has<Template>(name)) uiTemplate = content.Get<Template>(name);
}

void UILayoutState::InitConnector() {
  SceneObject& canvas = *instantiatedTemplate->Parent();
  if (uiStateCanvas == UIStateCanvas::Canvas) {
    // The count includes the new object: as the last of 4 it moves from index 3 to 2, and the one
    // that was on top stays there.
    instantiatedTemplate->SetSiblingIndex(canvas.ChildCount() - 2);  // below the last one
  }
  // The template must have a UIConnector at or below its root, but an Animator beside it is
  // optional.
  if (Animator* animator = instantiatedTemplate->FindBelow<UIConnector>()->Find<Animator>()) {
    animator->Trigger("Show");
  }
}

void UILayoutState::UpdateState() {
  // Only states that implement IClosableUIState react to the back button.
  auto* closable = dynamic_cast<IClosableUIState*>(this);
  if (closable && App::State<Input>().WasBackPressed()) closable->CloseStateOnSystemButton();
}

void UILayoutState::FreezeState() {
  if (hideUiOnPause() && instantiatedTemplate) instantiatedTemplate->SetActive(false);
}

void UILayoutState::UnfreezeState() {
  if (instantiatedTemplate) instantiatedTemplate->SetActive(true);
}

void UILayoutState::FinishState() {
  // Drops the template only if it has a resource name, by which the next start can load it again.
  if (!uiTemplateResource.empty() && setTemplateToNull()) uiTemplate = nullptr;
  if (instantiatedTemplate) instantiatedTemplate->Destroy();
  // Reports the closing once, and only if the start got as far as its own report.
  if (std::exchange(isReported, false)) Report(false, isClosingAutomatically());
}

void UILayoutState::Report(bool opened, bool automatic) const {
  NetworkManager* network = Manager::Get<NetworkManager>();
  // Without a network manager the screen works as usual and nothing is reported.
  if (!network) return;
  const std::string& popupName = Owner().name;
  const std::string popupId =
      Manager::Get<StateMachineManager>()->GetPopupStringId(popupName, startTimeStamp);
  if (opened) {
    network->SendPopupStartedEvent(popupId, popupName, automatic);
  } else {
    network->SendPopupFinishedEvent(popupId, popupName, automatic);
  }
}
