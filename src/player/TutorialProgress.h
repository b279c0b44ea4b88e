#pragma once

#include "engine/Ref.h"

class State;

// How far the player is with the tutorials: the card game asks it, the tutorials keep it up to
// date.
struct TutorialProgress {
  bool isTeaching = false;  // there are tutorials, and they are switched on
  bool isFinished = true;   // the player has had them all
  Ref<State> nextHost;      // the screen over which one is about to open: it stays until then

  // Set before the game opens: nobody is there to be taught, but a bot, a test or a photographer.
  bool isSwitchedOff = false;
};
