/*
 * Hands a link from a second start to the game that already runs, as one datagram through a Unix
 * socket called "links" in the data folder. The constructor binds the socket there unless another
 * game answers, and the destructor takes it away again. Take is meant to be polled and doesn't
 * wait; Drop is the sender's side and needs no LinkBox of its own.
 */
#include "LinkBox.h"

#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

#include <array>
#include <cstring>
#include <utility>

namespace {

constexpr size_t longestLink = 2000;

std::filesystem::path PlaceIn(const std::filesystem::path& dataFolder) {
  return dataFolder / "links";
}

int MakeSocket() { return ::socket(AF_UNIX, SOCK_DGRAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0); }

// `join` is bind or connect. A folder whose name is too long for such an address has no box.
bool Join(
    int (*join)(int, const sockaddr*, socklen_t), int socket, const std::filesystem::path& place) {
  sockaddr_un address{};
  address.sun_family = AF_UNIX;
  // An equal length is too long already, since strcpy also writes the closing zero.
  if (place.native().size() >= sizeof address.sun_path) return false;
  std::strcpy(address.sun_path, place.c_str());
  return join(socket, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0;
}

}  // namespace

LinkBox::LinkBox(const std::filesystem::path& dataFolder) : place(PlaceIn(dataFolder)) {
  const int other = MakeSocket();
  // A connection succeeds only if a socket is still bound there. A file left behind refuses, which
  // is how the two are told apart before the file is removed.
  const bool isTaken = Join(::connect, other, place);
  close(other);
  // socket stays -1, so Take finds nothing and the destructor leaves the other game's file alone.
  if (isTaken) return;

  std::error_code ignored;
  std::filesystem::create_directories(dataFolder, ignored);
  std::filesystem::remove(place, ignored);  // left by a game that was killed
  socket = MakeSocket();
  if (Join(::bind, socket, place)) return;
  close(std::exchange(socket, -1));
}

LinkBox::~LinkBox() {
  if (socket < 0) return;
  close(socket);
  std::error_code ignored;
  std::filesystem::remove(place, ignored);
}

std::optional<std::string> LinkBox::Take() {
  std::array<char, longestLink> link;
  const ssize_t size = socket < 0 ? -1 : recv(socket, link.data(), link.size(), 0);
  // Covers an empty box, where the non-blocking recv gives -1 at once, and an empty datagram with
  // size 0.
  if (size <= 0) return std::nullopt;
  return std::string(link.data(), size);
}

bool LinkBox::Drop(const std::filesystem::path& dataFolder, const std::string& link) {
  const int sender = MakeSocket();
  const bool isTaken = link.size() <= longestLink && Join(::connect, sender, PlaceIn(dataFolder)) &&
                       send(sender, link.data(), link.size(), 0) >= 0;
  close(sender);
  return isTaken;
}
