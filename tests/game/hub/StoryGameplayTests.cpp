/*
 * Checks which screen the game opens with, depending on how far the player's story has come, and
 * which tasks and chapter the notebook then holds. Progress is put in place first, as stored
 * flags, notebook fields or the server's record, and the start is run afterwards, because that is
 * when it is evaluated. Variants of the content are made by editing the text of the real files in
 * memory and handing it to the garden.
 */
#include <algorithm>

#include "hub/StoryGameplayManager.h"

#include "engine/Preferences.h"
#include "game/Visitor.h"
#include "story/NotebookManager.h"
#include "story/StoryManager.h"

namespace {

// Starts the game for a player who has come so far, and says where he is.
std::string FirstPlace(std::vector<const char*> done, const Garden::Texts& texts = {}) {
  Garden garden(texts);
  Preferences& stored = garden.app.preferences();
  for (const char* step : {"firstStoryDone", "firstLevelPlayed", "secondStoryDone"}) {
    // Steps that are not in the list are written as 0, so each call fully defines the player's
    // progress.
    stored.SetInt(step, std::ranges::find(done, std::string_view(step)) != done.end());
  }
  // The garden exists before the flags are written, so the screens are emptied and the start is
  // run by hand to take the flags into account.
  TheScreens().Reset();
  Manager::Get<GameplayManager>()->HandleGameStart();
  garden.app.Play(3);
  std::string place(TheScreens().currentState()->GetType().name);
  if (place != "DialogueState") return place;

  // Behind a dialogue the next screen counts too, so it is skipped and both names are returned, as
  // in "DialogueState MinigameState".
  Manager::Get<StoryManager>()->SkipAction();
  garden.app.Play(4);
  return place + " " + std::string(TheScreens().currentState()->GetType().name);
}

std::string ContentFile(const char* name) { return *Folder(PROJECT_FOLDER "/content").Read(name); }

Garden::Texts WithoutLessons() {
  std::string model = ContentFile("model/other.json");
  const std::string taught = R"("tutorialEnabled": 1)";
  // If the content no longer holds this text, find gives npos and replace throws, so the test
  // stops instead of running with lessons on.
  model.replace(model.find(taught), taught.size(), R"("tutorialEnabled": 0)");
  return {{"model/other.json", model}};
}

}  // namespace

TEST_CASE("a new player hears a story, plays, hears another one, and goes on where he left") {
  CHECK(FirstPlace({}) == "DialogueState MinigameState");
  CHECK(FirstPlace({"firstStoryDone"}) == "MinigameState");
  CHECK(FirstPlace({"firstStoryDone", "firstLevelPlayed"}) == "DialogueState MainHubState");
  CHECK(FirstPlace({"firstStoryDone", "firstLevelPlayed", "secondStoryDone"}) == "MainHubState");
}

TEST_CASE("where nobody is taught, the story begins in the notebook, and only once") {
  Visitor player(WithoutLessons());
  TheScreens().Reset();
  Manager::Get<GameplayManager>()->HandleGameStart();
  // Without lessons no dialogue opens by itself: the player has to open the notebook and start the
  // task there.
  player.Wait(2).Press("QuestPanelAnchor/Notebook/Button/Disc").Press("Book/Tasks/Task/Start");
  player.Wait(2);
  CHECK(player.Place() == "DialogueState");
  NotebookManager& notebook = *Manager::Get<NotebookManager>();
  CHECK(notebook.currentTask == "play B");

  // Overwrites the notebook's tasks and chapter, starts the game again on top of that, and tells
  // whether the start has put "play B" on offer.
  const auto isOffered = [&](std::vector<std::string> tasks, const Ref<EpisodeConfig>& episode) {
    notebook.avaliableTasks = std::move(tasks);
    notebook.currentEpisodeConfig = episode;
    TheScreens().Reset();
    Manager::Get<GameplayManager>()->HandleGameStart();
    player.Wait(2);
    return notebook.IsTaskAvaliable("play B");
  };
  CHECK_FALSE(isOffered({"play"}, notebook.allEpisodeConfigs.back()));  // all has been told
  CHECK(isOffered({}, notebook.allEpisodeConfigs.front()));             // he was taught until now
}

TEST_CASE("who was never taught goes on in his chapter, also on a new device") {
  // Like all later chapters, this one knows nothing of the first.
  std::string chapter = ContentFile("assets/episodes/e2.json");
  const std::string link = R"("previousEpisode": "episodes/e1",)";
  // As with the lessons, a missing link makes this throw rather than pass unnoticed.
  chapter.erase(chapter.find(link), link.size());
  Garden::Texts texts = WithoutLessons();
  texts["assets/episodes/e2.json"] = chapter;
  GardenLoop garden(texts);
  const struct {
    std::string episode;             // as the server knows it
    std::vector<std::string> tasks;  // the opening stays, since nobody has played it
    // While e2_pond is open, nothing of e2 is told, which gives 0; with only the opening left it
    // is 1.
    float told;                      // of the chapter
  } cases[] = {{"e1", {"play", "e2_pond"}, 0}, {"e2", {"play"}, 1}};
  for (const auto& [episode, tasks, told] : cases) {
    // The progress is changed on the server alone, so after the restart the client has to take it
    // from there, as a new device would.
    garden.server.server().LetHappen(1, [&](Turn& turn) {
      auto& progress = *turn.player.mutable_progress();
      progress.mutable_availabletasks()->Assign(tasks.begin(), tasks.end());
      progress.set_currentepisode(episode);
    });
    garden.Restart();
    garden.Play(1);
    const NotebookManager& notebook = *Manager::Get<NotebookManager>();
    // In the first case the server still names e1, yet the open task belongs to e2, so the player
    // must land in e2 both times.
    CHECK(notebook.currentEpisode == "e2");
    CHECK(notebook.avaliableTasks == tasks);
    CHECK(notebook.GetCountProgress() == told);
  }
}
