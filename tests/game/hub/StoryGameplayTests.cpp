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
    stored.SetInt(step, std::ranges::find(done, std::string_view(step)) != done.end());
  }
  TheScreens().Reset();
  Manager::Get<GameplayManager>()->HandleGameStart();
  garden.app.Play(3);
  std::string place(TheScreens().currentState()->GetType().name);
  if (place != "DialogueState") return place;

  Manager::Get<StoryManager>()->SkipAction();
  garden.app.Play(4);
  return place + " " + std::string(TheScreens().currentState()->GetType().name);
}

}  // namespace

TEST_CASE("a new player hears a story, plays, hears another one, and goes on where he left") {
  CHECK(FirstPlace({}) == "DialogueState MinigameState");
  CHECK(FirstPlace({"firstStoryDone"}) == "MinigameState");
  CHECK(FirstPlace({"firstStoryDone", "firstLevelPlayed"}) == "DialogueState MainHubState");
  CHECK(FirstPlace({"firstStoryDone", "firstLevelPlayed", "secondStoryDone"}) == "MainHubState");
}

TEST_CASE("where nobody is taught, the story begins in the notebook, and only once") {
  std::string model = *Folder(PROJECT_FOLDER "/content").Read("model/other.json");
  const std::string taught = R"("tutorialEnabled": 1)";
  model.replace(model.find(taught), taught.size(), R"("tutorialEnabled": 0)");
  Visitor player({{"model/other.json", model}});
  TheScreens().Reset();
  Manager::Get<GameplayManager>()->HandleGameStart();
  player.Wait(2).Press("QuestPanelAnchor/Notebook/Button/Disc").Press("Book/Tasks/Task/Start");
  player.Wait(2);
  CHECK(player.Place() == "DialogueState");
  NotebookManager& notebook = *Manager::Get<NotebookManager>();
  CHECK(notebook.currentTask == "play B");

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
