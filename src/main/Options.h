#pragma once

#include <string>
#include <vector>

#include "engine/Math.h"

// What the game was started with; `game --help` explains it.
struct Options {
  bool headless = false;
  double seconds = 0;  // 0: until the player quits
  std::string link;    // "solitaire://…", that has opened the game
  std::string scene;   // empty: the whole game
  std::string level;
  std::string screen;
  std::string dialogue;
  std::string tutorial;
  bool isPlayerNew = false;
  bool reads = false;  // the dialogue, to its end
  std::string bot;     // plays the level, like this configuration; empty: the player does
  int seed = 0;        // of the level's cards; 0: another one each time
  bool drawsFlights = false;
  struct Tap {
    double second;
    Vec2 place;  // from the upper left corner, as on the picture
  };
  std::vector<Tap> taps;
  std::string picture;
  std::vector<double> after;  // seconds
  int width = 1280, height = 720;
};

// Wrong ones are explained, and end the program.
Options ReadOptions(int count, char** arguments);
[[noreturn]] void ExplainAndExit(const std::string& first, int exitCode = 2);
