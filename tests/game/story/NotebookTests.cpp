/*
 * Plays the notebook's tasks as a player would: open the notebook, pay stars for a task, see its
 * story, and find the next task. Gardener does these steps through the real screens and begins
 * after the two introductory tasks, with e1_gate as the open one. GardenLoop serves the tests that
 * start the game anew, to see what the server and the preferences have kept. Such tests change the
 * server's data or the stored dialogue first and call Restart after that, since the game reads
 * them at its start.
 */
#include "engine/Animator.h"
#include "engine/Preferences.h"
#include "engine/Text.h"
#include "framework/GameEvent.h"
#include "game/Visitor.h"
#include "presentation/CoinsEffect.h"
#include "server/GameServer.h"
#include "story/EpisodeConfig.h"
#include "story/GardenManager.h"
#include "story/NotebookManager.h"
#include "story/StoryManager.h"
#include "story/tutorial/TutorialActions.h"

namespace {

// Asks for the manager on each call, so that after a Restart nobody works with a reference from
// before it.
NotebookManager& Notebook() { return *Manager::Get<NotebookManager>(); }

// Counts how often an event is raised. It is a component, so it belongs to the scene object it was
// added to.
class KeyCounter : public Component, public IGameEventListener {
  COMPONENT(KeyCounter, Component)

 public:
  void OnEventRaised(GameEvent&) override { ++keys; }
  int keys = 0;
};
DESCRIBE(KeyCounter)

// A player who does whatever there is to do. He skips what may be skipped, and taps for the rest.
class Gardener : public Visitor {
 public:
  explicit Gardener(const Texts& texts = {}) : Visitor(texts) {
    for (const char* lesson : {"play", "play B"}) {  // his first ones are over
      Notebook().SetCurrentTask(Notebook().GetTaskConfig(lesson));
      // What stands here when a task is finished becomes available. Both rounds name e1_gate, and
      // it must still be in the list only once.
      Notebook().recentlyAddedTasks = {Notebook().GetTaskConfig("e1_gate")};
      Notebook().OnTaskFinished({});
      Wait(0.2);
    }
    // Otherwise the hub would still treat e1_gate as new, and the next finished task would start
    // from leftovers.
    Notebook().recentlyAddedTasks.clear();
    Notebook().currentTask.clear();
  }

  // Both managers are told, because the tests compare the stars in the game as well as those on
  // the server.
  void Earn(int stars) {
    Manager::Get<CurrencyManager>()->SetStars(stars);
    Manager::Get<PlayerDataManager>()->SaveStars(stars);
  }

  // Has to start on the hub with enough stars for the task. With too few, a popup comes instead of
  // the dialogue and SeeTheStory fails at once.
  Gardener& DoFirstTask() {
    Press("QuestPanelAnchor/Notebook/Button/Disc").Wait(3);
    REQUIRE(Place() == "NotebookState");
    Press("Book/Tasks/Task/Start").Wait(1);
    return SeeTheStory();
  }

  // Needs an open dialogue and goes through it in at most 400 rounds of 0.25 seconds, which is 100
  // seconds of play. A story that has not ended by then is no failure here, so the caller has to
  // check the place; one test relies on this while the server is stopped.
  Gardener& SeeTheStory() {
    REQUIRE(Place() == "DialogueState");
    for (int step = 0; step < 400 && IsPlaying(); ++step) {
      SceneObject& stage = Layout();
      SceneObject& answers = *stage.At("Choices/List");
      // Answers come first, as the story can't go on without one. The first answer is as good as
      // another here.
      if (answers.IsActive() && answers.ChildCount() > 0) {
        TestFinger{app}.Tap(answers.Child(0));
      } else if (stage.At("Arrow")->IsActive() && !stage.At("Main")->IsActive()) {
        for (const Ref<SceneObject>& hit : FindAll("Hit")) TestFinger{app}.Tap(*hit);
      } else {
        Tap("Decoration/Tray/Accept");
        // Accepting a look may have ended the story, and then the stage with its Main may be gone.
        if (IsPlaying()) Tap("Main");
      }
      app.Play(0.25);
    }
    Wait(2);
    return *this;
  }

 private:
  static bool IsPlaying() { return Manager::Get<StoryManager>()->isStoryPlaying; }

  // Goes through the widgets, so an object without a Widget is not found, whatever its name.
  static std::vector<Ref<SceneObject>> FindAll(const std::string& name) {
    std::vector<Ref<SceneObject>> found;
    for (const Ref<Widget>& widget : FindAllInWorld<Widget>()) {
      if (widget->Owner().name == name) found.push_back(widget->Owner());
    }
    return found;
  }
};

}  // namespace

TEST_CASE("a player who plays on comes through the first chapter into the second") {
  Gardener player;
  player.Earn(30);
  // One KeyUsed is expected for each star spent, so this count has to keep step with the prices.
  KeyCounter& used = player.Layout().Add<KeyCounter>();
  App::State<Content>().Get<GameEvent>("events/KeyUsed").RegisterListener(used);
  const auto& tasks = Notebook().currentEpisodeConfig->tasks;
  int done = 0;
  for (const Ref<TaskConfig>& task : tasks) {
    // The constructor has already finished these.
    if (TaskConfig::IsIntroTask(task->id)) continue;
    CAPTURE(task->id);
    REQUIRE(Notebook().avaliableTasks == std::vector<std::string>{task->id});
    player.DoFirstTask();
    // The sum of the prices so far drives all three checks. The gate costs one star, so after it
    // progress is 1, 29 stars are left and one key was used. The last task closes the chapter,
    // which sets progress back to 0.
    done += task->Price();
    CHECK(Notebook().storyProgress == (task == tasks.back() ? 0 : done));
    CHECK(Manager::Get<CurrencyManager>()->starsAmount == 30 - done);
    CHECK(used.keys == done);
  }
  REQUIRE(player.Place() == "EpisodeFinishedState");
  const int coins = Manager::Get<CurrencyManager>()->coinsAmount;
  // Taken before the claim, because the panel is gone by the time the coins fly.
  const Vec3 present = player.At("Panel/Rewards/Main").WorldPosition();
  player.Press("Panel/Claim").Wait(2);
  CHECK(Manager::Get<CurrencyManager>()->coinsAmount == coins + 2000);
  CHECK(FindInWorld<CoinsEffect>()->Owner().WorldPosition() == present);  // they burst out of it

  // The chapter's closing dialogue follows the claim by itself.
  player.SeeTheStory();
  CHECK(player.Place() == "MainHubState");
  CHECK(Notebook().currentEpisode == "e2");
  CHECK(Notebook().avaliableTasks == std::vector<std::string>{"e2_pond"});
  CHECK(Notebook().storyProgress == 0);
  // The remembered dialogue has to be cleared once it was seen, or the next start would tell it
  // again.
  CHECK(player.app.preferences().GetString("last dialogue").empty());
}

TEST_CASE("a task that starts by itself follows the one before it") {
  Gardener player({{"assets/tasks/e1_bench.json",
      R"({ "TaskConfig": { "id": "e1_bench", "dialogueName": "e1_bench", "autoStart": true } })"}});
  player.Earn(1);
  // The one star is spent on the gate. The second SeeTheStory requires an open dialogue, so it
  // fails if the bench has not started by itself.
  player.DoFirstTask().SeeTheStory();
  CHECK(player.Place() == "MainHubState");
  CHECK(Notebook().avaliableTasks == std::vector<std::string>{"e1_letter"});
}

TEST_CASE("who has paid for a task sees its story, also when he closes the notebook at once") {
  Gardener player;
  player.Earn(1);
  player.Press("QuestPanelAnchor/Notebook/Button/Disc").Wait(3);
  // No Wait stands between the two taps: the notebook is closed right after the payment, before
  // the story could open.
  player.Tap("Book/Tasks/Task/Start").Tap("Book/Close").Wait(2);
  CHECK(player.Place() == "DialogueState");
}

TEST_CASE("who has too few stars is told how to get them, and pays nothing") {
  Gardener player;
  player.Press("QuestPanelAnchor/Notebook/Button/Disc").Press("Book/Tasks/Task/Start").Wait();
  CHECK(player.Place() == "GenericPopupState");
  player.Press("Panel/Buttons/Accept");
  CHECK(player.Place() == "MainHubState");
  // The task is still open, so nothing was taken for it.
  CHECK(Notebook().avaliableTasks == std::vector<std::string>{"e1_gate"});
}

TEST_CASE("the notebook says how many percent of a chapter's stars are spent, and rounds up") {
  // The gate alone makes up the chapter's 30 stars. One star is 3.33 percent and is shown as 4%;
  // nine are exactly 30 percent, and rounding up must not make 31 of that.
  Visitor visitor({{"model/tasks.json", R"({ "e1_gate": 30 })"}});
  const std::pair<int, std::string> cases[] = {{0, "0%"}, {1, "4%"}, {9, "30%"}, {30, "100%"}};
  for (const auto& [stars, percent] : cases) {
    Notebook().storyProgress = stars;
    visitor.Open("NotebookState");
    CHECK(visitor.At("Book/Left/Percent").Get<Text>().GetText() == percent);
    visitor.Press("Book/Close");
  }
}

TEST_CASE("a tutorial may keep a task from being started, and let it go again") {
  Gardener player;
  player.Earn(1);
  player.Press("QuestPanelAnchor/Notebook/Button/Disc").Wait(3);
  TutorialBlockTaskAction lesson;
  lesson.id = "e1_gate";
  // The order matters: the lock has to hold in the open notebook first, and the same button has to
  // work again after the release.
  for (const bool isKept : {true, false}) {
    lesson.shouldLock = isKept;
    lesson.TutorialAction();
    player.Press("Book/Tasks/Task/Start").Wait(1);
    CHECK(player.Place() == (isKept ? "NotebookState" : "DialogueState"));
  }
}

TEST_CASE("what a dialogue has changed is there when the game starts anew") {
  GardenLoop garden;
  GardenManager& gardens = *Manager::Get<GardenManager>();
  gardens.SetDecoration("gate", 2, true);
  gardens.ChangeBackground("garden_half", AppearanceType::instant, 0);
  Notebook().SetCurrentTask(Notebook().GetTaskConfig("e1_gate"));
  // The next task has to be named before OnTaskFinished, which reports both together.
  Notebook().AddTaskToShowOnMainHub("e1_bench");
  Notebook().OnTaskFinished({});
  gardens.TryToChangeGarden();
  // Gives the requests time to reach the server before the game is closed.
  garden.Play(0.5);

  garden.Restart();
  CHECK(FindObject("Gate")->At("c")->IsActive());
  CHECK_FALSE(FindObject("Gate")->At("broken")->IsActive());
  CHECK(Manager::Get<GardenManager>()->currnetBackgroundIndex == 1);
  CHECK(Notebook().closedTasks == std::vector<std::string>{"e1_gate"});
  CHECK(Notebook().storyProgress == 1);
  CHECK(Notebook().IsTaskAvaliable("e1_bench"));
}

TEST_CASE("a story whose end the server hears late counts once, and leads back to the garden") {
  Gardener player;
  player.Earn(3);
  player.Press("QuestPanelAnchor/Notebook/Button/Disc").Press("Book/Tasks/Task/Start").Wait(1);
  // The task is paid by now, so only the end of the story can't be reported.
  player.server.Stop();
  player.SeeTheStory();
  // The story was seen to its end, but the screen has to wait for the server's answer.
  CHECK(player.Place() == "DialogueState");
  player.server.Start();
  player.Wait(60);
  CHECK(player.Place() == "MainHubState");
  CHECK(Notebook().avaliableTasks == std::vector<std::string>{"e1_bench"});
  // Exactly one star is gone, even though the end may have been sent more than once.
  player.server.server().LetHappen(
      1, [](Turn& turn) { CHECK(turn.player.player().stars() == 3 - 1); });
}

TEST_CASE("an episode ends only when the server has heard of its last task") {
  GardenLoop garden;
  // If e1_arch is still open on the server, the chapter has not ended, so the remembered closing
  // dialogue is dropped. If e2_pond is open, the chapter is over and e1_end is still to be told.
  const struct {
    const char* available;
    const char* told;  // at the next start
  } cases[] = {{"e1_arch", ""}, {"e2_pond", "e1_end"}};
  for (const auto& [available, told] : cases) {
    CAPTURE(available);
    garden.server.server().LetHappen(1, [&](Turn& turn) {
      turn.player.mutable_progress()->clear_availabletasks();
      turn.player.mutable_progress()->add_availabletasks(available);
    });
    App::Current().preferences().SetString("last dialogue", "e1_end");
    garden.Restart();
    CHECK(App::Current().preferences().GetString("last dialogue") == told);
  }
}

TEST_CASE("a chapter's present waits until it is collected, and is given once") {
  GardenLoop garden;
  TakePresents(garden.server);
  // Asks the manager each time, because the game is started anew between the calls.
  const auto coins = [] { return Manager::Get<CurrencyManager>()->coinsAmount; };
  const int before = coins();
  // Leaves only the chapter's last task open, so that finishing it ends the chapter without
  // playing the rest.
  garden.server.server().LetHappen(1, [](Turn& turn) {
    turn.player.mutable_progress()->clear_availabletasks();
    turn.player.mutable_progress()->add_availabletasks("e1_arch");
  });
  garden.Restart();
  Notebook().SetCurrentTask(Notebook().GetTaskConfig("e1_arch"));
  Notebook().OnTaskFinished({});
  garden.Play(0.5);

  for (int start = 1; start <= 2; ++start) {  // he closes the game in front of it
    garden.Restart();
    garden.Play(2);
    REQUIRE(garden.Place() == "EpisodeFinishedState");
    CHECK(Notebook().currentEpisode == "e2");
    CHECK(coins() == before);
  }
  TestFinger{garden.loop.app()}.Tap(*garden.Screen().instantiatedTemplate->At("Panel/Claim"));
  garden.Play(2);
  // The dialogue is broken off each time and comes back, but the 2000 coins must not be paid a
  // second time.
  for (int start = 1; start <= 2; ++start) {  // the closing dialogue can be told again
    CHECK(garden.Place() == "DialogueState");
    CHECK(coins() == before + 2000);
    garden.Restart();
    garden.Play(2);
  }
}

TEST_CASE("the drawing of a new task flies into the notebook") {
  Gardener player;
  player.Earn(1);
  player.DoFirstTask();
  REQUIRE(player.Place() == "MainHubState");
  const Ref<SceneObject> notebook = FindObject("QuestPanelAnchor")->At("Notebook");
  // 1000 means that no icon was seen yet. Later it holds the distance in the last frame that still
  // had the icon, so it tells where the flight ended.
  float closest = 1000;
  bool hasLanded = false;
  for (int frame = 0; frame < 60 && !hasLanded; ++frame) {
    player.Wait(0.05);
    const SceneObject* icon = FindObject("TaskIcon");
    if (icon) closest = glm::distance(icon->WorldPosition(), notebook->WorldPosition());
    // Landed means seen before and gone now; without the second half, the time before the flight
    // would count as a landing.
    hasLanded = !icon && closest < 1000;
  }
  CHECK(hasLanded);
  CHECK(closest < 1);
  CHECK(notebook->Get<Animator>().State().name == "Quest");
  CHECK(Notebook().recentlyAddedTasks.empty());

  // The arrow points to the notebook while the new task is unseen, and opening the notebook takes
  // it away.
  const SceneObject& arrow = *notebook->At("Button/Arrow");
  player.Wait(1);
  CHECK(arrow.IsActive());
  player.Press("QuestPanelAnchor/Notebook/Button/Disc").Wait(1);
  CHECK_FALSE(arrow.IsActive());
}
