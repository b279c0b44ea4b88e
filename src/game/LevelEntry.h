#pragma once

#include <string>

#include "engine/Action.h"

// The way into a level: the server lets the player in, for a free entry if he has one, else for
// coins. It also says which level it will be, and how its cards are dealt.
struct LevelEntry {
  // `levelNum` counts from 0. Says whether the server has been asked: who isn't logged in may try
  // again. `entered` hears the level's name, which is empty when he can't pay. `failed` is called
  // when the server has no level for him.
  static bool Ask(int levelNum, int levelCost, Callback<const std::string&> entered, Action failed);
};
