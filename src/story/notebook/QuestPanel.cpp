/*
 * Runs the garden's button to the notebook: it publishes the button's animator and position in
 * shared variables, shows the exclamation mark and opens the book on a tap. BumpPanel raises an
 * arrow when a task has landed, and Update takes it away once the notebook is in the screen stack.
 */
#include "story/notebook/QuestPanel.h"

#include "engine/Animator.h"
#include "engine/Button.h"
#include "engine/Widget.h"
#include "framework/Manager.h"
#include "framework/PositionVariables.h"
#include "screens/ButtonExtension.h"
#include "screens/StateMachineManager.h"
#include "story/GardenManager.h"
#include "story/NotebookManager.h"
#include "story/TutorialManager.h"
#include "story/notebook/NotebookState.h"

DESCRIBE(QuestPanel, questButton, buttonAnimator, exclamationMark, questButtonAnimatorVariable,
    panelPosition)

void QuestPanel::OnCreate() {
  questButtonAnimatorVariable->value = buttonAnimator;
  ButtonExtension::AddClickListener(questButton, Do(&QuestPanel::OpenNotebook), true);
}

void QuestPanel::Update() {
  panelPosition->value = questButton->Get<Widget>().WorldCenter();
  const NotebookManager* notebook = Manager::Get<NotebookManager>();
  // Asked again every frame, so the mark follows the tasks by itself; without a manager it is off.
  exclamationMark->SetActive(notebook && notebook->AreTasksAvailable());
  if (!isPointing || !TheScreens().IsStateInStack(NotebookState::type)) return;
  // Cleared first so that HideIndicator is triggered once and not in every frame that the book is
  // open.
  isPointing = false;
  buttonAnimator->Trigger("HideIndicator");
}

void QuestPanel::BumpPanel() {
  Get<Animator>().Trigger("Quest");
  isPointing = !Manager::Get<TutorialManager>()->isTutorialOpened;  // which points there itself
  if (isPointing) buttonAnimator->Trigger("ShowIndicator");
}

void QuestPanel::OpenNotebook() {
  if (Manager::Get<GardenManager>()->TakesPresses()) TheScreens().PushState<NotebookState>();
}
