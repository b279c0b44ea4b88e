/*
 * Shows one row of the notebook, either for sale or just finished. InitTask picks the case: a
 * closed task is ticked off and hides by itself, while an open one gets a button that runs the
 * action handed in by the notebook. MoveTo and ShowPayment are then called by the notebook to
 * shift the row up and to show what it cost.
 */
#include "story/notebook/Task.h"

#include "engine/Animator.h"
#include "engine/Button.h"
#include "engine/Content.h"
#include "engine/Image.h"
#include "engine/Text.h"
#include "engine/Timer.h"
#include "engine/Tween.h"
#include "engine/Widget.h"
#include "framework/Manager.h"
#include "framework/PositionVariables.h"
#include "model/TranslationsManager.h"
#include "player/CurrencyManager.h"
#include "presentation/TweeningManager.h"
#include "screens/ButtonExtension.h"
#include "sound/AudioManager.h"
#include "story/EpisodeConfig.h"
#include "story/NotebookManager.h"

DESCRIBE(Task, startTaskButton, taskIconImage, titleText, descriptionText, costText, buttonTaskText,
    priceLabel, taskAnimatorVariable, DestroyObj)

void Task::InitTask(const Ref<TaskConfig>& task, Action start) {
  constexpr double secondsToHide = 1;
  config = task;
  taskAnimatorVariable->value = startTaskButton->Find<Animator>();
  taskIconImage->SetPicture(task->taskSprite);
  titleText->SetText(task->Title());
  descriptionText->SetText(task->Description());
  costText->SetText(std::to_string(task->Price()));

  NotebookManager& notebook = *Manager::Get<NotebookManager>();
  // Read before OnTaskClosed below and kept, because the notebook later uses it to drop this row
  // from its list.
  isDone = notebook.isTaskClosed(task->id);
  buttonTaskText->SetText(Translate(isDone ? "task.button.done" : "task.button.do.it"));
  if (isDone) {
    notebook.OnTaskClosed(task->id);
    Manager::Get<AudioManager>()->PlaySound("mains_quest_complete");
    Get<Animator>().Trigger("Done");
    After(secondsToHide, Do([this] { Get<Animator>().Trigger("Hide"); }));
    // Leaves before a listener is added, so a finished task can't be bought again.
    return;
  }
  const bool isTooDear = !Manager::Get<CurrencyManager>()->GaveEnoughStars(task->Price());
  // Only the look changes: the button still takes taps, and the notebook answers them by asking
  // for stars.
  if (isTooDear) startTaskButton->Get<Animator>().Trigger("Short");
  ButtonExtension::AddClickListener(startTaskButton, std::move(start), true);
}

void Task::MoveTo(float height) {
  constexpr float seconds = 0.5f;
  Widget& widget = Get<Widget>();
  // Exact comparison is enough, as both heights come from the same formula. Without it, rows that
  // stay put would play Show as well.
  if (widget.AnchoredPosition().y == height) return;
  MoveAnchoredTo(widget, {widget.AnchoredPosition().x, height},
      {.seconds = seconds, .ease = TweenEaseType::easeInOutCubic});
  Get<Animator>().Trigger("Show");
}

void Task::ShowPayment(int price) const {
  SceneObject& label = priceLabel->Instantiate(startTaskButton->Owner().Parent());
  label.SetWorldPosition(startTaskButton->Get<Widget>().WorldCenter());
  label.Get<Text>().SetText("-" + std::to_string(price));
  Manager::Get<TweeningManager>()->MoveCoinsValueEffect(
      label, Action(label, [&label] { label.Destroy(); }));
}
