/*
 * Shows a tutorial as a screen and leads the player through its steps, one tap each. Fill hands
 * the tutorial to the connector, whose Show remembers the current view and lets Place set the
 * hole, the arrow and the OK button. A tap on OK or in the hole goes to TakeTap, which runs the
 * view's actions and then CloseOrContinueTutorial for the next step or the end. The connector's
 * shown is null from ConnectorObjectsHide until the next Show, so the actions have to run before
 * the hiding.
 */
#include "story/tutorial/TutorialState.h"

#include <algorithm>
#include <sstream>
#include <stdexcept>

#include "engine/Animator.h"
#include "engine/App.h"
#include "engine/Button.h"
#include "engine/Camera.h"
#include "engine/Canvas.h"
#include "engine/Image.h"
#include "engine/Screen.h"
#include "engine/Text.h"
#include "engine/Timer.h"
#include "engine/Widget.h"
#include "framework/PositionVariables.h"
#include "game/BoardCard.h"
#include "game/BoardCardItemNormal.h"
#include "game/MinigameManager.h"
#include "game/Pile.h"
#include "model/BoosterModule.h"
#include "model/ModelManager.h"
#include "model/TranslationsManager.h"
#include "player/CurrencyManager.h"
#include "player/StarsPanel.h"
#include "screens/CanvasManager.h"
#include "screens/StateMachineManager.h"
#include "sound/AudioManager.h"
#include "story/StoryManager.h"
#include "story/TutorialManager.h"
#include "story/tutorial/TutorialMask.h"

DESCRIBE(TutorialCloudScaler, text, maximumLineLength)
DESCRIBE(TutorialStateConnector, interactionPlace, starTransform, descriptionText, okButton,
    tutorialPanel, wholePanelTransform, starsPanelAnchor, tutorialCloudScaler, customShapeSprite,
    buttonShapeSprite, rectangleShapeSprite, boardCardAsset, maskTemplate, arrowTemplate,
    starsPanelTemplate)
DESCRIBE(TutorialState, OnOkClick, CloseOnWin)

using Tutorial::PositionType;
using Tutorial::Shape;

// ---- Words

static int CountLetters(const std::string& word) {
  // Bytes of the form 10xxxxxx continue a letter and are left out: é is C3 A9, of which only C3
  // counts.
  const auto begins = [](char byte) { return (byte & 0xC0) != 0x80; };  // of UTF-8
  return static_cast<int>(std::ranges::count_if(word, begins));
}

// Only the letters of words count towards length, not the spaces between them. With length 4, "aa
// bb cc" reaches 2, 4 and then 6, so the break comes before cc.
static std::string BreakLines(const std::string& text, int length) {
  std::istringstream words(text);
  std::string lines;
  int letters = 0;
  for (std::string word; std::getline(words, word, ' ');) {
    letters += CountLetters(word);
    if (letters > length) {
      lines += '\n';
      letters = 0;
    }
    lines += word + ' ';
  }
  return lines;
}

static int LongestLine(const std::string& text) {
  std::istringstream lines(text);
  int length = 0;
  for (std::string line; std::getline(lines, line);) length = std::max(length, CountLetters(line));
  return length;
}

// As few lines as can be, and of those ways to break them the evenest.
void TutorialCloudScaler::Scale() {
  const std::string words = text->GetText();
  std::string lines = BreakLines(words, maximumLineLength);
  const auto breaks = std::ranges::count(lines, '\n');
  // Take "one two six ten" and a maximum of 9: the first try breaks before ten, and its longest
  // line is 12 with spaces. A limit of 8 breaks before six and brings that down to 8. At 5 a
  // second break would be needed, which ends the search.
  for (int length = maximumLineLength - 1; length > 0; --length) {
    std::string others = BreakLines(words, length);
    if (std::ranges::count(others, '\n') > breaks) break;
    if (LongestLine(others) <= LongestLine(lines)) lines = std::move(others);
  }
  text->SetText(lines);
}

std::string TutorialStateConnector::GetLockitKey() const {
  const std::string& key = currentTutorial->tutorialTextKey;
  if (!ModelManager::GetModule<BoosterModule>()->IsWindAPowerUp()) return key;
  if (key == "tutorial.scissors.description") return "tutorial.wind.booster.description";
  if (key == "tutorial.booster.vine.description") return "tutorial.booster.vine.description.wind";
  return key;
}

// ---- Opening, and each step

void TutorialStateConnector::Validate() const {
  AssertNotNull({interactionPlace, starTransform, descriptionText, okButton, tutorialPanel,
      wholePanelTransform, starsPanelAnchor, tutorialCloudScaler, customShapeSprite,
      buttonShapeSprite, rectangleShapeSprite, boardCardAsset, maskTemplate, arrowTemplate,
      starsPanelTemplate});
}

void TutorialStateConnector::Init(TutorialObject& tutorial) {
  currentTutorial = tutorial;
  tutorial.Init();
  const std::string key = GetLockitKey();
  descriptionText->SetText(Translate(key, key));
  tutorialCloudScaler->Scale();
  wholePanelTransform->Get<Widget>().SetAnchoredPosition(tutorial.popupLocation);
  Show(tutorial);
  if (tutorial.tutorialShadingType == Tutorial::TutorialType::WIN) ShowStars();
}

void TutorialStateConnector::ShowStep(const TutorialStep& step) { Show(step); }

// Place and InstaniateArrow read the view through shown, so it is set before them. Only its
// address is kept: the view must live until ConnectorObjectsHide clears it or another one is
// shown.
void TutorialStateConnector::Show(const TutorialView& view) {
  shown = &view;
  Place();
  if (view.shouldShowArrow) InstaniateArrow();
}

void TutorialStateConnector::ShowStars() {
  SceneObject& canvas = Manager::Get<CanvasManager>()->canvas().Owner();
  SceneObject& panel = starsPanelTemplate->Instantiate(&canvas);
  panel.SetWorldPosition(starsPanelAnchor->WorldPosition());
  instatniatedStarsPanel = panel.Get<StarsPanel>();
  const CurrencyManager& currency = *Manager::Get<CurrencyManager>();
  instatniatedStarsPanel->InitPanel(currency.starsAmount, currency.starsAdded);
}

// OK also comes up where the hole is missing or off the screen; without it the player could not
// get on.
bool TutorialStateConnector::IsOkButtonVisible() const {
  return currentTutorial->isOKButtonVisible || !CanBeTapped();
}

// Judges by what the last Place left behind: the button size from DrawBlende, placedAt and
// placedOn. Only the point placedAt is tested, so a hole cut by the screen's edge can still count.
bool TutorialStateConnector::CanBeTapped() const {
  const bool hasHole = interactionPlace->Get<Widget>().Size().x > 0;
  const Vec2 place = Camera::Main().WorldToScreen(Vec3(placedAt, 0));
  return hasHole && Rect{0, 0, placedOn.x, placedOn.y}.Contains(place);
}

// ---- A tap, and the end

void TutorialStateConnector::OnClickInteractionPlace() {
  for (const auto& action : currentTutorial->interactablePlaceActions) {
    if (action->IsButtonType) action->ClickButton();
  }
  for (const auto& action : shown->interactablePlaceActions) {
    action->Initialize();
    Guarded(*action, [&] { action->InteractableAreaAction(); });
  }
}

// May run again for the same view, from FinishState. The mask and the arrow are taken out of their
// fields, so a second call finds neither, and the next view makes new ones while the old still
// fade.
void TutorialStateConnector::ConnectorObjectsHide() {
  constexpr float secondsToHide = 0.3f;
  shown = nullptr;
  Get<Animator>().Trigger("Hide");
  if (const Ref<MaskOperator> fading = std::exchange(mask, nullptr)) fading->ResetAllAlphas();
  if (const Ref<SceneObject> arrow = std::exchange(instaniatedArrow, nullptr)) {
    arrow->Get<Animator>().Trigger("Hide");
    arrow->DestroyAfterReal(secondsToHide);
  }
}

void TutorialStateConnector::HidePanel() {
  constexpr double secondsToHide = 0.2;
  After(secondsToHide, Do([this] { tutorialPanel->SetActive(false); }));
}

// ---- Where it points

void TutorialStateConnector::Place() {
  placedOn = App::State<Screen>().size;
  GetCanvas().Fit();  // it may follow a changed window only after this
  placedAt = GetInteractionPlacePosition(shown->tutorialBlendeOffset);
  DrawBlende(placedAt);
  PlaceArrow();
  // Comes last, because IsOkButtonVisible depends on placedAt and on the button size that
  // DrawBlende has just set.
  okButton->Owner().SetActive(IsOkButtonVisible());
}

// The window has another shape, or the target still slides in.
bool TutorialStateConnector::HasMoved() const {
  if (placedOn != App::State<Screen>().size) return true;
  // Cards are not followed from frame to frame. FindCard could return another one as soon as the
  // first no longer matches, and the hole would jump there.
  return shown->arrowAndBlendePositionType == PositionType::SCRIPTABLE_OBJECT &&
         placedAt != GetInteractionPlacePosition(shown->tutorialBlendeOffset);
}

void TutorialStateConnector::LateUpdate() {
  if (shown && HasMoved()) Place();
}

// Without a target or a fitting card the offset itself is the place, counted from the world's
// origin: (2, 1) gives (2, 1).
Vec2 TutorialStateConnector::GetInteractionPlacePosition(Vec2 offset) const {
  if (shown->arrowAndBlendePositionType == PositionType::SCRIPTABLE_OBJECT) {
    return (shown->targetPosition ? Vec2(shown->targetPosition->value) : Vec2(0)) + offset;
  }
  const Ref<BoardCard> card = FindCard();
  if (!card) return offset;
  // Each card found, also for the arrow, is told to the asset anew. When none is found, the asset
  // keeps the former one.
  boardCardAsset->boardCard = card;
  return Vec2(card->Owner().WorldPosition()) + offset;
}

Ref<BoardCard> TutorialStateConnector::FindCard() const {
  switch (shown->arrowAndBlendePositionType) {
    case PositionType::VINE_CARD: return ReturnCardUnderVine();
    case PositionType::MATCHING_CARD_ON_SPECIAL: return ReturnMatchingBoardCardOnSpecialCard();
    case PositionType::MATCHING_CARD:
    case PositionType::SCRIPTABLE_OBJECT: break;
  }
  return ReturnMatchingBoardCard();
}

template <class Fits>
static Ref<BoardCard> FindOnBoard(Fits fits) {
  const auto& cards = TheLevel().boardCards;
  const auto found =
      std::ranges::find_if(cards, [&](const Ref<BoardCard>& card) { return card && fits(*card); });
  return found == cards.end() ? nullptr : *found;
}

static bool IsMatching(BoardCard& card) {
  const Ref<Pile> pile = TheLevel().pile();
  return card.currentState == CardState::OnBoardRevealed && pile && !pile->pilledCards.empty() &&
         pile->CanAddToPile(card);
}

Ref<BoardCard> TutorialStateConnector::ReturnCardUnderVine() const {
  return FindOnBoard([](const BoardCard& card) { return card.IsUnderVine(); });
}

Ref<BoardCard> TutorialStateConnector::ReturnMatchingBoardCard() const {
  return FindOnBoard(IsMatching);
}

Ref<BoardCard> TutorialStateConnector::ReturnMatchingBoardCardOnSpecialCard() const {
  // Any item other than BoardCardItemNormal makes a card special; empty places in belowCards do
  // not count.
  const auto isSpecial = [](const Ref<BoardCard>& card) {
    return card && !dynamic_cast<BoardCardItemNormal*>(card->cardItem.Get());
  };
  return FindOnBoard([&](BoardCard& card) {
    return IsMatching(card) && std::ranges::any_of(card.belowCards, isSpecial);
  });
}

void TutorialStateConnector::InstaniateArrow() {
  instaniatedArrow = arrowTemplate->Instantiate(&GetCanvas().Owner());
  instaniatedArrow->SetAngles(instaniatedArrow->Angles() + Vec3(0, 0, shown->arrowRotation));
  instaniatedArrow->Get<Animator>().Trigger("Show");
  PlaceArrow();
}

void TutorialStateConnector::PlaceArrow() const {
  if (!instaniatedArrow) return;
  const Vec3 target(GetInteractionPlacePosition(shown->arrowOffset), 0);
  instaniatedArrow->SetWorldPosition(GetCanvas().ToWorld(Camera::Main().WorldToScreen(target)));
}

// ---- The hole

Canvas& TutorialStateConnector::GetCanvas() const { return *FindAbove<Canvas>(); }

// The form follows the tutorial also during its steps, while position and size come from the view
// on show. clear is the share that can be tapped: a BUTTON piece of 100 by 100 gives an area of 79
// by 48.
TutorialStateConnector::Hole TutorialStateConnector::GetHole() const {
  switch (currentTutorial->maskShape) {
    case Shape::BUTTON: return {buttonShapeSprite, {0.79f, 0.48f}};
    case Shape::RECTANGLE: return {rectangleShapeSprite, {0.67f, 0.72f}};
    case Shape::CIRCLE:
    case Shape::WHOLE_SCREEN_DARK:
    case Shape::WHOLE_SCREEN_BRIGHT: break;
  }
  return {customShapeSprite, {0.7f, 0.7f}};
}

void TutorialStateConnector::DrawBlende(Vec2 position) {
  const Hole hole = GetHole();
  Canvas& canvas = GetCanvas();
  const float unit = canvas.PixelsPerUnit();
  const Rect pixels = CalculateWorldUIElementRect(position, shown->holeSize);
  // The mask is laid out in canvas units: at 2 pixels per unit a hole of 300 pixels is 150 wide.
  const Rect target{pixels.x / unit, pixels.y / unit, pixels.width / unit, pixels.height / unit};

  const Rect piece =
      GenericTutorialMaskGenerator::CreateMask(target, hole.sprite->Size(), canvas.Size())[0];
  interactionPlace->Get<Widget>().SetSize(piece.Size() * hole.clear);
  interactionPlace->Owner().SetWorldPosition(canvas.ToWorld(pixels.Center()));

  if (shown->maskShape == Shape::WHOLE_SCREEN_BRIGHT) return;
  if (!mask) {
    mask = maskTemplate->Instantiate(&canvas.Owner()).Get<MaskOperator>();
    Owner().SetAsLastSibling();
  }
  mask->SetMasks(target, hole.sprite);
}

Rect TutorialStateConnector::CalculateWorldUIElementRect(Vec2 position, float holeSize) const {
  constexpr float holeScale = 1.3f;
  constexpr Vec2 reference(1920, 1080);
  const Shape shape = currentTutorial->maskShape;
  const bool hasHole =
      shape == Shape::CIRCLE || shape == Shape::BUTTON || shape == Shape::RECTANGLE;

  // As large as what it shows: canvases grow with the screen's height, or narrow ones with its
  // width.
  const Canvas& canvas = GetCanvas();
  const float scale = canvas.PixelsPerUnit() * canvas.ReferenceSize().y / reference.y;
  // With 1 pixel per unit and a reference height of 1080 the scale is 1, and a holeSize of 100
  // gives 130 pixels. For the whole-screen shapes the rectangle shrinks to a point.
  const float size = hasHole ? holeSize * scale * holeScale : 0;
  // It leans a little towards the middle of the screen.
  const Vec2 corner =
      Camera::Main().WorldToScreen(Vec3(position, 0)) - Vec2(size / 2) - position * (holeScale / 2);
  return {corner.x, corner.y, size, size};
}

// ---- The screen

StartParameterPtr TutorialState::Sample() {
  return std::make_shared<TutorialStateParam>(Manager::Get<TutorialManager>()->tutorials.at(0));
}

// Where nothing is dark, the screen below keeps the one golden button.
std::string TutorialState::GetPathToTemplate() const {
  const Ref<TutorialObject> tutorial = startParam ? startParam->currentTutorial : nullptr;
  const bool isBright = tutorial && tutorial->maskShape == Shape::WHOLE_SCREEN_BRIGHT;
  return isBright ? "screens/TutorialBright" : UILayoutState::GetPathToTemplate();
}

void TutorialState::Fill(TutorialStateConnector& ui) {
  if (!startParam->currentTutorial) throw std::logic_error("No tutorial was given to be shown");
  // A state that is opened again starts afresh: callbacks left over are dropped without being run,
  // and a tap is allowed again.
  OnCleanStateCallback.clear();
  currentStep = 0;
  isButtonClicked = false;
  starTransform = ui.starTransform;
  ui.interactionPlace->SetListener(Do(&TutorialState::OnInteractionPlaceClick));
  ui.Init(*startParam->currentTutorial);
  if (startParam->currentTutorial->isOnDialogueCanvas) {
    Manager::Get<StoryManager>()->SetActiveEventEater(false);
  }
}

void TutorialState::OnInteractionPlaceClick() {
  // While the words stand there with an OK button, a tap in the hole does nothing; in the steps
  // after them it counts.
  const bool readsFirst = currentStep == 0 && connector()->IsOkButtonVisible();
  if (!readsFirst) TakeTap();
}

void TutorialState::OnOkClick() { TakeTap(); }

// The game takes what this one tap does, and nothing else.
void TutorialState::TakeTap() {
  // exchange marks the tap and tells whether there was one before, so a second tap in the same
  // step stops here. The screen is tested first, so that a tap refused for that reason does not
  // use up the step's only one.
  if (TheScreens().currentState() != this || std::exchange(isButtonClicked, true)) return;
  const bool hasWords = currentStep == 0;  // they go now
  if (hasWords) Manager::Get<AudioManager>()->PlaySound("general_pop_up_min");
  const Ref<TutorialObject> tutorial = startParam->currentTutorial;
  tutorial->EnableInput();
  connector()->OnClickInteractionPlace();
  tutorial->DisableInput();
  CloseOrContinueTutorial();
}

// currentStep counts the steps already shown. With two steps, the first tap shows steps[0], the
// second steps[1], and the third finds currentStep equal to 2 and closes.
void TutorialState::CloseOrContinueTutorial() {
  TutorialStateConnector& ui = *connector();
  const std::vector<TutorialStep>& steps = startParam->currentTutorial->steps;
  ui.ConnectorObjectsHide();
  startParam->currentTutorial->FinishTutorial(false);
  if (currentStep == steps.size()) return CloseTutorial();

  ui.HidePanel();
  ui.ShowStep(steps[currentStep++]);
  isButtonClicked = false;
  // Such a step is passed over without running its actions. currentStep grows with each call, so
  // this ends at CloseTutorial at the latest.
  if (!ui.CanBeTapped()) CloseOrContinueTutorial();  // there is nothing to point at any more
}

void TutorialState::CloseTutorial() {
  Leave(Do([this] {
    TheScreens().Close(*this);
    // The callbacks are taken out of the field first. One that adds another, or opens a tutorial
    // whose Fill clears the list, then does not change the vector being walked.
    for (const Action& then : std::exchange(OnCleanStateCallback, {})) then();
  }));
}

// Does nothing without a connector, while the screen is leaving, or for types other than CARD.
// Otherwise the remaining steps are dropped, and isButtonClicked shuts out a late tap.
void TutorialState::CloseOnWin() {
  const bool isOpen = connector() && !IsLeaving();
  const Ref<TutorialObject> tutorial = isOpen ? startParam->currentTutorial : nullptr;
  if (!tutorial || tutorial->tutorialShadingType != Tutorial::TutorialType::CARD) return;
  isButtonClicked = true;
  connector()->ConnectorObjectsHide();
  tutorial->FinishTutorial(false);
  CloseTutorial();
}

// Also when another screen has taken its place: whatever it has locked is free again.
void TutorialState::FinishState() {
  if (connector()) connector()->ConnectorObjectsHide();
  if (const Ref<TutorialObject> tutorial = startParam->currentTutorial) {
    // TakeTap leaves input disabled, so it has to be enabled here, whichever way the tutorial
    // ended.
    tutorial->EnableInput();
    if (tutorial->isOnDialogueCanvas) Manager::Get<StoryManager>()->SetActiveEventEater(true);
  }
  Manager::Get<TutorialManager>()->CloseTutorial();
  SolitaireState::FinishState();
}

void TutorialState::SetStarPosition() const {
  if (connector()->instatniatedStarsPanel) connector()->instatniatedStarsPanel->SetPosition();
}

// Goes through starTransform, kept from Fill, and not through the connector. An empty value means
// there is nothing to do; otherwise the new amount is shown before the panel goes.
void TutorialState::DestroyStarsPanel() const {
  constexpr float secondsToSee = 0.7f;  // that there is one more
  if (!starTransform->value) return;
  starTransform->value->Get<StarsPanel>().UpdatePanel(Manager::Get<CurrencyManager>()->starsAmount);
  starTransform->value->DestroyAfterReal(secondsToSee);
}
