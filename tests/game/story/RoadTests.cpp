// The whole road of a new player: from consent to the last word of the story.

#include <algorithm>
#include <map>
#include <random>
#include <regex>

#include "engine/Button.h"
#include "engine/Preferences.h"
#include "game/Game.h"
#include "game/MinigameState.h"
#include "game/Pile.h"
#include "game/PlayersTurn.h"
#include "game/Talon.h"
#include "hub/MainHubState.h"
#include "levels/MinigameBotController.h"
#include "levels/SolitaireBot.h"
#include "player/GameplayManager.h"
#include "screens/StateMachineManager.h"
#include "server/GameServer.h"
#include "solo/StoryReader.h"
#include "story/NotebookManager.h"
#include "story/StoryManager.h"
#include "story/dialogue/DialogueState.h"
#include "story/notebook/Task.h"
#include "story/tutorial/TutorialState.h"

namespace {

// Somebody who does what the game offers: he reads, plays, and spends his stars in the garden.
class Wanderer {
 public:
  // A reader goes through the dialogues and lingers in the hub; a skipper takes the Skip button as
  // soon as it is active.
  enum class Habit { Reads, Skips };

  explicit Wanderer(Habit habit) : habit(habit) {
    garden.server.log = [this](const std::string& line) { heard.push_back(line); };
    TakePresents(garden.server);
    EndOffers(garden.server);
    OwnCoins(50000);  // his levels pay next to nothing
    // Without this key the game asks for consent again. The screens are then reset and the start
    // is run once more, so that he begins as a new player does.
    App::Current().preferences().DeleteKey("wasRodoShown");
    TheScreens().Reset();
    Manager::Get<GameplayManager>()->HandleGameStart();
    Listen();
    Play(1);
  }

  // Until the story has nothing more to tell. With a seed he closes the game now and then, wherever
  // he is, and always when a dialogue has just ended. Then he comes back.
  bool ComesToTheEnd(int seed = 0) {
    // The same seed gives the same breaks in each run, so a failure can be repeated.
    std::mt19937 random(seed);
    // Between 1 and 60 seconds from now.
    const auto nextBreak = [&] { return now + 1 + random() % 60; };
    double closesAt = nextBreak();
    // An hour of play is the limit; whoever is stuck gets false rather than an endless loop.
    while (now < 60 * 60) {
      const size_t known = told.size();
      DoNext();
      if (IsAtTheEnd()) return true;
      // Seed 0 plays without a break. Otherwise he goes on until his time is up or told has grown,
      // which means that a dialogue has just ended.
      if (seed == 0 || (now < closesAt && told.size() == known)) continue;
      garden.Restart();
      // The new start brings a new logger, so the old subscription would hear nothing more.
      Listen();
      closesAt = nextBreak();
    }
    return false;
  }

  void PlayFor(double seconds) {
    for (const double end = now + seconds; now < end;) DoNext();
  }

  // What the server keeps: everything that stands in the garden, and its ground.
  std::string Garden() {
    std::string text;
    // The text is read right after this call, so it relies on LetHappen running the function
    // before it returns.
    garden.server.server().LetHappen(1, [&](Turn& turn) {
      const auto& progress = turn.player.progress();
      text = progress.gardensdata() + " " + std::to_string(progress.currentgardenbgindex());
    });
    return text;
  }

  std::string Place() const {
    const State* screen = TheScreens().currentState();
    return screen ? std::string(screen->GetType().name) : "nowhere";
  }

  std::vector<std::string> heard;  // by the server
  std::vector<std::string> told;   // the stories, each when it has ended
  // Declared after heard and told, so it is destroyed before them, and the server's log can't
  // write into a list that is gone.
  GardenLoop garden{Levels(), true};

 private:
  // Learns of ended stories from the log: of "e1_end : dialog finish" it keeps e1_end. A changed
  // message would leave told empty. Assigning ends also drops the subscription held before.
  void Listen() {
    ends = App::Current().logger->Listen([this](const LogEntry& entry) {
      const size_t name = entry.message.find(" : dialog finish");
      if (name != std::string::npos) told.push_back(entry.message.substr(0, name));
    });
  }

  // All levels are won with one card.
  static TestContent::Texts Levels() {
    const std::string order = *Folder(PROJECT_FOLDER "/content").Read("model/levelsInfo.json");
    // The first group keeps the key and the opening quote, and only the level's name behind them
    // is replaced, so each number in the order leads to the same easy level.
    const std::regex names(R"re(("level\.order\.number\.\d+": ")[^"]*)re");
    const std::string level = LevelFile({.board = "7D", .talon = "KD 2C 6H"});
    return {{"levels/tut0_noCheater.json", level},
        {"model/levelsInfo.json", std::regex_replace(order, names, "$1tut0_noCheater")}};
  }

  // An empty task list is not enough, since a dialogue that starts by itself may still be waiting;
  // he has to stand in the hub of the last episode with nothing left to come.
  static bool IsAtTheEnd() {
    const NotebookManager& notebook = *Manager::Get<NotebookManager>();
    return TheScreens().IsCurrentStateA<MainHubState>() &&
           !Manager::Get<StoryManager>()->isStoryPlaying &&
           notebook.currentEpisode == notebook.allEpisodeConfigs.back()->episodeId &&
           notebook.avaliableTasks.empty() && !notebook.IsAutoDialogueAvaliable();
  }

  // Moves the game and his own clock together, in frames of a thirtieth of a second. The clock is
  // his and runs on through a Restart.
  void Play(double seconds) {
    constexpr double frame = 1 / 30.0;
    for (const double end = now + seconds; now < end; now += frame) garden.loop.Advance(frame);
  }

  void Tap(const SceneObject& object) {
    reader.Tap(object);
    Play(0.2);
  }

  // Makes one move that fits the screen. It lets 0.2 seconds pass first, so the loops that call it
  // come to their end even when there is nothing to tap.
  void DoNext() {
    Play(0.2);
    auto* screen = dynamic_cast<UILayoutState*>(TheScreens().currentState());
    // Between two screens there may be no layout yet; the next call tries again.
    if (!screen || !screen->instantiatedTemplate) return;
    SceneObject& layout = *screen->instantiatedTemplate;
    if (TheScreens().IsCurrentStateA<DialogueState>()) return FollowStory(layout);
    if (TheScreens().IsCurrentStateA<MinigameState>()) return PlayCard();
    if (auto* tutorial = dynamic_cast<TutorialState*>(screen)) return Learn(*tutorial);
    if (TheScreens().IsCurrentStateA<MainHubState>()) {
      if (habit == Habit::Reads) Play(1.5);  // somebody may want to show him something
      // In those 1.5 seconds a tutorial or a story may have opened, and layout would then belong
      // to the screen he has left.
      if (!TheScreens().IsCurrentStateA<MainHubState>()) return;
      // With enough stars he goes to the notebook, else he plays a level to earn some.
      const bool canPay = CanPayForTask();
      return Tap(*layout.At(canPay ? "QuestPanelAnchor/Notebook/Button" : "Below/PlayButton"));
    }
    if (Place() == "NotebookState") return BuyTask();

    // Screens on which a certain button leads on. The rest are closed with the first active button
    // of the list below.
    static const std::map<std::string, const char*> ways = {{"RODOState", "Panel/Buttons/Accept"},
        {"StartGameState", "Panel/Start Game"}, {"WinGameState", "Panel/Continue"},
        {"EpisodeFinishedState", "Panel/Claim"}, {"GenericPopupState", "Panel/Buttons/Accept"}};
    if (const auto way = ways.find(Place()); way != ways.end()) return Tap(*layout.At(way->second));
    for (const char* way : {"Panel/Close", "Close", "Panel/Buttons/Accept"}) {
      const Ref button = layout.At(way);
      if (button && button->IsActive()) return Tap(*button);
    }
  }

  void FollowStory(SceneObject& stage) {
    // While Skip is not active he has to do what the reader finds, and if it finds nothing he
    // waits.
    const bool skips = habit == Habit::Skips && stage.At("Skip")->IsActive();
    if (const SceneObject* asked = skips ? stage.At("Skip").Get() : reader.Asked()) Tap(*asked);
  }

  void PlayCard() {
    if (!IsPlayersTurn()) return;
    MinigameManager& game = TheLevel();
    // The game's own bot picks the card, so the test needs no rules of its own. Without a match he
    // taps nothing.
    const auto cards = game.minigameBotController().bot().GetFirstMatches();
    if (!cards.empty()) Tap(cards.front()->Owner());
  }

  void Learn(TutorialState& tutorial) {
    const TutorialStateConnector& ui = *tutorial.connector();
    // Some lessons only want an Ok; the others wait for a touch at the place they point to.
    Tap(ui.IsOkButtonVisible() ? *ui.Owner().At("Panel/Cloud/Ok") : ui.interactionPlace->Owner());
  }

  void BuyTask() {
    for (const Ref<Task>& task : FindAllInWorld<Task>()) {
      // One tap is enough for this move, as the payment changes the screen; the next move looks
      // again.
      if (!task->isDone) return Tap(task->startTaskButton->Owner());
    }
  }

  const Habit habit;
  const StoryReader reader;
  Logger::Subscription ends;
  double now = 0;  // seconds that he has played
};

}  // namespace

TEST_CASE(
    "who reads, who skips and who leaves now and then hear each story once, and all of them") {
  using Habit = Wanderer::Habit;
  // One reads and one skips without breaks; the third skips and also leaves the game now and then.
  constexpr struct {
    Habit habit;
    int seed;
  } players[] = {{Habit::Reads, 0}, {Habit::Skips, 0}, {Habit::Skips, 1}};
  std::string garden;
  for (const auto& [habit, seed] : players) {
    CAPTURE(seed);
    Wanderer player(habit);
    // It is worked out only when a check fails, so it names the screen on which he got stuck.
    INFO(player.Place());
    REQUIRE(player.ComesToTheEnd(seed));
    // Equal lists mean the same stories in the same order, with none missing and none told twice.
    CHECK(player.told == StoryReader::AllStories());
    // The first player's garden is the measure for the others. For him the comparison proves
    // nothing, so the search for the lanterns makes sure that the garden is really filled.
    if (garden.empty()) garden = player.Garden();
    CHECK(player.Garden() == garden);
    CHECK(garden.find(R"({"id":"lanterns","di":0})") != garden.npos);
  }
}

TEST_CASE("a player hears all stories, even if his server fails at each thing once") {
  Wanderer player(Wanderer::Habit::Skips);
  // The function says true on its first call and false from then on, and each copy of it keeps its
  // own count.
  const auto answers = LetFail(player.garden.server.server(),
      [isFirst = true](const Turn&) mutable { return std::exchange(isFirst, false); });
  const std::vector<std::string> stories = StoryReader::AllStories();
  // Plays a minute at a time and stops once enough stories were told, or after 60 minutes.
  for (int minute = 0; minute < 60 && player.told.size() < stories.size(); ++minute) {
    player.PlayFor(60);
  }
  CHECK(player.told == stories);
}

TEST_CASE("the server hears of a new player's first steps in their order") {
  Wanderer player(Wanderer::Habit::Reads);
  // Parts of the lines that the server logs. Some break off in the middle of the JSON, because
  // what follows does not matter here.
  const std::string steps[] = {R"(TaskFinishedRequest {"taskToRemove":"play",)",
      "CurrentGardenNotification", "FinishedLevelRequest", R"(TutorialDone {"name":"first_win"})",
      R"(AddTaskRequest {"taskId":"play B"})",
      R"(TaskFinishedRequest {"taskToRemove":"play B","newTasks":["e1_gate"],)",
      R"(TutorialDone {"name":"open_notebook"})", R"(TutorialDone {"name":"start_task"})",
      R"(TaskFinishedRequest {"taskToRemove":"e1_gate","newTasks":["e1_bench"],"garden":"{\"garden1\":{\"cb\":null,\"ge\":[{\"id\":\"gate\")"};
  player.PlayFor(120);
  auto heard = player.heard.begin();
  for (const std::string& step : steps) {
    CAPTURE(step);
    // Each search begins at the line found last, so a step that came too early is not found. Other
    // lines may stand between the steps.
    heard = std::find_if(heard, player.heard.end(),
        [&step](const std::string& line) { return line.find(step) != line.npos; });
    REQUIRE(heard != player.heard.end());
  }
}

TEST_CASE("the statistics count a new player's steps up to his first win") {
  // Made before the player, so it is in place when his game starts and lasts until he is gone.
  const PlayersBuild build;
  Wanderer player(Wanderer::Habit::Reads);
  player.PlayFor(80);
  std::vector<std::string> steps;
  for (const std::string& line : player.heard) {
    // The group catches the name of the phase, and lines of other kinds are passed over.
    const std::regex report(R"re( > FunnelNotification .*"funnelPhaseName":"([A-Z_]*)")re");
    std::smatch found;
    if (std::regex_search(line, found, report)) steps.push_back(found[1]);
  }
  // Needed before the resize, which would fill a shorter list up with empty names. Phases after
  // the fourth are cut off, as 80 seconds may bring him further.
  REQUIRE(steps.size() >= 4);
  steps.resize(4);
  CHECK(steps == std::vector<std::string>{"WAS_RODO_SHOWN", "WAS_RODO_CLICKED",
                     "FINISHED_FIRST_DIALOGUE", "FINISHED_FIRST_LEVEL"});
}
