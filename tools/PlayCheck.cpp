#include "PlayCheck.h"

#include "engine/App.h"
#include "engine/Bundle.h"
#include "engine/Button.h"
#include "engine/CanvasGroup.h"
#include "engine/Content.h"
#include "engine/Log.h"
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

namespace {

// Until an error is logged: then it is told once, not in each frame.
bool Play(App& app, double seconds) {
  for (const double end = app.realNow + seconds; app.realNow < end;) {
    app.Step(0.05);
    if (!app.logger->TakeErrors().empty()) return false;
  }
  return true;
}

void GoHome() {
  if (!TheScreens().IsStateInStack(MainHubState::type))
    return TheScreens().SetState<MainHubState>();
  TheScreens().PopStatesUntil<MainHubState>();
}

// Not every kind of card is in the one level that is played here.
void FindCards() {
  for (const Ref<BoardItem>& kind : App::State<Content>().Get<BoardItemsList>("kinds/All").items) {
    if (!kind->GetType().Is(BoardCardItem::type)) continue;
    if (Manager::Get<MemoryManager>()->GetPooledCard(kind->templateTag)) continue;
    LogError("assets/" + kind->name + ": no pool has the tag '" + kind->templateTag + "'");
  }
}

// The player's next one, until it is won and paid for.
bool WinLevel(App& app) {
  GoHome();
  LoadLevelState::PlayNext();
  if (!Play(app, 15)) return false;
  const std::string& name = TheLevel().levelName;
  if (TheLevel().state() != GameState::Playing) {
    LogError("The level " + name + " doesn't begin");
    return false;
  }
  for (int turnsLeft = 200; !TheLevel().gameFinished(); --turnsLeft) {
    if (turnsLeft == 0) {
      LogError("The level " + name + " can't be won");
      return false;
    }
    for (const Ref<BoardCard>& card : std::vector(TheLevel().revealedBoardCards)) {
      TheLevel().PlayWhateverFits(*card);
    }
    if (!Play(app, 0.5)) return false;
  }
  return Play(app, 10);
}

// A dialogue has to come to its end when somebody taps where he is asked to.
bool ReadStory(App& app, const std::string& name) {
  constexpr double longest = 600;  // seconds of the game
  const StoryReader reader;
  GoHome();
  TheScreens().PushState<DialogueState>(std::make_shared<DialogueStateParameter>(name));
  if (!Play(app, 1)) return false;
  for (const double end = app.realNow + longest; TheScreens().IsCurrentStateA<DialogueState>();) {
    if (app.realNow > end) {
      LogError("Dialogues/Files/" + name + ".json: doesn't end");
      return false;
    }
    if (!Play(app, 0.1)) return false;
    if (const SceneObject* asked = reader.Asked()) reader.Tap(*asked);
  }
  return true;
}

// Those that a finger can reach.
void FindDeadButtons(const SceneObject& layout) {
  for (const Ref<Button>& button : layout.FindAllBelow<Button>()) {
    const Ref group = button->FindAbove<CanvasGroup>();
    const bool isOnlySeen = group && !group->blocksTaps;
    if (isOnlySeen || !button->IsInteractable() || button->HasListeners()) continue;
    LogError(button->Name() + ": nothing happens when it is pressed");
  }
}

bool Visit(App& app, State& screen) {
  GoHome();
  if (!Play(app, 0.1)) return false;
  Guarded(screen, [&screen] { TheScreens().PushState(screen.GetType(), screen.Sample()); });
  constexpr double secondsToAppear = 4;  // until its last button is there
  if (!Play(app, secondsToAppear)) return false;
  const auto* open = dynamic_cast<UILayoutState*>(&screen);
  if (open && open->instantiatedTemplate) FindDeadButtons(*open->instantiatedTemplate);
  return app.logger->TakeErrors().empty();
}

}  // namespace

bool CheckByPlaying() {
  SoloServer server(CONTENT_FOLDER);
  App app({server.PlayerFolder(), {Folder(CONTENT_FOLDER), Folder(MADE_CONTENT_FOLDER)}});
  Bundle::AddAll(MADE_CONTENT_FOLDER "/Bundles", app.files);
  server.OpenGarden();
  // By then the server offers all that it has, and the next level has ropes and changing cards.
  constexpr int levelsWon = 116;
  TheLevel().levelProgress = levelsWon;
  Manager::Get<PlayerDataManager>()->SaveMinigameProgress(levelsWon);
  FindCards();
  if (!Play(app, 5) || !WinLevel(app)) return false;
  for (const std::string& story : StoryReader::AllStories()) {
    if (!ReadStory(app, story)) return false;
  }
  bool isWell = true;
  for (const Ref<State>& screen : TheScreens().GetStateInstances(StateType::Of<State>())) {
    const Type& type = screen->GetType();
    if (type.Is(MinigameState::type) || type.Is(LoadLevelState::type)) continue;  // seen already
    isWell &= Visit(app, *screen);
  }
  return isWell;
}
