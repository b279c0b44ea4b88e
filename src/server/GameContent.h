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
  explicit GameContent(const std::filesystem::path& folder);

  // Reads everything anew if something has changed, so that it shows at the next start of a game.
  // Throws with a sentence that names the file, and leaves all as it was.
  void Reload();

  // Counts from 1, "" after the last one. That is the last for which there is a file: the order may
  // name levels that are still to be drawn.
  std::string LevelName(int number) const;
  int LevelCount() const { return static_cast<int>(levels.size()); }
  std::string Background(int number) const;
  messages::AdHocConfig Deal(int levelsWon) const;  // how a level's cards are dealt
  std::string Texts(const std::string& language) const;  // English where there are none

  rules::Settings model;
  messages::ModelResponse modelDocuments;
  records::Settings settings;

 private:
  std::filesystem::file_time_type LastChange() const;

  std::vector<std::string> levels;
  std::string deal;  // content/deal.json
  std::filesystem::path folder;
  std::filesystem::file_time_type readAt;  // when the newest of the files read was written
};
