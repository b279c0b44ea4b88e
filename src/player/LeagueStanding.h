#pragma once

// What the card game has to know of leagues: it asks, LeaguesManager keeps it up to date.
struct LeagueStanding {
  bool hasOwnLevels =
      false;               // the player is in a league that has levels of its own, and plays those
  bool takesPart = false;  // in any league or tournament
};
