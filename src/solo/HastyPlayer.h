#pragma once

#include <string>

#include "game/MinigameManager.h"

class App;

// Opens a level for the bot, and has it play single games: for tests and tools.
class HastyPlayer {
 public:
  HastyPlayer(App& app, const std::string& levelName);  // in the garden, or in another level

  void StartAgain(int seed);
  bool PlayToEnd(int run = 0);  // within the call; true for a win. See SolitaireBot::PlayGame.

  // How it plays: "bot/Hasty" takes any card that fits, "bot/Careful" looks ahead.
  void PlayLike(const std::string& botConfig);

  MinigameManager& game;

 private:
  int gamesPlayed = 0;
};
