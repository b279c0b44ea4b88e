#pragma once

#include <string>

class GameServer;

// What a developer can type while the server runs. Returns what there is to say about it.
//
//   push 1 SurveyToDisplay {"name": "flowers", "options": ["rose", "tulip"]}
//   clock 86400
//
// The first says any message to a player, the second sets the server's clock forward, in seconds.
std::string RunCommand(GameServer& server, double& clockAhead, const std::string& line);
