#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "protocol/Messages.h"
#include "rules/Settings.h"
#include "server/Records.pb.h"

// What designers have written, as the server needs it.
class GameContent {
 public:
  explicit GameContent(std::filesystem::path folder);

  // Reads everything anew, so that a change shows at the next start of a game. Throws with a
  // sentence that names the file, and leaves all as it was.
  void Reload();

  // Counts from 1, "" after the last one. That is the last for which there is a file: the order may
  // name levels that are still to be drawn.
  std::string LevelName(int number) const;
  std::string Background(int number) const;
  std::string Texts(const std::string& language) const;  // English where there are none

  rules::Settings model;
  messages::ModelResponse modelDocuments;
  records::Settings settings;

 private:
  std::vector<std::string> levels;
  const std::filesystem::path folder;
};
