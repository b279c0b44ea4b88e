#include "net/transport/CertificatePins.h"

#include <openssl/evp.h>
#include <openssl/ssl.h>
#include <openssl/x509v3.h>

#include <algorithm>
#include <memory>
#include <stdexcept>

namespace {

constexpr size_t pinSize = 32;

std::string KeyDigest(const X509& certificate) {
  const ASN1_BIT_STRING* key = X509_get0_pubkey_bitstr(&certificate);
  unsigned char digest[EVP_MAX_MD_SIZE];
  unsigned size = 0;
  EVP_Digest(
      ASN1_STRING_get0_data(key), ASN1_STRING_length(key), digest, &size, EVP_sha256(), nullptr);
  return std::string(digest, digest + size);
}

}  // namespace

CertificatePins::CertificatePins(const std::vector<std::string>& digests) {
  for (const std::string& digest : digests) {
    unsigned char pin[pinSize];
    size_t size = 0;
    if (!OPENSSL_hexstr2buf_ex(pin, pinSize, &size, digest.c_str(), '\0') || size != pinSize)
      throw std::invalid_argument("invalid certificate pin size");
    pins.emplace_back(pin, pin + pinSize);
  }
}

bool CertificatePins::Accept(x509_store_ctx_st* shown, const std::string& host) const {
  const auto isPinned = [this](const X509* certificate) {
    return std::ranges::find(pins, KeyDigest(*certificate)) != pins.end();
  };
  X509* own = X509_STORE_CTX_get0_cert(shown);
  if (!own) return false;
  if (isPinned(own)) return true;

  const std::unique_ptr<X509_STORE, decltype(&X509_STORE_free)> trusted(
      X509_STORE_new(), X509_STORE_free);
  X509_STORE_set_default_paths(trusted.get());

  // Only a signature says that a certificate belongs to the server: anybody can show a copy.
  STACK_OF(X509)* others = X509_STORE_CTX_get0_untrusted(shown);
  for (int i = 0; i < sk_X509_num(others); ++i) {
    X509* other = sk_X509_value(others, i);
    if (isPinned(other)) X509_STORE_add_cert(trusted.get(), other);
  }

  const std::unique_ptr<X509_STORE_CTX, decltype(&X509_STORE_CTX_free)> check(
      X509_STORE_CTX_new(), X509_STORE_CTX_free);
  X509_STORE_CTX_init(check.get(), trusted.get(), own, others);
  X509_STORE_CTX_set_default(check.get(), "ssl_server");
  X509_VERIFY_PARAM* rules = X509_STORE_CTX_get0_param(check.get());
  if (!X509_VERIFY_PARAM_set1_ip_asc(rules, host.c_str()))
    X509_VERIFY_PARAM_set1_host(rules, host.c_str(), host.size());
  if (!pins.empty())
    X509_VERIFY_PARAM_set_flags(rules, X509_V_FLAG_PARTIAL_CHAIN | X509_V_FLAG_NO_CHECK_TIME);
  if (X509_verify_cert(check.get()) != 1) return false;
  if (pins.empty()) return true;

  const STACK_OF(X509)* chain = X509_STORE_CTX_get0_chain(check.get());
  for (int i = 0; i < sk_X509_num(chain); ++i)
    if (isPinned(sk_X509_value(chain, i))) return true;
  return false;
}
