#pragma once

#include <filesystem>
#include <optional>
#include <string>

// Where a running game takes links from a second start. It lies in the player's data folder.
class LinkBox {
 public:
  explicit LinkBox(
      const std::filesystem::path& dataFolder);  // a game that has one already keeps it
  ~LinkBox();
  LinkBox(const LinkBox&) = delete;

  std::optional<std::string> Take();

  static bool Drop(
      const std::filesystem::path& dataFolder, const std::string& link);  // no: no game

 private:
  const std::filesystem::path place;
  int socket = -1;
};
