/*
 * Fills the open notebook with progress, rewards and tasks, and sells those tasks for stars. A tap
 * runs StartTask: if the stars suffice, one flies to the button, the book leaves and closes, and
 * the story plays; if not, the book closes and a popup in the garden asks for stars. The flag
 * isTaskPaid ties this together: from payment until the next Fill it blocks a second purchase and
 * CloseBook, and it keeps FinishState from bringing the main hub back.
 */
#include "story/notebook/NotebookState.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "engine/Animator.h"
#include "engine/Button.h"
#include "engine/Slider.h"
#include "engine/Text.h"
#include "engine/Widget.h"
#include "framework/GameEvent.h"
#include "framework/PositionVariables.h"
#include "model/FeaturesModule.h"
#include "model/ModelManager.h"
#include "model/TranslationsManager.h"
#include "player/CurrencyManager.h"
#include "player/RewardSlot.h"
#include "player/TutorialProgress.h"
#include "presentation/TweeningManager.h"
#include "screens/GenericPopupState.h"
#include "screens/StateMachineManager.h"
#include "sound/AudioManager.h"
#include "story/EpisodeConfig.h"
#include "story/GardenManager.h"
#include "story/NotebookManager.h"
#include "story/StoryManager.h"
#include "story/notebook/Task.h"

DESCRIBE(NotebookStateConnector, title, progressCounterText, starsText, starIcon, progressSlider,
    tasksParent, noMoreQuestsObj, taskTemplate, rewardTemplate, rewardsParent, rewardsObj,
    taskPadding, openedNotebookEvent, firstQuestButtonPosition, playButtonPosition)
DESCRIBE(NotebookState, CloseBook)

static NotebookManager& Notebook() { return *Manager::Get<NotebookManager>(); }

void NotebookState::Fill(NotebookStateConnector& ui) {
  isTaskPaid = false;
  StoryManager::ShowMainHub(false);
  const float progress = Notebook().GetCountProgress();
  Notebook().CheckIfPreviousEpisodeWasFinished();
  ui.progressSlider->SetValue(progress);
  constexpr float inaccuracy = 0.001f;  // 3 of 10 stars are a little more than 30 percent
  // Rounds up: a third gives 33.33 and reads 34%. The floor at 0 is needed because ceil(-0.001) is
  // a negative zero, which would print as "-0%".
  const float percent = std::ceil(std::max(progress * 100 - inaccuracy, 0.0f));
  ui.progressCounterText->SetText(fmt::format("{:.0f}%", percent));
  ui.starsText->SetText(std::to_string(Manager::Get<CurrencyManager>()->starsAmount));
  const Ref<EpisodeConfig> episode = Notebook().currentEpisodeConfig;
  // Without an episode the progress and the stars are still shown, but no title, rewards or tasks,
  // and the event isn't raised.
  if (!episode) return;
  ui.title->SetText(Translate(episode->episodeKey + ".name"));
  ShowRewards(ui);
  ShowTasks(ui);
  // Comes last, so that listeners find the tasks already in place.
  ui.openedNotebookEvent->Raise();
}

// Follows the first task every frame, because tasks move up while the book is open. With no task
// the variable keeps its last value.
void NotebookStateConnector::LateUpdate() {
  const Ref first = tasksParent->FindBelow<Task>();
  if (!first) return;
  firstQuestButtonPosition->value = first->startTaskButton->Get<Widget>().WorldCenter();
}

void NotebookState::ShowRewards(NotebookStateConnector& ui) {
  const auto& rewards = Notebook().currentEpisodeConfig->rewards;
  const bool areShown = ModelManager::GetModule<FeaturesModule>()->AreNotebookRewardsEnabled();
  // Slots are made below even when the rewards are switched off; hiding their common object is
  // what keeps them out of sight.
  ui.rewardsObj->SetActive(areShown && !rewards.empty());
  for (const RewardWrapper& reward : rewards) {
    ui.rewardTemplate->Instantiate(ui.rewardsParent.Get()).Get<RewardSlot>().InitSlot(reward);
  }
}

// This episode's tasks, then what the last one has left to tick off.
void NotebookState::ShowTasks(NotebookStateConnector& ui) {
  tasks.clear();
  const Ref<EpisodeConfig> episode = Notebook().currentEpisodeConfig;
  for (const Ref<EpisodeConfig>& chapter : {episode, episode->previousEpisode}) {
    if (!chapter) continue;
    for (const Ref<TaskConfig>& config : chapter->tasks) {
      if (!Notebook().IsTaskAvaliable(config->id) || TaskConfig::IsOpening(config->id)) continue;
      // Such a task is closed on the spot and gets no row, so the player never has to pay for it
      // here.
      if (config->autoStart) {
        Notebook().OnTaskClosed(config->id);
        continue;
      }
      SceneObject& object = ui.taskTemplate->Instantiate(ui.tasksParent.Get());
      const Ref<Task> task = object.Get<Task>();
      Widget& widget = object.Get<Widget>();
      const float height = widget.Size().y + ui.taskPadding;
      // Rows hang below each other by the count of those already placed, so skipped tasks leave no
      // gap. With a height of 100 and a padding of 9 they lie at 0, -109 and -218.
      widget.SetAnchoredPosition({0, -height * static_cast<float>(tasks.size())});
      task->InitTask(config, Do([this, task] { StartTask(*task); }));
      tasks.push_back(task);
    }
  }
  ui.noMoreQuestsObj->SetActive(tasks.empty());
  MoveTasksCO();
}

// When what was done has been ticked off and is gone, the others move up.
Routine NotebookState::MoveTasksCO() {
  constexpr double secondsToTickOff = 2.2;  // as its clips take: else they lie on each other
  constexpr double secondsBetween = 0.1;
  // The book may close during the waits below, so the connector is held in a Ref and tested again
  // after each of them.
  const Ref<NotebookStateConnector> ui = connector();
  co_await Seconds(secondsToTickOff);
  if (!ui) co_return;
  // Rows that were destroyed in the meantime have become null and must go too, before anything
  // below reads them.
  std::erase_if(tasks, [](const Ref<Task>& task) { return !task || task->isDone; });
  ui->noMoreQuestsObj->SetActive(tasks.empty());
  for (size_t place = 0; ui && place < tasks.size(); ++place) {
    const float height = tasks[place]->Get<Widget>().Size().y + ui->taskPadding;
    // This has to be the same formula as in ShowTasks: a row that keeps its place then gets
    // exactly its old height, and MoveTo leaves it alone.
    tasks[place]->MoveTo(-height * static_cast<float>(place));
    co_await Seconds(secondsBetween);
  }
}

Ref<Task> NotebookState::FindTask(const std::string& id) const {
  const auto isMeant = [&id](const Ref<Task>& task) {
    return task && !task->isDone && task->config->id == id;
  };
  const auto task = std::ranges::find_if(tasks, isMeant);
  return task == tasks.end() ? nullptr : *task;
}

// ---- Buying

void NotebookState::StartTask(Task& task) {
  // The first two tests catch taps that come while a star is flying or the book is already on its
  // way out.
  if (isTaskPaid || IsLeaving() || task.config->isLocked) return;
  const int price = task.config->Price();
  // The flag is set only after this succeeds; otherwise a failed purchase would keep the main hub
  // hidden when the book closes.
  if (!Manager::Get<CurrencyManager>()->TryToBuyStars(price)) return OnNotEnoughStars();
  isTaskPaid = true;
  connector()->starsText->SetText(std::to_string(Manager::Get<CurrencyManager>()->starsAmount));
  Manager::Get<AudioManager>()->PlaySound("mains_quest_tap");
  task.ShowPayment(price);

  static constexpr const char* flyingStar = "notebook/FlyingStar";
  SceneObject& star =
      App::State<Content>().Get<Template>(flyingStar).Instantiate(instantiatedTemplate.Get());
  star.SetWorldPosition(connector()->starIcon->Get<Widget>().WorldCenter());
  star.Get<Animator>().Trigger("Start");
  const Ref<SceneObject> flying = star;
  const Vec3 target = task.startTaskButton->Get<Widget>().WorldCenter();
  // The callback holds the config itself and not the Task reference, so it doesn't depend on the
  // row when the star arrives.
  Manager::Get<TweeningManager>()->MoveTaskStar(
      star, target, Do([this, flying, config = task.config] {
        flying->Destroy();
        StartDialogue(config);
      }));
}

void NotebookState::StartDialogue(Ref<TaskConfig> task) {
  Leave(Do([this, task] {
    // Calls Close on the screens directly, since CloseBook refuses once a task is paid. The book
    // is closed before the story starts.
    TheScreens().Close(*this);
    Notebook().PlayStory(task);
  }));
}

void NotebookState::OnNotEnoughStars() {
  Manager::Get<AudioManager>()->PlaySound("mains_quest_nostars");
  Leave(Do([this] { AskForStarsCO(); }));
}

// The popup points at the garden's play button, which has to be back first.
Routine NotebookState::AskForStarsCO() {
  constexpr double secondsToReturn = 0.6;
  // Fetched before the state closes, as the connector belongs to the book; the variable is still
  // needed for the arrow afterwards.
  const Ref<Vector3Variable> playButton = connector()->playButtonPosition;
  TheScreens().Close(*this);
  co_await Seconds(secondsToReturn);
  // Something else may have opened during the wait; then the popup is dropped, not put off.
  if (!GardenManager::IsOnTop()) co_return;
  GenericPopupStateParameter::Builder("low.stars.title", "low.stars.info")
      .SetAcceptButton("ok")
      .SetCharacter(CharacterPosition::Left, 3)
      .SetArrow(playButton->value, {0.3f, 0.75f}, -30)
      .Push();
}

void NotebookState::CloseBook() {
  const bool isLessonNext = App::State<TutorialProgress>().nextHost == this;
  if (!isTaskPaid && !isLessonNext) Close();
}

void NotebookState::FinishState() {
  // After a payment the story follows, so the hub stays hidden.
  if (!isTaskPaid) StoryManager::ShowMainHub(true);
  SolitaireState::FinishState();
}

// Writes its example straight into the managers: one closed task, two available ones and a single
// star. That is why it has no parameter to return.
StartParameterPtr NotebookState::Sample() {
  Notebook().closedTasks = {"e1_gate"};
  Notebook().avaliableTasks = {"e1_bench", "e1_path"};
  Notebook().storyProgress = 1;
  Manager::Get<CurrencyManager>()->SetStars(1);
  return nullptr;
}
