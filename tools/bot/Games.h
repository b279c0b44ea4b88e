#pragma once

#include <functional>
#include <string>
#include <vector>

#include "levels/LevelInfo.h"

class App;
class BotConfig;

std::vector<std::string> OrderOfLevels();  // that players get
std::vector<std::string> AllLevels();      // that have a file

// Those that somebody has named, or else all. Throws when there is no such level.
std::vector<std::string> ChosenLevels(
    const std::vector<std::string>& named, const std::vector<std::string>& all);

// Calls `play` once for each task, by its number from 0: on all cores, each with a game of its own.
// Throws what one of them has thrown.
void OnAllCores(size_t tasks, const std::function<void(App& app, size_t task)>& play);

// A seed's runs from this one on show how it plays: by earlier ones it was chosen.
constexpr int firstFreshRun = 1000;

// What the bot has to do in a level.
struct Grading {
  std::string level;
  std::vector<int> seeds;
  std::string botConfig = "bot/Hasty";
  std::function<void(BotConfig&)> set;  // more about it
};

// Lets the bot do it, with the level's file and the deal's settings that players get. The result is
// an entry for each length of the talon.
std::vector<LevelInfo> LetBotPlay(App& app, const Grading& grading);
