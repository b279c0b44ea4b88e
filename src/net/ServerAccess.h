#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <optional>

#include "net/transport/BottleConnection.h"

// How this run of the game reaches its server. Who starts the game with a server of its own, like a
// test, says so here before the first scene is loaded. Otherwise NetworkManager does it: it goes
// to the server that the build is for, on a network thread.
struct ServerAccess {
  std::shared_ptr<NetworkLoop> loop;
  std::optional<Endpoint> server;
  std::function<void(double seconds)> play;  // called each frame: lets the server do what is due
  std::filesystem::path testStoreKey;        // that server's own; empty: beside the player's data
};
