/*
 * Builds message and question popups from a parameter object and runs their buttons. A Builder
 * collects the settings, and Push hands a copy of them to the screens. The popup type then picks
 * the template, and Fill lets the connector lay everything out before it wires the buttons and
 * takes the input lock. Accept, cancel and the system button meet in OnButtonClicked, while the X
 * goes its own way through OnClose. The input lock and the lifted play button are both Holds,
 * given back on accept or cancel, or at the latest in FinishState.
 */
#include "screens/GenericPopupState.h"

#include <fmt/format.h>

#include "engine/Animator.h"
#include "engine/Button.h"
#include "engine/Text.h"
#include "engine/Widget.h"
#include "framework/PositionVariables.h"
#include "model/TranslationsManager.h"
#include "screens/ButtonExtension.h"
#include "screens/LiftWidget.h"
#include "screens/StateMachineManager.h"

DESCRIBE(GenericPopupStateConnector, titleText, descriptionText, acceptText, cancelText, timerText,
    timer, acceptButton, cancelButton, exitButton, window, characters, besides, contentParent,
    tapArrowTemplate, playButtonTransform)
DESCRIBE(GenericPopupState, templatesPaths)

namespace {

using Parameter = GenericPopupStateParameter;
using Builder = Parameter::Builder;

// Its texts must be readable also when nothing has arrived yet.
struct Fallbacks {
  const char *title = "", *description = "", *accept = "";
};
// SetTexts compares the title key with this one; a popup with another title gets empty fallbacks.
constexpr std::string_view reconnectionTitleKey = "reconnection.generic.popup.title";
constexpr Fallbacks reconnectionFallbacks = {"CONNECTING",
    "Our game requires an internet connection. Make sure to be on a stable internet connection and "
    "we'll try to restart the game!",
    "OK"};

}  // namespace

// ---- The builder

Builder::Builder(std::string_view titleKey, std::string_view descriptionKey, UIStateCanvas canvas,
    bool openedAutomatically)
    : made(canvas, openedAutomatically) {
  made.titleKey = titleKey;
  made.descriptionKey = descriptionKey;
}

Builder& Builder::SetAcceptButton(
    std::string_view acceptButtonKey, Action onAccept, Action onAcceptButtonClick) {
  made.acceptButtonKey = acceptButtonKey;
  made.onAccept = std::move(onAccept);
  made.onAcceptButtonClick = std::move(onAcceptButtonClick);
  return *this;
}

Builder& Builder::SetCancelButton(std::string_view cancelButtonKey, Action onCancel) {
  made.cancelButtonKey = cancelButtonKey;
  made.onCancel = std::move(onCancel);
  return *this;
}

// The X appears by its flag, not by its action, so it can be asked for without one.
Builder& Builder::SetExitButton(Action exitButtonAction) {
  made.showExitButton = true;
  made.exitButtonAction = std::move(exitButtonAction);
  return *this;
}

// This also picks layout 2. MakeOrange writes the same field, so the later of the two calls
// decides the layout, while the arrow flag stays set either way.
Builder& Builder::SetArrow(Vec3 tapArrowPosition, Vec2 tapArrowOffset, float rotation) {
  made.isArrowVisible = true;
  made.popupType = 2;
  made.tapArrowPosition = tapArrowPosition;
  made.tapArrowOffset = tapArrowOffset;
  made.tapArrowRotation = rotation;
  return *this;
}

Builder& Builder::SetCharacter(CharacterPosition position, int characterSpriteIndex) {
  made.showCharacter = true;
  made.characterPosition = position;
  made.characterSpriteIndex = characterSpriteIndex;
  return *this;
}

Builder& Builder::SetTimer(Parameter::LocalTime startTime) {
  made.showTimer = true;
  made.startTime = startTime;
  return *this;
}

Builder& Builder::MakeOrange() {
  made.popupType = 1;
  return *this;
}

Builder& Builder::SetBlockInputType(BlockInputType blockInputType) {
  made.blockInputType = blockInputType;
  return *this;
}

Builder& Builder::SetContent(Ref<SceneObject> content) {
  made.content = content;
  return *this;
}

Builder& Builder::DontPlayHideAnimation() {
  made.playHideAnimation = false;
  return *this;
}

// Each call copies the settings into a new parameter, so the Builder can be changed and used again
// without altering one that was built before.
std::shared_ptr<Parameter> Builder::Build() const { return std::make_shared<Parameter>(made); }

void Builder::Push() const { TheScreens().PushState<GenericPopupState>(Build()); }

// ---- The layout

void GenericPopupStateConnector::Init(const Parameter& parameter) {
  SetTexts(parameter);
  ShowCharacter(parameter);
  if (parameter.isArrowVisible) ShowArrow(parameter);
  if (parameter.content) {
    contentParent->SetActive(true);
    parameter.content->SetParent(&*contentParent);
    parameter.content->Get<Widget>().FillParent();
  }
}

void GenericPopupStateConnector::SetTexts(const Parameter& parameter) {
  const bool isReconnection = parameter.titleKey == reconnectionTitleKey;
  const Fallbacks fallbacks = isReconnection ? reconnectionFallbacks : Fallbacks{};
  constexpr auto show = TranslationsManager::LocalizeTextHolder;
  show(titleText, parameter.titleKey, fallbacks.title, {});
  // The check reads the finished text and not the key, so it has to follow the call that fills the
  // title.
  titleText->Owner().Parent()->SetActive(!titleText->GetText().empty());  // no empty sign
  show(descriptionText, parameter.descriptionKey, fallbacks.description, {});
  show(acceptText, parameter.acceptButtonKey, fallbacks.accept, {});
  show(cancelText, parameter.cancelButtonKey, "", {});
  timer->SetActive(parameter.showTimer);
}

// The words stand beside who speaks them, and in the middle when nobody does.
void GenericPopupStateConnector::ShowCharacter(const Parameter& parameter) {
  // The sign mirrors the layout: 1 keeps it as it was laid out, -1 flips it, and 0 moves the parts
  // to the middle. A part at x 120 ends at 120, -120 or 0. The factor is multiplied into the live
  // position, so this suits a fresh layout only: a second run with Right would flip it back, and
  // after a 0 the old x is lost.
  const int side = !parameter.showCharacter                                  ? 0
                   : parameter.characterPosition == CharacterPosition::Right ? -1
                                                                             : 1;
  window->SetActive(side != 0);
  window->position.x *= static_cast<float>(side);
  for (const Ref<SceneObject>& part : besides) part->position.x *= static_cast<float>(side);

  for (const Ref<SceneObject>& character : characters) character->SetActive(false);
  const int index = parameter.characterSpriteIndex;
  // A negative index leaves the window empty; one past the end makes at() throw.
  if (side != 0 && index >= 0) characters.at(index)->SetActive(true);
}

void GenericPopupStateConnector::ShowArrow(const Parameter& parameter) {
  LiftPlayButton();
  SceneObject& object = tapArrowTemplate->Instantiate(&Owner());
  // x and y come from the target plus its offset, but z from the popup, so the arrow lies at the
  // popup's depth.
  object.SetWorldPosition(
      {Vec2(parameter.tapArrowPosition) + parameter.tapArrowOffset, Owner().WorldPosition().z});
  object.SetAngles({0, 0, parameter.tapArrowRotation});
  arrow = object.Get<Animator>();
  arrow->Trigger("Show");
}

// Runs only for popups with an arrow; for others playButton is not set here.
void GenericPopupStateConnector::LiftPlayButton() {
  SceneObject& button = *playButtonTransform->value;
  playButton = button.Get<Button>();
  liftedPlayButton = LiftWidget(button, Owner());
}

void GenericPopupStateConnector::HideArrow() {
  if (arrow) arrow->Trigger("Hide");
}

void GenericPopupStateConnector::HidePlayButton() {
  // Dropping the last copy of the Hold puts the button back. A second call finds the Hold empty,
  // which matters because FinishState calls this again after accept or cancel.
  liftedPlayButton.reset();
  playButton = nullptr;
}

void GenericPopupStateConnector::ShowRemaining(std::chrono::seconds left) {
  // At zero or below the timer disappears, and later calls don't bring it back.
  if (left <= left.zero()) return timer->SetActive(false);
  // Hours don't wrap at a day: 125 s reads "2m 5s", 3725 s reads "1h 2m 5s" and 90000 s reads "25h
  // 0m 0s".
  const std::chrono::hh_mm_ss time(left);
  const auto hours = time.hours().count();
  timerText->SetText(fmt::format("{}{}m {}s", hours > 0 ? fmt::format("{}h ", hours) : "",
      time.minutes().count(), time.seconds().count()));
}

// ---- The screen

std::string GenericPopupState::GetPathToTemplate() const {
  // Without a parameter the usual layout is taken. at() throws if templatesPaths has no entry for
  // the type.
  return templatesPaths.at(startParam ? startParam->popupType : 0);
}

void GenericPopupState::Fill(GenericPopupStateConnector& ui) {
  const Parameter& popup = *startParam;
  // Init comes first because it sets playButton, which gets its listener below.
  ui.Init(popup);
  // One of the three is enough to show the button, so a plain message needs no more than a key.
  const bool canAccept =
      !popup.acceptButtonKey.empty() || popup.onAccept || popup.onAcceptButtonClick;
  ui.acceptButton->Owner().SetActive(canAccept);
  ui.cancelButton->Owner().SetActive(bool(popup.onCancel));
  ui.exitButton->Owner().SetActive(popup.showExitButton);
  ButtonExtension::AddClickListener(ui.acceptButton, Do(&GenericPopupState::OnAcceptClicked), true);
  ButtonExtension::AddClickListener(ui.cancelButton, Do(&GenericPopupState::OnCancelClicked), true);
  ButtonExtension::AddClickListener(ui.exitButton, Do(&GenericPopupState::OnClose), true);
  ButtonExtension::AddClickListener(ui.playButton, Do(&GenericPopupState::PlayFromHub), true);
  // Kept in a member so that the lock outlives this call.
  inputLock = App::State<InputLocks>().Take(popup.blockInputType);
}

void GenericPopupState::UpdateState() {
  SolitaireState::UpdateState();
  if (!connector() || !startParam->showTimer) return;
  // The time left is worked out from the clock at each update instead of being counted down, so
  // slow frames can't make it drift.
  const auto now = Misc::UnixTimeStampToDateTime(Misc::GetTimeStamp());
  connector()->ShowRemaining(
      std::chrono::duration_cast<std::chrono::seconds>(startParam->startTime - now));
}

// Catches the ways out that bypass OnButtonClicked, such as the X.
void GenericPopupState::FinishState() {
  inputLock.reset();
  if (connector()) connector()->HidePlayButton();
}

void GenericPopupState::OnAcceptClicked() {
  if (IsLeaving()) return;
  // Copied before the popup starts to go. With a hide animation this action runs while the popup
  // hides and onAccept follows; without one, onAccept has already run by then.
  const Action atOnce = startParam->onAcceptButtonClick;
  OnButtonClicked(startParam->onAccept);
  atOnce();
}

void GenericPopupState::OnCancelClicked() {
  if (!IsLeaving()) OnButtonClicked(startParam->onCancel);
}

void GenericPopupState::OnButtonClicked(Action action) {
  // Input and the play button are given back before the popup hides, not after.
  inputLock.reset();
  connector()->HideArrow();
  connector()->HidePlayButton();
  if (!action && !startParam->onAcceptButtonClick) return Close();
  if (!startParam->playHideAnimation) return action();
  Leave(std::move(action));
}

// The X closes the popup itself, before its action runs, so that action need not close anything,
// unlike those of accept and cancel.
void GenericPopupState::OnClose() {
  Leave(Do([this] {
    TheScreens().Close(*this);
    startParam->exitButtonAction();
  }));
}

void GenericPopupState::CloseStateOnSystemButton() {
  if (IsLeaving()) return;
  // Last words, after which nothing goes on: hidden, they would leave the player with a dead game.
  const bool hasOneWayOut = startParam->onAcceptButtonClick && !startParam->onAccept;
  // A popup with only an onAcceptButtonClick ignores the system button. An onCancel, or an
  // onAccept beside it, gives that button something to run.
  if (hasOneWayOut && !startParam->onCancel) return;
  if (startParam->onCancel) OnButtonClicked(startParam->onCancel);
  if (!IsLeaving()) OnButtonClicked(startParam->onAccept);
}

void GenericPopupState::PlayFromHub() {
  TheScreens().Close(*this);
  connector()->HidePlayButton();
  // The hub is reached by name and asked by the name of its method, so its header isn't needed
  // here. The cast to a reference throws if that state is no UILayoutState.
  auto& hub = dynamic_cast<UILayoutState&>(*TheScreens().GetStateInstance("MainHubState"));
  hub.Perform("SetStartGameState");
}

// The cancel action does nothing but has to be there, since Fill shows the button only when
// onCancel is set.
StartParameterPtr GenericPopupState::Sample() {
  return Builder("low.credits.title", "no.coins.booster.info")
      .SetAcceptButton("no.coins.booster.button")
      .SetCancelButton("no", Do([] {}))
      .SetExitButton()
      .SetCharacter(CharacterPosition::Left, 0)
      .Build();
}
