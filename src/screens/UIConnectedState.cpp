#include "screens/UIConnectedState.h"

#include <algorithm>

#include "engine/App.h"
#include "engine/CanvasGroup.h"
#include "engine/Input.h"
#include "engine/Timer.h"
#include "library/Misc.h"
#include "library/StringExtensions.h"
#include "net/NetworkManager.h"
#include "screens/CanvasManager.h"
#include "screens/StateMachineManager.h"

DESCRIBE(UIConnector, secondsToLeave)
DESCRIBE(UILayoutState, uiTemplate, uiTemplateResource, uiStateCanvas)

namespace {

Ref<Template> FindTemplate(std::string_view name) {  // null when there is none
  constexpr std::string_view blanks = " \t\r\n";
  name.remove_prefix(std::min(name.find_first_not_of(blanks), name.size()));
  name = name.substr(0, name.find_last_not_of(blanks) + 1);
  Content& content = App::State<Content>();
  return content.Has<Template>(name) ? &content.Get<Template>(name) : nullptr;
}

}  // namespace

void UIConnector::AssertNotNull(std::initializer_list<AnyRef> references) const {
  if (std::ranges::all_of(references, [](const AnyRef& reference) { return bool(reference); })) {
    return;
  }
  throw std::runtime_error("All params in " + std::string(GetType().name) + " has to be filled!");
}

void UILayoutState::StartState(StartParameterPtr startParameter) {
  if (startParameter) uiStateCanvas = startParameter->canvas;
  instantiatedTemplate = CreateConnector();
  instantiatedConnector = FindConnector();
  InitConnector();
  startTimeStamp = Misc::GetTimeStampDouble();
  isReported = true;
  Report(true, startParameter && startParameter->openedAutomatically);
}

SceneObject& UILayoutState::CreateConnector() {
  if (!uiTemplate) LoadStateFromResources();
  if (!uiTemplate) {
    throw std::runtime_error("No layout template was provided for " + std::string(GetType().name));
  }
  SceneObject& canvas = Manager::Get<CanvasManager>()->GetCanvasTransform(uiStateCanvas);
  return uiTemplate->Instantiate(&canvas);
}

void UILayoutState::LoadStateFromResources() { uiTemplate = FindTemplate(uiTemplateResource); }

void UILayoutState::LoadStateFromAssetBundles(
    const std::string& bundleName, const std::string& templateName) {
  uiTemplate = FindTemplate(StringExtensions::ToLower(bundleName) + "/" + templateName);
}

void UILayoutState::InitConnector() {
  SceneObject& canvas = *instantiatedTemplate->Parent();
  if (uiStateCanvas == UIStateCanvas::Canvas) {
    instantiatedTemplate->SetSiblingIndex(canvas.ChildCount() - 2);  // below the last one
  }
  if (Animator* animator = instantiatedConnector->Find<Animator>()) animator->Trigger("Show");
}

void UILayoutState::UpdateState() {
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
  if (!uiTemplateResource.empty() && setTemplateToNull()) uiTemplate = nullptr;
  if (instantiatedTemplate) RemoveLayout();
  if (unloadUnusedAssets()) {
    StateMachineManager& screens = *Manager::Get<StateMachineManager>();
    AfterReal(0.2, screens.Do(&StateMachineManager::UnloadUnusedAssets));
  }
  if (std::exchange(isReported, false)) Report(false, isClosingAutomatically());
}

void UILayoutState::RemoveLayout() {
  const Ref<UIConnector> leaving = std::exchange(instantiatedConnector, nullptr);
  SceneObject& layout = *std::exchange(instantiatedTemplate, nullptr);
  if (!leaving || leaving->secondsToLeave <= 0) return layout.Destroy();

  if (CanvasGroup* group = layout.Find<CanvasGroup>()) group->blocksTaps = false;
  leaving->Get<Animator>().Trigger("Hide");
  layout.DestroyAfter(leaving->secondsToLeave);
}

void UILayoutState::Report(bool opened, bool automatic) const {
  NetworkManager* network = Manager::Get<NetworkManager>();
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
