#pragma once

#include <vector>

#include "screens/UIConnectedState.h"

class Slider;
class Task;
class TaskConfig;
class GameEvent;
class Template;
class Text;
class Vector3Variable;

class NotebookStateConnector : public UIConnector {
  COMPONENT(NotebookStateConnector, UIConnector)

 public:
  Ref<Text> title, progressCounterText, starsText;
  Ref<SceneObject> starIcon;  // stars fly from here to the task that they pay for
  Ref<Slider> progressSlider;
  Ref<SceneObject> tasksParent, noMoreQuestsObj;
  Ref<Template> taskTemplate, rewardTemplate;
  Ref<SceneObject> rewardsParent, rewardsObj;
  float taskPadding = 9;

  // For tutorials.
  Ref<GameEvent> openedNotebookEvent;
  Ref<Vector3Variable> firstQuestButtonPosition;

  Ref<Vector3Variable> playButtonPosition;  // in the garden

 private:
  void LateUpdate() override;
};

// The notebook lies open: what the chapter is about, and what can be done in the garden. A task
// that is paid for starts its dialogue.
class NotebookState : public SolitaireState<NotebookStateConnector>, public IClosableUIState {
  COMPONENT(NotebookState, SolitaireState<NotebookStateConnector>)

 public:
  bool hideUiOnPause() const override { return false; }
  void FinishState() override;
  void CloseStateOnSystemButton() override { CloseBook(); }
  // Not when a lesson is about to begin here, or when a task is paid: its story does.
  void CloseBook();
  StartParameterPtr Sample() override;

  void StartTask(Task& task);
  Ref<Task> FindTask(const std::string& id) const;  // that is offered; null when it isn't

 private:
  void Fill(NotebookStateConnector& ui) override;
  void ShowTasks(NotebookStateConnector& ui);
  void ShowRewards(NotebookStateConnector& ui);
  Routine MoveTasksCO();
  void OnNotEnoughStars();
  Routine AskForStarsCO();
  void StartDialogue(Ref<TaskConfig> task);

  std::vector<Ref<Task>> tasks;
  bool isTaskPaid = false;
};
