/*
 * Reduces UTF-8 text to ASCII, then gives its MD5 digest in lowercase hex.
 */
#include "library/Hash.h"

#include <fmt/format.h>
#include <openssl/evp.h>

#include <algorithm>

std::string Hash::CalculateMD5Hash(const std::string& input) {
  std::string letters;
  for (const char byte : input) {
    // Bytes of the form 10xxxxxx are skipped, so a two-byte letter leaves one mark.
    const bool continuesLetter = (byte & 0xC0) == 0x80;
    if (!continuesLetter) letters += byte & 0x80 ? '?' : byte;
  }
  unsigned char digest[16];
  EVP_Digest(letters.data(), letters.size(), digest, nullptr, EVP_md5(), nullptr);
  return fmt::format("{:02x}", fmt::join(digest, ""));
}
