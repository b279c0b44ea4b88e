#pragma once

#include <string>
#include <vector>

#include "server/Records.pb.h"

// Who takes part in a group of a competition, and where they stand. Most are rivals whom the server
// plays: they gain points day by day and more in the evening, and end where they were meant to.

struct Standing {
  std::string key;  // "you", or a name with its face: "Petunia@cat"
  int points = 0;
};

records::League NewLeague(const records::LeagueSettings& settings,
    const records::LeagueSettings::Competition& competition, double endsAt);

records::League::Member& MemberOf(records::League& league, int64_t player);

// The best first. Points that never were: `when` may be any time.
std::vector<Standing> Standings(const records::League& league, int64_t player, double when);
int PlaceOfYou(const std::vector<Standing>& standings);  // counts from 1
