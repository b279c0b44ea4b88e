/*
 * Begins the game as the options want it and fulfils the wishes that have to wait until it runs.
 * The constructor gives AppLoop a factory that builds the app through Begin. After that each
 * Advance tries to open what is wanted, then the tutorial, then sends the taps that are due, and
 * moves the game last. openSince connects these steps: it is empty until the wanted things are
 * open, and from then on it keeps them from being opened again, lets the tutorial come and is the
 * zero of SecondsOpen.
 */
#include "StartedGame.h"

#include "engine/Bundle.h"
#include "engine/Camera.h"
#include "engine/Content.h"
#include "engine/Input.h"
#include "engine/Renderer.h"
#include "engine/Scenes.h"
#include "engine/Screen.h"
#include "game/LoadLevelState.h"
#include "game/MinigameManager.h"
#include "game/Pile.h"
#include "hub/MainHubState.h"
#include "levels/AdhocMinigameController.h"
#include "levels/BotConfig.h"
#include "levels/MinigameBotController.h"
#include "presentation/ScreenEffectsManager.h"
#include "presentation/TweenConfig.h"
#include "screens/StateMachineManager.h"
#include "services/DeepLinkManager.h"
#include "story/TutorialManager.h"
#include "story/dialogue/DialogueState.h"
#include "story/tutorial/TutorialObject.h"

namespace {

std::unique_ptr<App> Begin(
    Legacy legacy, const Options& options, Renderer* renderer, SoloServer* server) {
  const Files files(server ? server->PlayerFolder() : Files::PlatformDataFolder(),
      {Folder(CONTENT_FOLDER), Folder(MADE_CONTENT_FOLDER)});
  auto app = std::make_unique<App>(files, std::move(legacy));
  if (renderer) renderer->Attach(*app);
  App::State<FlightLines>().areDrawn = options.drawsFlights;
  if (server) server->Serve();
  // What is shown alone doesn't wait for downloads.
  if (!options.scene.empty() || !options.screen.empty()) {
    Bundle::AddAll(MADE_CONTENT_FOLDER "/Bundles", app->files);
  }
  App::State<Scenes>().Load(options.scene.empty() ? "Initial" : options.scene);
  return app;
}

// A screen by the name of its type, as it could look in a game.
void Open(const std::string& screen) {
  for (const Ref<State>& state : TheScreens().GetStateInstances(StateType::Of<State>())) {
    if (state->GetType().name != screen) continue;
    // The screen itself supplies an example of its parameter, so this function needs to know none
    // of them by name.
    const StartParameterPtr sample = state->Sample();
    return TheScreens().PushState(state->GetType(), sample);
  }
  ExplainAndExit("There is no " + screen + " in content/templates/managers/Screens.json");
}

// Slowly enough to watch it, game after game.
void LetBotPlay(const std::string& like, const std::string& level) {
  // A reference into the loaded content, so the change to levels is made on that configuration
  // itself and not on a copy.
  BotConfig& config = App::State<Content>().Get<BotConfig>(like);
  config.levels = {level};
  MinigameBotController& controller = TheLevel().minigameBotController();
  controller.SetBotConfig(config);
  controller.debugBot = true;
  TheLevel().SetBotEnabled(true);
}

}  // namespace

// The server is there only for unseen runs, headless or with a picture. It is declared before
// loop, so it exists before the factory can run and outlives the app. The factory has its own copy
// of the options, because wanted is initialised only after loop.
StartedGame::StartedGame(const Options& options, Renderer* renderer)
    : server(options.headless || !options.picture.empty()
                 ? std::optional<SoloServer>(CONTENT_FOLDER)
                 : std::nullopt),
      loop([this, options, renderer](Legacy legacy) {
        if (server) server->isPlayerNew = options.isPlayerNew;
        return Begin(std::move(legacy), options, renderer, server ? &*server : nullptr);
      }),
      wanted(options) {
  if (!options.link.empty()) DeepLinkManager::SaveDeeplink(options.link);
}

bool StartedGame::Advance(double seconds) {
  OpenWhatIsWanted();
  OpenTutorial();
  TapWhereDue();
  return loop.Advance(seconds);
}

// Stays 0 until openSince is set.
double StartedGame::SecondsOpen() { return openSince ? app().realNow - *openSince : 0; }

// When the garden is seen whole: a popup keeps a picture of what lies behind.
void StartedGame::OpenWhatIsWanted() {
  if (openSince) return;
  if (wanted.scene.empty()) {
    // Each return in here just means to try again at the next Advance.
    if (!Manager::Contains<StateMachineManager>() || !TheScreens().currentState()) {
      constexpr double longest = 30;  // seconds; with the server inside, it takes three
      // Without a server inside the wait has no end. With one, 30 seconds of game time are enough
      // to tell that nothing will come, and the exception ends an unattended run instead of
      // letting it hang.
      if (!server || app().realNow < longest) return;
      throw std::runtime_error("The garden doesn't open. Is the loopback network switched off?");
    }
    if (Manager::Get<ScreenEffectsManager>()->IsScreenCovered()) return;

    // Seed and bot are set before the level is started, so that they are in place for its first
    // cards.
    TheLevel().adhocMinigameController().debugSeed = wanted.seed;
    if (!wanted.bot.empty()) LetBotPlay(wanted.bot, wanted.level);
    if (!wanted.level.empty()) {
      // A level takes the garden's place, not that of a popup which has come by now.
      if (TheScreens().IsStateInStack(MainHubState::type)) {
        // Closes what lies over the garden, so that the garden is on top when the level comes.
        TheScreens().PopStatesUntil<MainHubState>();
      }
      LoadLevelState::Play(wanted.level, 1);
    }
    if (!wanted.screen.empty()) Open(wanted.screen);
    if (!wanted.dialogue.empty()) {
      TheScreens().PushState<DialogueState>(
          std::make_shared<DialogueStateParameter>(wanted.dialogue, Camera::Main()));
    }
  }
  // Set last, after everything has been opened. With a scene of its own there is nothing to wait
  // for, and it is set at the first Advance.
  openSince = app().realNow;
}

// In a level: when it is the player's turn.
void StartedGame::OpenTutorial() {
  if (wanted.tutorial.empty() || !openSince || TheScreens().IsChanging()) return;
  const bool isInLevel = !wanted.level.empty();
  // Waits until the level is being played and its pile holds at least one card.
  if (isInLevel && (TheLevel().state() != GameState::Playing || !TheLevel().pile() ||
                       TheLevel().pile()->pilledCards.empty())) {
    return;
  }
  // Taking the name out empties wanted.tutorial, and the first check above then keeps the tutorial
  // from being shown a second time.
  const std::string name = "tutorials/" + std::exchange(wanted.tutorial, "");
  Manager::Get<TutorialManager>()->Show(App::State<Content>().Get<TutorialObject>(name));
}

void StartedGame::TapWhereDue() {
  // wanted is this object's own copy, so sent taps can be erased from it.
  std::erase_if(wanted.taps, [this](const Options::Tap& tap) {
    if (SecondsOpen() < tap.second) return false;
    // Turns the y of the picture, counted from the top, into that of Input: at a height of 720,
    // 100 becomes 620.
    const Vec2 place(tap.place.x, App::State<Screen>().size.y - tap.place.y);
    Input& input = App::State<Input>();
    input.Push({.kind = InputEvent::Kind::Press, .position = place});
    input.Push({.kind = InputEvent::Kind::Release, .position = place});
    return true;
  });
}
