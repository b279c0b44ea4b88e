/*
 * Decides from the certificates a server shows whether the connection may go on. The constructor
 * brings the pins into one spelling, so that Accept() can compare plain strings. Accept() looks at
 * the server's own key first; failing that, it verifies the chain a second time, against a store
 * in which pinned certificates count as roots beside the system's.
 */
#include "net/transport/CertificatePins.h"

#include <openssl/ssl.h>
#include <openssl/x509v3.h>

#include <algorithm>
#include <cctype>
#include <memory>
#include <stdexcept>

#include "protocol/KeyPin.h"

CertificatePins::CertificatePins(const std::vector<std::string>& digests) : pins(digests) {
  for (std::string& pin : pins) {
    // Lower case comes before the check: 64 digits with "AB" among them pass as "ab", 63 throw.
    for (char& digit : pin) digit = static_cast<char>(std::tolower(digit));
    if (pin.size() != 64 || pin.find_first_not_of("0123456789abcdef") != std::string::npos)
      throw std::invalid_argument("invalid certificate pin size");
  }
}

bool CertificatePins::Accept(x509_store_ctx_st* shown, const std::string& host) const {
  const auto isPinned = [this](const X509* certificate) {
    return std::ranges::find(pins, KeyPin(*certificate)) != pins.end();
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
  // Lets a chain end at a pinned intermediate; otherwise it would have to reach a self-signed
  // root.
  if (!pins.empty())
    X509_VERIFY_PARAM_set_flags(rules, X509_V_FLAG_PARTIAL_CHAIN | X509_V_FLAG_NO_CHECK_TIME);
  if (X509_verify_cert(check.get()) != 1) return false;
  if (pins.empty()) return true;

  // The system's roots are in the store too, so a chain can verify without touching a pin.
  const STACK_OF(X509)* chain = X509_STORE_CTX_get0_chain(check.get());
  for (int i = 0; i < sk_X509_num(chain); ++i)
    if (isPinned(sk_X509_value(chain, i))) return true;
  return false;
}
