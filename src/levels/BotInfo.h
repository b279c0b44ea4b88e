#pragma once

#include <string>
#include <vector>

// What a game that the bot has played left behind.
struct BotInfo {
  int seed = 0;
  int cardsLeftOnBoard = 0;
  int taloonCardsTaken = 0;  // with the one that opens the pile
  int talonCardsLeft = 0;
  std::vector<int> stacks;  // for each open card that is left: how many the shovel would dig there
  int minScissors = 0;      // cuts with the scissors that would clear what is left
  std::string sequence;     // " B" a board card, " T" one of the talon, " (EXTRA_CARD_1)" a reward
  int weedCardsTaken = 0;   // that a weed has brought
  bool isOmitted = false;   // a special piece could never open any more: the files leave it out
};
