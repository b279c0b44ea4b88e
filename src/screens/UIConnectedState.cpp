/*
 * Gives a screen its layout, connects the buttons to the screen's operations, and takes the layout
 * away again. StartState makes the layout from a template, finds its connector and wires the
 * clicks listed there. A tap goes through Click to Perform, which looks the operation up by name.
 * Close and LeaveFor go through Leave and Hide, and ask the StateMachineManager for the change
 * once the animation is over. The flags isLeaving and hasHidden tie these steps to UnfreezeState
 * and RemoveLayout.
 */
#include "screens/UIConnectedState.h"

#include <algorithm>

#include "engine/Animator.h"
#include "engine/App.h"
#include "engine/Button.h"
#include "engine/CanvasGroup.h"
#include "engine/Image.h"
#include "engine/Input.h"
#include "engine/PointerEvents.h"
#include "engine/Screen.h"
#include "engine/Timer.h"
#include "engine/WebPage.h"
#include "library/Misc.h"
#include "library/StringExtensions.h"
#include "model/TranslationsManager.h"
#include "net/NetworkManager.h"
#include "screens/BarrelScroll.h"
#include "screens/ButtonExtension.h"
#include "screens/CanvasManager.h"
#include "screens/LayoutSounds.h"
#include "screens/StateMachineManager.h"
#include "sound/AudioManager.h"

DESCRIBE(UIConnector, clicks, secondsToLeave)
DESCRIBE(LayoutSounds, show, hide)
DESCRIBE(UILayoutState, uiTemplate, uiTemplateResource, uiStateCanvas, Close, OpenLink)
OPTIONAL(UILayoutState, uiTemplate)

namespace {

Ref<Template> FindTemplate(std::string_view name) {  // null when there is none
  constexpr std::string_view blanks = " \t\r\n";
  // A name of blanks alone becomes empty: the search gives npos, which min caps at the size, and
  // in the next line npos + 1 wraps to 0.
  name.remove_prefix(std::min(name.find_first_not_of(blanks), name.size()));
  name = name.substr(0, name.find_last_not_of(blanks) + 1);
  Content& content = App::State<Content>();
  return content.Has<Template>(name) ? &content.Get<Template>(name) : nullptr;
}

struct Operation {
  const Entry& entry;
  std::string_view constant;
};

// "PlayAgain", or with a constant "OpenLink(fanpage.link)".
Operation FindOperation(const State& screen, std::string_view text) {
  // "OpenLink(fanpage.link)" is cut at 8 and leaves the constant "fanpage.link". Without a
  // bracket, end is the size and the constant is empty, just as for "PlayAgain()". The constant is
  // a view into text and lives no longer than it.
  const size_t end = std::min(text.find('('), text.size());
  std::string_view constant = text.substr(end);
  if (constant.ends_with(')')) constant = constant.substr(1, constant.size() - 2);

  const Entry* entry = screen.GetType().Find(text.substr(0, end));
  const bool fits =
      entry && entry->call && (entry->accepts ? entry->accepts(constant) : constant.empty());
  if (fits) return {*entry, constant};
  throw std::runtime_error(
      std::string(screen.GetType().name) + " has no operation " + std::string(text));
}

// Nobody can tap what plays its "Hide" over the next screen.
void LeaveSoftly(UIConnector& connector, SceneObject& layout) {
  // The screen has let go of this layout already, so it can open again with a new one while this
  // one still plays.
  CanvasGroup* own = layout.Find<CanvasGroup>();
  CanvasGroup& group = own ? *own : layout.Add<CanvasGroup>();
  group.blocksTaps = false;
  group.isLeaving = true;
  connector.Get<Animator>().Trigger("Hide");
  layout.DestroyAfterReal(connector.secondsToLeave);
}

}  // namespace

void UIConnector::AssertNotNull(std::initializer_list<AnyRef> references) const {
  if (std::ranges::all_of(references, [](const AnyRef& reference) { return bool(reference); })) {
    return;
  }
  throw std::runtime_error("All params in " + std::string(GetType().name) + " has to be filled!");
}

// ---- Opening

void UILayoutState::StartState(StartParameterPtr startParameter) {
  // A registered screen is reused, so the flags of its last opening must go. Without a parameter,
  // uiStateCanvas keeps the value it had.
  isLeaving = hasHidden = false;
  if (startParameter) uiStateCanvas = startParameter->canvas;
  instantiatedTemplate = CreateConnector();
  instantiatedConnector = FindConnector();
  InitConnector();
  WireButtons();
  PlayLayoutSound(&LayoutSounds::show);
  startTimeStamp = Misc::GetTimeStampDouble();
  // Set this late so that RemoveLayout reports no closing when a step above has thrown. The
  // timestamp comes before Report, which builds the id from it.
  isReported = true;
  Report(true, startParameter && startParameter->openedAutomatically);
}

void UILayoutState::PrepareState() {
  if (!uiTemplate) LoadStateFromResources();
}

static void FetchPicturesOf(const Template& layout) {
  constexpr bool inactiveToo = true;
  for (const Ref<Image>& image : layout.tree->FindAllBelow<Image>(inactiveToo)) {
    if (image->picture) image->picture->texture->FetchSoon();
  }
  // A list's element template is a layout of its own and may hold further lists, hence the
  // recursion.
  for (const Ref<BarrelScroll>& list : layout.tree->FindAllBelow<BarrelScroll>(inactiveToo)) {
    FetchPicturesOf(*list->elementTemplate);
  }
}

void UILayoutState::FetchPictures() {
  if (!App::State<Screen>().renderer) return;
  const Ref<Template> layout = uiTemplate ? uiTemplate : FindTemplate(GetPathToTemplate());
  if (layout) FetchPicturesOf(*layout);
}

SceneObject& UILayoutState::CreateConnector() {
  if (!uiTemplate) LoadStateFromResources();
  if (!uiTemplate) {
    throw std::runtime_error("No layout template was provided for " + std::string(GetType().name));
  }
  SceneObject& canvas = Manager::Get<CanvasManager>()->GetCanvasTransform(uiStateCanvas);
  return uiTemplate->Instantiate(&canvas);
}

void UILayoutState::LoadStateFromResources() { uiTemplate = FindTemplate(GetPathToTemplate()); }

void UILayoutState::LoadStateFromAssetBundles(
    const std::string& bundleName, const std::string& templateName) {
  uiTemplate = FindTemplate(StringExtensions::ToLower(bundleName) + "/" + templateName);
}

void UILayoutState::InitConnector() {
  SceneObject& canvas = *instantiatedTemplate->Parent();
  if (uiStateCanvas == UIStateCanvas::Canvas) {
    // ChildCount includes the new layout: with three others it is 4, so the layout gets index 2
    // and the last of the others stays above it at 3.
    instantiatedTemplate->SetSiblingIndex(canvas.ChildCount() - 2);  // below the last one
  }
  if (Animator* animator = instantiatedConnector->Find<Animator>()) animator->Trigger("Show");
}

void UILayoutState::WireButtons() {
  for (const auto& [name, buttons] : instantiatedConnector->clicks) {
    FindOperation(*this, name);  // a wrong one is found before it is needed
    for (const Ref<Button>& button : buttons) {
      ButtonExtension::AddClickListener(button, Do([this, name] { Click(name); }), true);
    }
  }
}

void UILayoutState::CheckLayout() const {
  const Ref<Template> layout = uiTemplate ? uiTemplate : FindTemplate(GetPathToTemplate());
  if (!layout) throw std::runtime_error(GetName() + " needs the layout " + GetPathToTemplate());
  const Ref connector = layout->tree->FindBelow<UIConnector>(true);
  if (!connector) return;
  for (const auto& [name, buttons] : connector->clicks) FindOperation(*this, name);
}

// ---- While it is open

// Two fingers can press two buttons in one frame: what the second one asks for comes too late.
void UILayoutState::Click(const std::string& operation) {
  // A request waits in the queue until the next Update, and IsChanging sees it. isLeaving covers
  // the time before, while "Hide" plays and nothing has been requested yet.
  const bool isTopmost = TheScreens().currentState() == this && !TheScreens().IsChanging();
  if (isTopmost && !isLeaving) return Perform(operation);
  App::State<Pointers>().Explain(
      GetName() + " doesn't " + operation + ": it leaves, or another screen is on top");
}

// Unlike Click, this doesn't ask whether the screen is on top. An unknown name or an unfitting
// constant throws.
void UILayoutState::Perform(std::string_view operation) {
  const auto [entry, constant] = FindOperation(*this, operation);
  entry.call(static_cast<Object*>(this), {.constant = constant});
}

void UILayoutState::UpdateState() {
  auto* closable = dynamic_cast<IClosableUIState*>(this);
  if (closable && App::State<Input>().WasBackPressed()) closable->CloseStateOnSystemButton();
}

void UILayoutState::FreezeState() {
  if (hideUiOnPause() && instantiatedTemplate) instantiatedTemplate->SetActive(false);
}

void UILayoutState::UnfreezeState() {
  // A screen that has left for one above it can be used again when it returns.
  isLeaving = false;
  if (!instantiatedTemplate) return;
  instantiatedTemplate->SetActive(true);
  WireButtons();  // a popup may have borrowed one
  if (std::exchange(hasHidden, false)) instantiatedConnector->Get<Animator>().Trigger("Show");
}

void UILayoutState::PlayLayoutSound(std::string LayoutSounds::*sound) const {
  const LayoutSounds* sounds = instantiatedConnector->Find<LayoutSounds>();
  if (sounds && !(sounds->*sound).empty()) {
    Manager::Get<AudioManager>()->PlaySound(sounds->*sound);
  }
}

// ---- Closing

void UILayoutState::Hide(Action callback, int layer) {
  if (!instantiatedConnector) return;
  instantiatedConnector->Get<Animator>().Trigger("Hide");
  PlayLayoutSound(&LayoutSounds::hide);
  WaitUntilHidden(layer, std::move(callback));
}

Routine UILayoutState::WaitUntilHidden(int layer, Action callback) {
  // By the end of the frame the animator can have entered "Hide", whose length is read below.
  co_await EndOfFrame();
  const Ref<UIConnector> hiding = instantiatedConnector;
  if (!hiding) co_return;
  co_await RealSeconds(hiding->Get<Animator>().State(layer).seconds);
  if (!hiding || instantiatedConnector != hiding) co_return;  // it has been closed meanwhile
  // Set before the callback, for later steps depend on it: RemoveLayout skips a second "Hide", and
  // UnfreezeState plays "Show".
  hasHidden = true;
  callback();
}

void UILayoutState::Leave(Action then) {
  // The first call wins. Later ones drop their action until the screen is started or unfrozen
  // again.
  if (!std::exchange(isLeaving, true)) Hide(std::move(then));
}

void UILayoutState::Close() {
  Leave(Do([this] { TheScreens().Close(*this); }));
}

void UILayoutState::OpenLink(std::string_view textKey) { OpenWebPage(Translate(textKey)); }

void UILayoutState::LeaveFor(const StateType& next, StartParameterPtr parameter) {
  // Runs after the animation, so next and parameter are kept in the action. Close names this very
  // screen, which holds even when another has opened above it, and the push follows it in the
  // queue.
  Leave(Do([this, next, parameter = std::move(parameter)] {
    TheScreens().Close(*this);
    TheScreens().PushState(next, parameter);
  }));
}

void UILayoutState::RemoveLayout() {
  if (!GetPathToTemplate().empty() && setTemplateToNull()) uiTemplate = nullptr;

  // A failed start ends here as well, so either may be null. Emptying them also makes a waiting
  // Hide give up without its callback.
  const Ref<UIConnector> leaving = std::exchange(instantiatedConnector, nullptr);
  const Ref<SceneObject> layout = std::exchange(instantiatedTemplate, nullptr);
  // With secondsToLeave at 0.5, a visible screen that is popped plays "Hide" for half a second.
  // One that Close has hidden already, or that is inactive while frozen, is destroyed at once.
  if (layout && leaving && leaving->secondsToLeave > 0 && layout->IsActiveSelf() && !hasHidden) {
    LeaveSoftly(*leaving, *layout);
  } else if (layout) {
    layout->Destroy();
  }
  if (unloadUnusedAssets()) {
    // The call belongs to the manager, because this screen may be a copy that Release destroys
    // right after this method.
    AfterReal(0.2, TheScreens().Do(&StateMachineManager::UnloadUnusedAssets));
  }
  if (std::exchange(isReported, false)) Report(false, isClosingAutomatically());
}

void UILayoutState::Report(bool opened, bool automatic) const {
  NetworkManager* network = Manager::Get<NetworkManager>();
  if (!network) return;
  const std::string& popupName = Owner().name;
  // startTimeStamp doesn't change before the next start, so both events of one opening carry the
  // same id.
  const std::string popupId = TheScreens().GetPopupStringId(popupName, startTimeStamp);
  if (opened) {
    network->SendPopupStartedEvent(popupId, popupName, automatic);
  } else {
    network->SendPopupFinishedEvent(popupId, popupName, automatic);
  }
}
