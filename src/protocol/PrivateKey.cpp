/*
 * Reads a key from a PEM file and makes the file first if it is missing. A new key is written
 * under a name with the process number, then linked to the final name. The result is read from
 * there even by its maker, so programs that start together agree.
 */
#include "protocol/PrivateKey.h"

#include <fcntl.h>
#include <openssl/pem.h>
#include <unistd.h>

#include <cstdio>
#include <stdexcept>
#include <string>

namespace fs = std::filesystem;

static bool Write(const fs::path& file, evp_pkey_st* key) {
  const int handle = open(file.c_str(), O_WRONLY | O_CREAT | O_TRUNC, S_IRUSR | S_IWUSR);
  FILE* out = handle < 0 ? nullptr : fdopen(handle, "w");
  if (!out) return false;

  // fflush() hands the bytes to the system and fsync() to the disk, both before the file gets its
  // final name.
  const bool isWhole = PEM_write_PrivateKey(out, key, nullptr, nullptr, 0, nullptr, nullptr) == 1 &&
                       std::fflush(out) == 0 && fsync(handle) == 0;
  std::fclose(out);
  return isWhole;
}

PrivateKey LoadPrivateKey(const fs::path& file, const std::function<PrivateKey()>& make) {
  if (!fs::exists(file)) {
    const fs::path aside = file.string() + "." + std::to_string(getpid());
    std::error_code failure;  // another program may have been faster: then its key counts
    // A hard link fails where the name exists; renaming would replace the other's key.
    if (Write(aside, make().get())) fs::create_hard_link(aside, file, failure);
    fs::remove(aside, failure);
  }
  const std::unique_ptr<FILE, int (*)(FILE*)> in(std::fopen(file.c_str(), "r"), std::fclose);
  if (!in) throw std::runtime_error(file.string() + " can't be made");

  PrivateKey key(PEM_read_PrivateKey(in.get(), nullptr, nullptr, nullptr), EVP_PKEY_free);
  if (!key) throw std::runtime_error(file.string() + " holds no key");
  return key;
}
