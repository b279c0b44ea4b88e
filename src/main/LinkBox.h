#pragma once

#include <filesystem>
#include <optional>
#include <string>

// Where a running game takes links from a second start. It lies in the player's data folder.
class LinkBox {
 public:
  // A game that has one there already keeps it.
  explicit LinkBox(const std::filesystem::path& dataFolder);
  ~LinkBox();
  LinkBox(const LinkBox&) = delete;

  std::optional<std::string> Take();

  // False when no game runs there.
  static bool Drop(const std::filesystem::path& dataFolder, const std::string& link);

 private:
  const std::filesystem::path place;
  int socket = -1;
};
