#pragma once

#include <string>

class GameServer;

// What a developer can type while the server runs. Returns what there is to say about it.
//
//   gift 1 {"coins": 300, "boosters": [{"boosterId": "UNDO", "cnt": 2}], "msg": "Sorry!"}
//   push 1 SurveyToDisplay {"name": "flowers", "options": ["rose", "tulip"]}
//   identity 1 rose
//   clock 86400
//
// The first gives something to a player, who may be away. The second says any message to one who
// is there, and books nothing. The third makes up somebody called "rose" whom other services know,
// and prints the code to sign in with; developers' games find both in identity.json, in the
// server's data folder. Names behind hers are friends who have invited her. The last sets the
// server's clock forward, in seconds.
std::string RunCommand(GameServer& server, double& clockAhead, const std::string& line);
