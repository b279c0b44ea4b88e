#include "server/ServerCertificate.h"

#include <openssl/evp.h>
#include <openssl/ssl.h>
#include <openssl/x509.h>

#include <stdexcept>
#include <utility>

#include "protocol/KeyPin.h"

static PrivateKey NewKey() { return {EVP_EC_gen("P-256"), EVP_PKEY_free}; }

ServerCertificate::ServerCertificate(PrivateKey ownKey)
    : key(std::move(ownKey)), certificate(X509_new(), X509_free) {
  X509* made = certificate.get();
  X509_set_version(made, X509_VERSION_3);
  ASN1_INTEGER_set(X509_get_serialNumber(made), 1);
  constexpr long tenYears = 3650L * 24 * 60 * 60;
  X509_gmtime_adj(X509_getm_notBefore(made), 0);
  X509_gmtime_adj(X509_getm_notAfter(made), tenYears);
  X509_set_pubkey(made, key.get());

  X509_NAME* name = X509_get_subject_name(made);
  const auto* host = reinterpret_cast<const unsigned char*>("localhost");
  X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, host, -1, -1, 0);
  X509_set_issuer_name(made, name);
  if (!X509_sign(made, key.get(), EVP_sha256()))
    throw std::runtime_error("The server's certificate can't be made");
}

ServerCertificate ServerCertificate::Make() { return ServerCertificate(NewKey()); }

ServerCertificate ServerCertificate::Load(const std::filesystem::path& folder) {
  return ServerCertificate(LoadPrivateKey(folder / "server-key.pem", NewKey));
}

void ServerCertificate::Use(asio::ssl::context& tls) const {
  SSL_CTX_use_certificate(tls.native_handle(), certificate.get());
  SSL_CTX_use_PrivateKey(tls.native_handle(), key.get());
}

std::string ServerCertificate::Pin() const { return KeyPin(*certificate); }
