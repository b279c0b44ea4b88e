/*
 * Carries out on the stage what a dialogue asks for: people at four places, background,
 * transition, title, garden elements, tasks and the phone. Much is handed on to the part
 * concerned, while the stage itself remembers who stands where, which background and transition
 * are up, and which element is awaited. Steps the story may have to wait for take a callback.
 * OnStoryStart and OnStoryEnd enclose a dialogue, and the second puts away what skipped nodes have
 * left.
 */
#include "story/dialogue/DialogueStateConnector.h"

#include <algorithm>

#include "engine/Animator.h"
#include "engine/Button.h"
#include "engine/Camera.h"
#include "engine/CanvasGroup.h"
#include "engine/Log.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "engine/Widget.h"
#include "framework/Manager.h"
#include "model/TranslationsManager.h"
#include "presentation/ScreenEffectsManager.h"
#include "sound/AudioManager.h"
#include "story/EpisodeConfig.h"
#include "story/GardenManager.h"
#include "story/NotebookManager.h"
#include "story/StoryManager.h"
#include "story/dialogue/Character.h"
#include "story/dialogue/ComunicatorPopup.h"
#include "story/dialogue/DialogueBackground.h"
#include "story/dialogue/SimpleChoiceDialogue.h"
#include "story/dialogue/SpeechBubble.h"
#include "story/dialogue/TelephoneFrame.h"
#include "story/garden/DeccorationBubble.h"
#include "story/garden/RuntimeGardenElement.h"
#include "story/notebook/NewTaskPanel.h"

DESCRIBE(DialogueStateConnector, charPositionLeft1, charPositionLeft1Alternative, charPositionLeft2,
    charPositionLeft2Alternative, charPositionRight1, charPositionRight1Alternative,
    charPositionRight2, charPositionRight2Alternative, dialogueBubble, simpleChoice, mainButton,
    skipButton, next, background, shade, telephone, communicatorPopup, backgroundPosition,
    transitionPosition, titleText, telephoneCallingText, clickableObjectTitleArrow,
    clickableObjectTitleText, decorationBubble, taskPanel)

using DialogueEngine::Movement;
using DialogueEngine::Side;

static constexpr Side allSides[] = {Side::Left1, Side::Right1, Side::Left2, Side::Right2};

static GardenManager& Garden() { return *Manager::Get<GardenManager>(); }

void DialogueStateConnector::Validate() const {
  AssertNotNull({dialogueBubble, simpleChoice, mainButton, skipButton, next, background, telephone,
      communicatorPopup, backgroundPosition, transitionPosition, titleText, telephoneCallingText,
      clickableObjectTitleArrow, clickableObjectTitleText, decorationBubble, taskPanel});
}

// ---- Beginning and end

void DialogueStateConnector::OnStoryStart() {
  AudioManager& audio = *Manager::Get<AudioManager>();
  audio.PlayProperMusic(MusicType::MainHub, false, audio.dialogueVolume);
  ScreenEffectsManager& effects = *Manager::Get<ScreenEffectsManager>();
  effects.RegisterDialgoueCamera(*effects.mainCamera);
  // The buttons stay off until OnStoryEnd turns them on, so each start needs its end.
  Garden().EnableAllButtons(false);
}

void DialogueStateConnector::OnStoryEnd() {
  background->Hide();
  for (const Side side : allSides) DeactiveCharacter(side);
  dialogueBubble->Hide();
  for (const auto& [name, object] : objects) {
    // FindProp leaves an empty entry for a name that the repository doesn't know.
    if (object) object->Destroy();
  }
  objects.clear();

  // The player may have skipped the nodes that would have put these away.
  simpleChoice->Clear();
  telephone->Hide();
  communicatorPopup->Owner().SetActive(false);
  titleText->Owner().SetActive(false);
  decorationBubble->AcceptChoice();
  StopWaitingForElement();
  // Taken out of the member as a whole, so that the next dialogue begins with an empty list.
  for (const Ref<RuntimeGardenElement>& element : std::exchange(glowingElements, {})) {
    if (element) element->GlowDecoration(false, false);
  }
  ShowNext(false);
  ShowSkip(false);
  CanvasGroup& scenery = backgroundPosition->Get<CanvasGroup>();
  ChangeValue(
      *this, 1, 0, Do([&scenery](float alpha) { scenery.alpha = alpha; }), {.seconds = 0.4f});
  // Asked for by its own name, so that UseTransition keeps the object and hides it instead of
  // putting another in its place.
  if (currentTransition) UseTransition(currentTransition->Owner().name, Movement::Hide, {}, 0.3f);
  ShowFullScreenSprite("", Movement::Hide);
  Manager::Get<ScreenEffectsManager>()->EndCustomTransition();

  Manager::Get<AudioManager>()->PlayProperMusic(MusicType::MainHub);
  Garden().OnDialogueEnd();
  Garden().EnableAllButtons(true);
}

void DialogueStateConnector::ShowNext(bool on) { next->SetActive(on); }
void DialogueStateConnector::ShowSkip(bool on) { skipButton->SetActive(on); }
void DialogueStateConnector::SetActiveEventEater(bool on) { mainButton->SetActive(on); }
void DialogueStateConnector::SetDecorationEventEaterActive(bool on) {
  decorationBubble->ActivatePartlyEventEater(on);
}

// ---- People

DialogueStateConnector::Place DialogueStateConnector::PlaceOf(Side side) {
  // The character in a Place refers to leftChar1 or one of its fellows, so assigning to
  // PlaceOf(side).character changes who stands there. Place must keep that reference; with a copy,
  // people would come and go without the stage knowing.
  switch (side) {
    case Side::Left1: return {charPositionLeft1, charPositionLeft1Alternative, leftChar1};
    case Side::Right1: return {charPositionRight1, charPositionRight1Alternative, rightChar1};
    case Side::Left2: return {charPositionLeft2, charPositionLeft2Alternative, leftChar2};
    case Side::Right2: break;
  }
  return {charPositionRight2, charPositionRight2Alternative, rightChar2};
}

void DialogueStateConnector::ShowCharacterAtPoint(
    Character& character, const std::string& pose, float barsHeight, Side side) {
  background->Show(barsHeight);
  character.SetPose(pose);
  const Ref<Character> present = PlaceOf(side).character;
  // He stands there already, and the new pose and bars were all that was needed.
  if (present == Ref(character)) return;

  // His old place is only cleared and he isn't hidden, because the same object moves to the new
  // one.
  for (const Side other : allSides) {  // nobody stands at two places
    if (PlaceOf(other).character == Ref(character)) PlaceOf(other).character = nullptr;
  }
  // This has to come before the assignment below: SwapCharacter finds the one who leaves in the
  // place that is then overwritten.
  present ? SwapCharacter(character, side) : ShowCharacter(character, side);
  PlaceOf(side).character = character;
  // Comes after the assignment, as it counts who is in the places.
  FadeShade();
}

void DialogueStateConnector::FadeShade() {
  const bool isAnybodyThere =
      std::ranges::any_of(allSides, [this](Side side) { return bool(PlaceOf(side).character); });
  // The new fade starts from the alpha reached so far, so one that was cut short goes on without a
  // jump.
  shadeFade.Cancel();
  shadeFade = ChangeValue(*this, shade->alpha, isAnybodyThere ? 1 : 0,
      Do([this](float alpha) { shade->alpha = alpha; }), {.seconds = 0.3f});
}

// Scale, depth and position count relative to the parent, so they are set after it and nothing of
// the former place remains.
static void PutUnder(SceneObject& object, SceneObject& parent) {
  object.SetParent(&parent);
  object.scale = Vec3(1);
  object.position.z = 0;
  object.Get<Widget>().SetAnchoredPosition({0, 0});
}

// A newcomer goes under the alternative position. SwapCharacter moves the one he replaces to the
// main position, so the two don't share a parent while one leaves and the other comes.
void DialogueStateConnector::ShowCharacter(Character& character, Side side) {
  PutUnder(character.Owner(), *PlaceOf(side).alternative);
  character.Show();
}

void DialogueStateConnector::SwapCharacter(Character& character, Side side) {
  const Place place = PlaceOf(side);
  PutUnder(place.character->Owner(), *place.main);
  place.character->Hide();
  ShowCharacter(character, side);
}

void DialogueStateConnector::DeactiveCharacter(Side side) {
  // The place is emptied first, so that FadeShade no longer counts the one who is leaving. For a
  // side where nobody stands, nothing happens.
  if (const Ref<Character> leaving = std::exchange(PlaceOf(side).character, nullptr)) {
    leaving->Hide();
    FadeShade();
  }
}

void DialogueStateConnector::SetCharFront(Side side) {
  const Ref<Character> speaker = PlaceOf(side).character;
  if (!speaker) return;
  speaker->Select();

  // The other place on the same half of the stage, picked by the number of the side: Left1 has
  // Left2 for neighbour. The list must follow the order of Side.
  constexpr Side neighbours[] = {Side::Left2, Side::Right2, Side::Left1, Side::Right1};
  const Side neighbour = neighbours[static_cast<int>(side)];
  if (PlaceOf(neighbour).character) {
    const int place = PlaceOf(side).alternative->SiblingIndex();
    SceneObject& behind = *PlaceOf(neighbour).alternative;
    // Later siblings lie in front. With the speaker at 1 and the neighbour at 3, the neighbour
    // takes 1 and the speaker moves to 2, before him. A neighbour who is already behind must stay:
    // moved from 1 to a speaker's 3, he would come out in front.
    if (behind.SiblingIndex() > place) behind.SetSiblingIndex(place);
  }
  for (const Side other : allSides) {
    if (other != side && PlaceOf(other).character) PlaceOf(other).character->Deselect();
  }
}

DialogueEngine::Character* DialogueStateConnector::GetChar(const std::string& who) {
  for (const Side side : allSides) {
    const Ref<Character> character = PlaceOf(side).character;
    // The name must agree letter for letter, capitals included.
    if (character && character->Owner().name == who) return character.Get();
  }
  LogError(who + " is not on the stage");
  return nullptr;
}

// ---- The scene

void DialogueStateConnector::BackgroundAction(
    const std::string& back, const DBackground::BackgroundInit& init) {
  if (!backgroundObject) return SetBackground(back, init);
  // Emptied at once, not when the former one has gone. A second call meanwhile sets its background
  // directly, and the callback of the first then finds one there and leaves it.
  const Ref<DBackground> former = std::exchange(backgroundObject, nullptr);
  // back and init are copied into the callback, as the caller's own may be gone when it runs.
  former->OnFinish(Do([this, back, init] {
    if (!backgroundObject) SetBackground(back, init);  // else a later one has come meanwhile
  }));
}

void DialogueStateConnector::SetBackground(
    const std::string& back, const DBackground::BackgroundInit& init) {
  backgroundObject = Manager::Get<StoryManager>()->transitions->GetBackground(back);
  // When no background comes for the name, the stage stays without one.
  if (!backgroundObject) return;
  backgroundObject->Owner().SetParent(backgroundPosition.Get());
  backgroundObject->Get<Widget>().FillParent();
  // Comes last, when the background has its parent and its size.
  backgroundObject->Init(init);
}

void DialogueStateConnector::UseTransition(
    const std::string& transition, Movement action, Action onFinish, float duration) {
  // A transition is known by the name of its object. One with another name is removed at once
  // without being hidden, even when the new call is a Hide.
  if (currentTransition && currentTransition->Owner().name != transition) {
    currentTransition->Owner().Destroy();
  }
  // Counts on a Ref being empty once its object is destroyed: only then is the new transition
  // fetched after the removal above.
  if (!currentTransition) {
    currentTransition = Manager::Get<StoryManager>()->transitions->GetTransition(transition);
    // Without a transition the callback comes at once, so that the story doesn't stand still.
    if (!currentTransition) return onFinish();
    currentTransition->Owner().SetParent(transitionPosition.Get());
    currentTransition->Get<Widget>().FillParent();
  }
  action == Movement::Show ? currentTransition->Show(std::move(onFinish), duration)
                           : currentTransition->Hide(std::move(onFinish), duration);
}

// Files write a new line as two letters.
static std::string WithNewLines(std::string text) {
  // A backslash and an n become one character, so the four characters of a\nb shrink to three. The
  // search goes on at the same place, where the line break just put in can't match again.
  for (size_t at = text.find("\\n"); at != text.npos; at = text.find("\\n", at)) {
    text.replace(at, 2, "\n");
  }
  return text;
}

void DialogueStateConnector::ShowTitleText(
    const std::string& text, Movement action, Action onFinish, float duration, bool waitUntilEnds) {
  const bool isShown = action == Movement::Show;
  SceneObject& title = titleText->Owner();
  CanvasGroup& group = title.Get<CanvasGroup>();
  // An earlier fade may still run, and the end of a hiding one would switch off the title that is
  // being shown now.
  DropTweens(title);
  if (isShown) {
    Manager::Get<AudioManager>()->PlaySound("general_story_subtitiles");
    titleText->SetText(WithNewLines(text));
    title.SetActive(true);
  }
  // The fade begins at the far end: a title that comes starts at 0, one that leaves at 1.
  group.alpha = isShown ? 0 : 1;
  ChangeValue(title, group.alpha, isShown ? 1 : 0,
      Do([&group](float alpha) { group.alpha = alpha; }),
      {.seconds = duration, .ease = TweenEaseType::easeInOutQuad},
      Do([this, isShown, waitUntilEnds, onFinish] {
        if (!isShown) titleText->Owner().SetActive(false);
        if (waitUntilEnds) onFinish();
      }));
  // onFinish is called in one place only: at the end of the fade when the story waits, otherwise
  // right here. Without this return a waiting story would be called back twice.
  if (waitUntilEnds) return;
  title.SetActive(isShown);  // nobody waits for it to fade
  onFinish();
}

// ---- The garden and the notebook

void DialogueStateConnector::ShowArrow(bool on) {
  SceneObject& arrow = clickableObjectTitleArrow->Owner();
  if (on) arrow.SetActive(true);
  // An arrow that isn't there needs no hiding, so it gets no trigger.
  if (!arrow.IsActive()) return;
  // Hiding leaves the object active for its animation, so its taps have to be turned off
  // separately.
  arrow.Get<CanvasGroup>().blocksTaps = on;
  clickableObjectTitleArrow->Trigger(on ? "Show" : "Hide");
}

void DialogueStateConnector::ActivateClickableObject(const std::string& id,
    const std::string& title, Vec2 offset, float angle, Callback<int> onFinish) {
  awaitedElement = Garden().GetRuntimeElement(id);
  // An element that the garden doesn't have is passed over with the first choice, and nothing has
  // been changed yet that would need undoing.
  if (!awaitedElement) return onFinish(0);
  mainButton->SetActive(false);  // so that the finger reaches the garden
  awaitedElement->GlowDecoration(true, false);
  clickableObjectTitleText->SetText(title);
  ShowArrow(true);
  SceneObject& arrow = clickableObjectTitleArrow->Owner();
  arrow.SetWorldPosition(awaitedElement->Owner().WorldPosition());
  // The offset is added within the parent, after the world position has brought the arrow to the
  // element.
  arrow.position += Vec3(offset, 0);
  constexpr float roomAbove = 195;  // for its title and the bar
  // Holds the arrow below the upper edge, with y counted from the middle. On a stage 1080 high, it
  // goes no higher than 1080 / 2 - 195 = 345.
  arrow.position.y = std::min(arrow.position.y, Get<Widget>().Size().y / 2 - roomAbove);
  arrow.SetAngles({0, 0, angle});
  const Action onClick = Do([this, onFinish] {
    Manager::Get<AudioManager>()->PlaySound("mains_quest_item_interact");
    // Must come before onFinish. The next node may wait for an element of its own at once, and
    // clearing afterwards would take that one away.
    StopWaitingForElement();
    onFinish(0);
  });
  awaitedElement->SetOnClickAction(onClick);
  arrow.Get<Button>().SetListener(onClick);  // many tap on what they see first
}

void DialogueStateConnector::StopWaitingForElement() {
  // Emptied first, so that a second call does nothing. OnStoryEnd calls this whether or not an
  // element is awaited. What follows undoes the steps of ActivateClickableObject: the taps, the
  // glow, the arrow and the main button.
  const Ref<RuntimeGardenElement> element = std::exchange(awaitedElement, nullptr);
  if (!element) return;
  element->SetOnClickAction({});
  clickableObjectTitleArrow->Get<Button>().ClearListeners();
  element->GlowDecoration(false, false);
  ShowArrow(false);
  mainButton->SetActive(true);
}

// The story doesn't wait here. The element is kept in glowingElements, so that OnStoryEnd can end
// its glow, and an id without an element goes on just the same.
void DialogueStateConnector::ActivateBlinkingObject(const std::string& id, Callback<int> onFinish) {
  if (RuntimeGardenElement* element = Garden().GetRuntimeElement(id)) {
    element->GlowDecoration(true, false);
    glowingElements.push_back(element);
  }
  onFinish(0);
}

void DialogueStateConnector::ShowDecotarion(const std::string& id, const std::string& group,
    Movement action, AppearanceType appearance, float time, bool isOnTop, Callback<int> onFinish) {
  if (action == Movement::Hide) {
    return decorationBubble->HideDecoration(id, appearance, time, std::move(onFinish));
  }
  decorationBubble->ShowDecoration(id, group, appearance, time, isOnTop, std::move(onFinish));
}

void DialogueStateConnector::ShowNewTask(const std::string& taskId) {
  NotebookManager& notebook = *Manager::Get<NotebookManager>();
  notebook.AddTaskToShowOnMainHub(taskId);
  // The task is noted for the main hub in either case; the panel comes up only when there is a
  // TaskConfig.
  if (const Ref<TaskConfig> task = notebook.GetTaskConfig(taskId)) taskPanel->Show(*task);
}

void DialogueStateConnector::HideNewTask() { taskPanel->Hide(); }

// ---- The phone

static Ref<Picture> FaceOf(const DialogueEngine::Character* character) {
  // The person may be null, as from DialogTraverser::GetCharacter when he is not there. The face
  // is then null too, and the popup is filled without it.
  return character ? character->phoneSprite : nullptr;
}

void DialogueStateConnector::ShowTelephone(const std::string& bgId, Movement movement) {
  if (movement == Movement::Show) {
    telephone->Show();
    return telephone->Init(bgId.empty() ? nullptr : GetSprite(bgId));
  }
  // Putting the phone away clears everything below backgroundPosition, including a background that
  // SetBackground has put there.
  for (const auto& child : backgroundPosition->Children()) child->Destroy();
  telephone->Hide();
}

void DialogueStateConnector::MoveTelephoneFrame(float time, float prc, TweenEaseType ease) {
  if (!telephone->Owner().IsActive()) return LogError("You have to show telephone frame first");
  telephone->MoveFrame(prc, time, ease);
}

void DialogueStateConnector::ChangeTelephoneBackground(
    Movement action, DialogueEngine::TelephoneBackground background, const std::string& bgId) {
  // Without an id there is nothing to look up, and GetSprite would log an error for a picture that
  // nobody wanted.
  const bool isHidden = action == Movement::Hide || bgId.empty();
  telephone->ChangeBackground(action, background, isHidden ? nullptr : GetSprite(bgId));
}

void DialogueStateConnector::ShowTelephonePopup(Character* character, const std::string& who) {
  // The name comes from who and not from the person, so it is shown even when character is null.
  communicatorPopup->InitTelephone(who, FaceOf(character));
  telephoneCallingText->SetText(Translate("telephone.calling"));
}

void DialogueStateConnector::ShowEmailPopup(Character* character, const std::string& from,
    const std::string& title, const std::string& text) {
  communicatorPopup->InitEmailPopup(FaceOf(character), from, title, text);
}

void DialogueStateConnector::ShowMessengerPopup(Character* character, const std::string& from) {
  communicatorPopup->InitMessengerPopup(FaceOf(character), from);
}

void DialogueStateConnector::ShowMessengerMessage(
    const std::string& message, Character* character) {
  communicatorPopup->ShowMessengerMessage(message, FaceOf(character));
}

// Here and in the next two, the type must be that of the popup which is open, as it picks the
// trigger. The callback comes 1.25 seconds later, when the popup is switched off.
void DialogueStateConnector::HideTelephonePopup(Action callback) {
  communicatorPopup->Hide(std::move(callback), CommunicatorType::telephone);
}
void DialogueStateConnector::HideEmailPopup(Action callback) {
  communicatorPopup->Hide(std::move(callback), CommunicatorType::email);
}
void DialogueStateConnector::HideMessengerPopup(Action callback) {
  communicatorPopup->Hide(std::move(callback), CommunicatorType::messenger);
}
