#pragma once

#include <string>

#include "engine/Ref.h"

class StarsPanel;

// What the card game has to know of leagues: it asks, LeaguesManager keeps it up to date.
struct LeagueStanding {
  bool hasOwnLevels = false;   // he is in a league with levels of its own, and plays those
  bool takesPart = false;      // in any league or tournament
  bool isOver = false;         // also when the server has ended it during this level
  bool collectsStars = false;  // those of levels count
  int ownLevel = 0;            // the number of the league's next level
  int trophies = 0;            // that he has collected
  Ref<StarsPanel> panel;       // the garden's counter of them, while there is one
  std::string difficulties;    // of the league's own levels: "2_3"
};
