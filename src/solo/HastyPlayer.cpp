/*
 * Switches the bot on, loads a level and moves the app on until the level is generated. After
 * that, games start again in the same level, each with its own seed.
 */
#include "solo/HastyPlayer.h"

#include <stdexcept>

#include "engine/App.h"
#include "engine/Content.h"
#include "game/LoadLevelState.h"
#include "levels/BotConfig.h"
#include "levels/MinigameBotController.h"
#include "levels/SolitaireBot.h"

HastyPlayer::HastyPlayer(App& app, const std::string& levelName) : game(TheLevel()) {
  // A bot that already has a configuration with levels keeps it.
  if (game.minigameBotController().botConfig->levels.empty()) PlayLike("bot/Hasty");
  game.SetBotEnabled(true);
  // Cleared before loading: if it were still true, the loop below would end at once.
  game.levelGenerated = false;
  LoadLevelState::Play(levelName, game.GetLevelProgress() + 1);
  // Gives up after 60 seconds on the app's clock, about 3600 frames.
  for (const double end = app.now + 60; !game.levelGenerated; app.Advance(1 / 60.0)) {
    if (app.now > end) throw std::runtime_error("Level " + levelName + " doesn't begin");
  }
}

void HastyPlayer::StartAgain(int seed) {
  constexpr int gamesInAFrame = 20;  // what a game leaves is freed when the frame ends
  if (++gamesPlayed % gamesInAFrame == 0) App::Current().Step(0.01);
  // The seed is set before the restart.
  game.minigameBotController().seed = seed;
  game.RestartGameBot();
  game.StartGame();
}

bool HastyPlayer::PlayToEnd(int run) {
  return game.minigameBotController().bot().PlayGame(run).cardsLeftOnBoard == 0;
}

void HastyPlayer::PlayLike(const std::string& botConfig) {
  game.minigameBotController().SetBotConfig(App::State<Content>().Get<BotConfig>(botConfig));
}
