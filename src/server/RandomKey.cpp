#include "server/RandomKey.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include <stdexcept>
#include <vector>

#include "protocol/HexDigits.h"

std::string RandomKey(int bits) {
  std::vector<unsigned char> bytes(bits / 8);
  if (RAND_bytes(bytes.data(), static_cast<int>(bytes.size())) != 1)
    throw std::runtime_error("This machine has no random numbers for a key");
  return HexDigits(bytes);
}

std::string Digest(const std::string& text) {
  unsigned char digest[32];
  EVP_Digest(text.data(), text.size(), digest, nullptr, EVP_sha256(), nullptr);
  return std::string(digest, digest + sizeof digest);
}
