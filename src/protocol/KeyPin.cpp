/*
 * Hashes the public key alone, so a renewed certificate with the same key keeps its pin.
 */
#include "protocol/KeyPin.h"

#include <openssl/evp.h>
#include <openssl/x509.h>

#include "protocol/HexDigits.h"

std::string KeyPin(const x509_st& certificate) {
  const ASN1_BIT_STRING* key = X509_get0_pubkey_bitstr(&certificate);
  unsigned char digest[32];
  EVP_Digest(
      ASN1_STRING_get0_data(key), ASN1_STRING_length(key), digest, nullptr, EVP_sha256(), nullptr);
  return HexDigits(digest);
}
