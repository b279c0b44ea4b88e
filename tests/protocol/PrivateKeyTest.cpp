#include "protocol/PrivateKey.h"

#include <doctest/doctest.h>
#include <openssl/evp.h>
#include <sys/resource.h>

#include <csignal>

#include "TemporaryFolder.h"

namespace {

PrivateKey NewKey() { return {EVP_PKEY_Q_keygen(nullptr, nullptr, "ED25519"), EVP_PKEY_free}; }

// As long as it lives, no file can grow.
class FullDisk {
 public:
  FullDisk() : former(std::signal(SIGXFSZ, SIG_IGN)) {
    getrlimit(RLIMIT_FSIZE, &room);
    const rlimit none = {0, room.rlim_max};
    setrlimit(RLIMIT_FSIZE, &none);
  }
  ~FullDisk() {
    setrlimit(RLIMIT_FSIZE, &room);
    std::signal(SIGXFSZ, former);
  }

 private:
  void (*former)(int);
  rlimit room{};
};

}  // namespace

// An empty file once stayed behind and counted as the key, so that the server never started again.
TEST_CASE("a key that a full disk has no room for can be made later, and then stays the same") {
  const TemporaryFolder folder;
  {
    const FullDisk disk;
    CHECK_THROWS(LoadPrivateKey(folder.path / "key.pem", NewKey));
  }
  CHECK(std::filesystem::is_empty(folder.path));

  const PrivateKey made = LoadPrivateKey(folder.path / "key.pem", NewKey);
  CHECK(EVP_PKEY_eq(made.get(), LoadPrivateKey(folder.path / "key.pem", NewKey).get()) == 1);
}
