// Reads all scenes, templates and assets as the game does, and the story, and says what is wrong
// with them, a line each with file, object and field. When nothing is, it plays: what only shows
// then is logged. With --lines it prints those of the dialogues that the texts lack.

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <string_view>

#include "StoryCheck.h"
#include "engine/App.h"
#include "engine/Bundle.h"
#include "engine/Content.h"
#include "engine/Log.h"
#include "framework/BuildKind.h"
#include "game/BoardCard.h"
#include "game/BoardCardItem.h"
#include "game/LoadLevelState.h"
#include "game/MemoryManager.h"
#include "game/MinigameManager.h"
#include "game/MinigameState.h"
#include "hub/MainHubState.h"
#include "player/PlayerDataManager.h"
#include "screens/StateMachineManager.h"
#include "screens/UIConnectedState.h"
#include "solo/SoloServer.h"
#include "solo/StoryReader.h"
#include "story/dialogue/DialogueState.h"

// "Object:Component.field: what is wrong", without the file and the objects around it.
static std::string_view FaultOf(std::string_view line) {
  return line.substr(line.rfind('/', line.find(':')) + 1);
}

// Whoever refers to a faulty file can't be read either, and a template has all faults of those that
// it holds: only the fault itself is told.
static std::vector<std::string> Causes(std::vector<std::string> wrong) {
  std::ranges::stable_sort(wrong, {}, [](const std::string& line) {
    return std::ranges::count(line.substr(0, line.find(':')), '/');  // how deep it lies
  });
  std::vector<std::string> causes;
  for (const std::string& line : wrong) {
    const bool isTold = std::ranges::any_of(causes, [&line](const std::string& cause) {
      return line.ends_with(": " + cause) || FaultOf(line) == FaultOf(cause);
    });
    if (!isTold) causes.push_back(line);
  }
  return causes;
}

// What no single file can know: whether each screen is there and has its layout, with buttons that
// call what the screen can do.
static void CheckScreens(std::vector<std::string>& wrong) {
  const Template& screens = App::State<Content>().Get<Template>("managers/Screens");
  const auto all = screens.tree->FindAllBelow<State>(true);
  for (const Type* type : Type::All()) {
    const auto isIt = [type](const Ref<State>& screen) { return &screen->GetType() == type; };
    if (type->make && type->Is(State::type) && std::ranges::none_of(all, isIt)) {
      wrong.push_back("templates/managers/Screens: there is no " + std::string(type->name));
    }
  }
  for (const Ref<UILayoutState>& screen : screens.tree->FindAllBelow<UILayoutState>(true)) {
    try {
      screen->CheckLayout();
    } catch (const std::exception& error) {
      wrong.push_back("templates/" + screen->GetPathToTemplate() + ": " + error.what());
    }
  }
}

static int PrintMissingLines() {
  const Files files(Folder(""), {Folder(CONTENT_FOLDER), Folder(MADE_CONTENT_FOLDER)});
  App app(files);
  try {
    std::fputs(MissingLines().c_str(), stdout);
  } catch (const std::exception& error) {
    LogError(error.what());  // a file of texts can't be read
  }
  return app.logger->TakeErrors().empty() ? EXIT_SUCCESS : EXIT_FAILURE;
}

static bool IsReadable() {
  const Files files(Folder(""), {Folder(CONTENT_FOLDER), Folder(MADE_CONTENT_FOLDER)});
  App app(files);
  // What comes with the game can't need what comes later in a bundle, but for the samples.
  std::vector<std::string> wrong = Causes(App::State<Content>().Check());
  std::erase_if(wrong, [](const std::string& line) { return line.starts_with("scenes/samples/"); });
  Bundle::AddAll(MADE_CONTENT_FOLDER "/Bundles", app.files);
  if (wrong.empty()) wrong = Causes(App::State<Content>().Check());
  if (wrong.empty()) {
    wrong = CheckStory();
    CheckScreens(wrong);
  }
  for (const std::string& line : wrong) std::puts(line.c_str());
  return wrong.empty() && app.logger->TakeErrors().empty();
}

// False when an error is logged: then it is told once, not in each frame.
static bool Play(App& app, double seconds) {
  const double end = app.realNow + seconds;
  while (app.realNow < end && app.logger->TakeErrors().empty()) app.Step(0.05);
  return app.realNow >= end;
}

static void GoHome() {
  if (!TheScreens().IsStateInStack(MainHubState::type))
    return TheScreens().SetState<MainHubState>();
  TheScreens().PopStatesUntil<MainHubState>();
}

// Not every kind of card is in the one level that is played here.
static bool HasAllCards() {
  bool hasAll = true;
  for (const Ref<BoardItem>& kind : App::State<Content>().Get<BoardItemsList>("kinds/All").items) {
    if (!kind->GetType().Is(BoardCardItem::type)) continue;
    if (Manager::Get<MemoryManager>()->GetPooledCard(kind->templateTag)) continue;
    std::printf(
        "assets/%s: no pool has the tag '%s'\n", kind->name.c_str(), kind->templateTag.c_str());
    hasAll = false;
  }
  return hasAll;
}

// The player's next one, until it is won and paid for.
static bool PlayLevel(App& app) {
  GoHome();
  LoadLevelState::PlayNext();
  bool isWell = Play(app, 15);
  if (TheLevel().state() != GameState::Playing) {
    std::puts("A level doesn't begin");
    return false;
  }
  for (int turnsLeft = 200; isWell && !TheLevel().gameFinished(); --turnsLeft) {
    if (turnsLeft == 0) {
      std::puts("A level can't be won");
      return false;
    }
    for (const Ref<BoardCard>& card : std::vector(TheLevel().revealedBoardCards)) {
      TheLevel().PlayWhateverFits(*card);
    }
    isWell = Play(app, 0.5);
  }
  return isWell && Play(app, 10);
}

// A dialogue has to come to its end when somebody taps where he is asked to.
static bool ReadStory(App& app, const std::string& name) {
  constexpr double longest = 600;  // seconds of the game
  const StoryReader reader;
  GoHome();
  TheScreens().PushState<DialogueState>(std::make_shared<DialogueStateParameter>(name));
  bool isWell = Play(app, 1);
  for (const double end = app.realNow + longest; TheScreens().IsCurrentStateA<DialogueState>();) {
    if (app.realNow > end) {
      std::printf("Dialogues/Files/%s.json: doesn't end\n", name.c_str());
      return false;
    }
    isWell &= Play(app, 0.1);
    if (const SceneObject* asked = reader.Asked()) reader.Tap(*asked);
  }
  return isWell;
}

// The server reads its own part of the content, the garden opens, a level is played, the story goes
// on, and every screen shows what it could in a game.
static bool IsPlayable() {
  SoloServer server(CONTENT_FOLDER);
  App app({server.PlayerFolder(), {Folder(CONTENT_FOLDER), Folder(MADE_CONTENT_FOLDER)}});
  Bundle::AddAll(MADE_CONTENT_FOLDER "/Bundles", app.files);
  server.OpenGarden();
  // By then the server offers all that it has, and the next level has ropes and changing cards.
  constexpr int levelsWon = 116;
  TheLevel().levelProgress = levelsWon;
  Manager::Get<PlayerDataManager>()->SaveMinigameProgress(levelsWon);
  bool isWell = Play(app, 5);

  if (!HasAllCards() || !PlayLevel(app)) return false;
  for (const std::string& story : StoryReader::AllStories()) {
    if (!ReadStory(app, story)) return false;
  }
  for (const Ref<State>& screen : TheScreens().GetStateInstances(StateType::Of<State>())) {
    const Type& type = screen->GetType();
    if (type.Is(MinigameState::type) || type.Is(LoadLevelState::type)) continue;
    GoHome();
    isWell &= Play(app, 0.1);
    TheScreens().PushState(type, screen->Sample());
    isWell &= Play(app, 1);
  }
  return isWell && app.logger->TakeErrors().empty();
}

int main(int count, char** arguments) {
  isDebugBuild = false;  // which tells more than a designer wants to know
  if (count > 1 && std::string_view(arguments[1]) == "--lines") return PrintMissingLines();
  try {
    if (!IsReadable() || !IsPlayable()) return EXIT_FAILURE;
    std::puts("The content is whole.");
  } catch (const std::exception& error) {
    std::puts(error.what());
    return EXIT_FAILURE;
  }
}
