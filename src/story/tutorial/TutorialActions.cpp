/*
 * Carries out what a tutorial does to the game: it plays a card, asks for one from the talon,
 * invokes a booster, or works the garden and the notebook. A tap comes in through
 * InteractableAreaAction, which lets TutorialAction run once until Initialize resets the latch.
 * Actions that lead away from the tutorial's screen hand their work to OnCleanState of the open
 * TutorialState, and do nothing if another screen is on top. The booster lessons share one body
 * and differ only in the id that BoosterId returns.
 */
#include "story/tutorial/TutorialActions.h"

#include "engine/Animator.h"
#include "engine/Button.h"
#include "engine/Log.h"
#include "engine/Timer.h"
#include "framework/PositionVariables.h"
#include "game/BoardCard.h"
#include "game/BoardCardItem.h"
#include "game/MinigameManager.h"
#include "game/MinigameState.h"
#include "mechanics/Booster.h"
#include "mechanics/BoosterItem.h"
#include "mechanics/BoosterManager.h"
#include "player/GameplayManager.h"
#include "player/SolitaireEventsSender.h"
#include "presentation/ScreenEffectsManager.h"
#include "screens/StateMachineManager.h"
#include "sound/AudioManager.h"
#include "story/NotebookManager.h"
#include "story/notebook/NotebookState.h"
#include "story/notebook/Task.h"
#include "story/tutorial/TutorialState.h"

DESCRIBE(TutorialActionObject, IsButtonType, buttonAnimator)
OPTIONAL(TutorialActionObject, buttonAnimator)
DESCRIBE(BoardCardAsset)
DESCRIBE(TutorialCollectCardAction, boardCardAsset)
DESCRIBE(TutorialPressTalonAction)
DESCRIBE(TutorialBoosterEnableAction, booster)
DESCRIBE(TutorialBoosterAction)
DESCRIBE(TutorialNewTalonAction)
DESCRIBE(TutorialScissorsAction)
DESCRIBE(TutorialShovelAction)
DESCRIBE(TutorialUndoAction)
DESCRIBE(TutorialWildCardAction)
DESCRIBE(TutorialShowWateringButtonAction)
DESCRIBE(TutorialWateringAction)
DESCRIBE(TutorialOpenNotebookAction, questButtonVariable)
DESCRIBE(TutorialStartQuestAction, episodeId)
DESCRIBE(TutorialBlockTaskAction, shouldLock, id)
DESCRIBE(TutorialStartDialogueAction, dialogueName, starPosition)

namespace {

// The tutorial's screen, while nothing lies above it.
TutorialState* OpenTutorial() { return dynamic_cast<TutorialState*>(TheScreens().currentState()); }

void Report(StartupFunnelActionType step) {
  Manager::Get<SolitaireEventsSender>()->SendStartupFunnelEvent(step);
}

// The garden's layout is driven by the name of an operation. Without a garden nothing happens, but
// a state of that name that is no UILayoutState makes the reference cast throw std::bad_cast.
void AskGarden(const char* operation) {
  State* garden = TheScreens().GetStateInstance("MainHubState", true);
  if (garden) dynamic_cast<UILayoutState&>(*garden).Perform(operation);
}

}  // namespace

void TutorialActionObject::InteractableAreaAction() {
  // The latch is set before the action runs, so a second call, even one that arrives during the
  // action, finds it set and returns.
  if (std::exchange(wasButtonClicked, true)) return;
  TutorialAction();
  if (IsButtonType) Manager::Get<AudioManager>()->PlaySound("general_ui_button");
}

void TutorialActionObject::ClickButton() {
  constexpr double secondsPressed = 0.2;
  // The reference is optional, and the variable behind it may hold no animator, so both are
  // tested.
  if (!buttonAnimator || !buttonAnimator->value) return;
  Animator& animator = *buttonAnimator->value;
  animator.Trigger("Pressed");
  After(secondsPressed, animator.Do([&animator] { animator.Trigger("Normal"); }));
}

// ---- On the table

void TutorialCollectCardAction::TutorialAction() {
  const Ref<BoardCard> card = boardCardAsset->boardCard;
  // A card that is gone or not revealed is left alone. After a tap the latch is set all the same,
  // so the action doesn't try again by itself.
  const bool isOpen = card && card->currentState == CardState::OnBoardRevealed;
  if (isOpen) card->cardItem->Play(*card, false);
}

void TutorialPressTalonAction::TutorialAction() { TheLevel().GetTaloonCard(); }

// ---- Boosters

void TutorialBoosterEnableAction::TutorialAction() {
  const MinigameState* level = TheScreens().GetStateInstance<MinigameState>(true);
  Booster* button = level ? level->FindBooster(*booster) : nullptr;
  if (!button) return LogError("No booster with id: " + booster->id + " in minigame connector");
  button->EnableBooster();
  button->EnableVisualisation(true);
  button->SetCharge();
}

void TutorialBoosterAction::TutorialAction() {
  const MinigameState* level = TheScreens().GetStateInstance<MinigameState>();
  if (!level || !level->connector()) return;
  // The count is checked before anything is invoked: with 0 scissors left, the action ends here.
  if (Manager::Get<BoosterManager>()->GetBoosterCount(BoosterId()) <= 0) return;
  level->connector()->InvokeBoosterWithId(BoosterId());
}

// ---- In the garden

void TutorialShowWateringButtonAction::TutorialAction() { AskGarden("EnableWateringButton"); }

void TutorialWateringAction::TutorialAction() {
  TutorialState* tutorial = OpenTutorial();
  if (tutorial) tutorial->OnCleanState(tutorial->Do([] { AskGarden("Water"); }));
}

void TutorialOpenNotebookAction::TutorialAction() {
  TutorialState* tutorial = OpenTutorial();
  if (!tutorial) return;
  tutorial->OnCleanState(tutorial->Do([] { TheScreens().PushState<NotebookState>(); }));
  if (questButtonVariable->value) questButtonVariable->value->Trigger("Pressed");
  Report(StartupFunnelActionType::CLICKED_NOTEBOOK_TUTORIAL);
}

void TutorialStartQuestAction::TutorialAction() {
  TutorialState* tutorial = OpenTutorial();
  if (!tutorial) return;
  // The id is copied into the callback, and the notebook and its task are looked up only when that
  // runs. If either is missing then, no button is pressed, though the step is reported all the
  // same.
  tutorial->OnCleanState(tutorial->Do([id = episodeId] {
    const NotebookState* notebook = TheScreens().GetStateInstance<NotebookState>(true);
    const Ref<Task> task = notebook ? notebook->FindTask(id) : nullptr;
    if (task) task->startTaskButton->Press();
  }));
  Report(StartupFunnelActionType::CLICKED_TASK_TUTORIAL);
}

void TutorialBlockTaskAction::TutorialAction() {
  Manager::Get<NotebookManager>()->SetLockOnTasks(id, shouldLock);
}

void TutorialStartDialogueAction::TutorialAction() {
  TutorialState* tutorial = OpenTutorial();
  if (!tutorial) return;
  // starPosition is read after this call, so keep the order. The story begins, and the stars'
  // panel goes, only in the callback that HandOverKey is given.
  tutorial->SetStarPosition();
  Report(StartupFunnelActionType::CLICKED_GAIN_STARS_TUTORIAL);
  Manager::Get<ScreenEffectsManager>()->HandOverKey(starPosition->value, tutorial->Do([tutorial] {
    Manager::Get<GameplayManager>()->PlaySecondTutorialStory();
    tutorial->DestroyStarsPanel();
  }));
}
