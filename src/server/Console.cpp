/*
 * Turns a typed line into one action on the running server, and the outcome into a line of text.
 * RunCommand takes the first word and leaves the stream right behind it, where each handler reads
 * its own arguments. Bad input comes back as a handler's reply or as a runtime_error, whose text
 * RunCommand returns. An unknown word gets the list of commands.
 */
#include "server/Console.h"

#include <fstream>
#include <iterator>
#include <nlohmann/json.hpp>
#include <sstream>
#include <stdexcept>

#include "server/GameServer.h"
#include "server/subjects/Gifts.h"
#include "server/subjects/SignIn.h"

namespace {

std::string PushMessage(GameServer& server, std::istream& arguments) {
  int64_t playerId = 0;
  std::string name;
  std::string json;
  arguments >> playerId >> name;
  // The rest of the line with all its spaces is the JSON; without it the message has no fields
  // set.
  std::getline(arguments, json);

  const auto message = ReadMessage(name, json.empty() ? "{}" : json);
  if (!server.Push(playerId, *message))
    return "Player " + std::to_string(playerId) + " hasn't logged in";
  return "Sent " + TextForLog(*message);
}

std::string GiveGift(GameServer& server, std::istream& arguments) {
  int64_t playerId = 0;
  std::string json;
  arguments >> playerId;
  std::getline(arguments, json);

  // Read before the turn begins, so that bad JSON fails before anything happens to the player.
  const auto gift = ReadMessage("CompensationNotification", json);
  server.LetHappen(playerId, [&](Turn& turn) {
    Give(turn, dynamic_cast<const messages::CompensationNotification&>(*gift));
  });
  return "Given: " + TextForLog(*gift);
}

std::string AddIdentity(GameServer& server, std::istream& arguments) {
  int64_t playerId = 0;
  std::string id;
  if (!(arguments >> playerId >> id)) return "For which player, and by which name?";

  std::string code;
  // The code is used right below, so LetHappen has to run the function before it returns.
  server.LetHappen(playerId, [&](Turn& turn) { code = MakeIdentity(turn, id); });
  const std::vector<std::string> invitedBy{std::istream_iterator<std::string>(arguments), {}};
  const nlohmann::json identity = {{"id", id}, {"code", code}, {"invitedBy", invitedBy}};
  // Writes over the file, which therefore holds the latest identity alone.
  std::ofstream(server.DataFolder() / "identity.json") << identity.dump(2) << "\n";
  return id + " signs in with " + code;
}

std::string SetClock(GameServer& server, double& clockAhead, std::istream& arguments) {
  double seconds = 0;
  if (!(arguments >> seconds)) return "By how many seconds?";

  // Adds to what was set before: 3600 twice makes 7200. The server is then told at once, so that
  // it needn't wait for its next regular call.
  clockAhead += seconds;
  server.TimeHasPassed();
  return "The clock is " + std::to_string(static_cast<int64_t>(clockAhead)) + " seconds ahead";
}

}  // namespace

std::string RunCommand(GameServer& server, double& clockAhead, const std::string& line) {
  std::istringstream words(line);
  std::string command;
  words >> command;
  if (command.empty()) return "";
  try {
    if (command == "gift") return GiveGift(server, words);
    if (command == "identity") return AddIdentity(server, words);
    if (command == "push") return PushMessage(server, words);
    if (command == "clock") return SetClock(server, clockAhead, words);
  } catch (const std::runtime_error& error) {
    return error.what();
  }
  return "Commands: gift PLAYER {JSON}, identity PLAYER NAME [FRIEND…], "
         "push PLAYER MESSAGE {JSON}, clock SECONDS";
}
