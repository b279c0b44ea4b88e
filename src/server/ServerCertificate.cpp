#include "server/ServerCertificate.h"

#include <openssl/evp.h>
#include <openssl/pem.h>
#include <openssl/x509.h>

#include <filesystem>
#include <fstream>
#include <memory>
#include <sstream>
#include <stdexcept>

#include "protocol/KeyPin.h"

namespace {

using Key = std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)>;
using Certificate = std::unique_ptr<X509, decltype(&X509_free)>;
using Memory = std::unique_ptr<BIO, decltype(&BIO_free)>;

std::string TakeText(const Memory& memory) {
  char* text = nullptr;
  const long size = BIO_get_mem_data(memory.get(), &text);
  return std::string(text, size);
}

std::string ReadAll(const std::filesystem::path& path) {
  std::ostringstream text;
  text << std::ifstream(path).rdbuf();
  return text.str();
}

void WriteSecret(const std::filesystem::path& path, const std::string& text) {
  std::ofstream(path).close();
  std::filesystem::permissions(
      path, std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);
  if (!(std::ofstream(path) << text).flush())
    throw std::runtime_error("The server's key can't be written to " + path.string());
}

}  // namespace

ServerCertificate ServerCertificate::Make() {
  const Key key(EVP_EC_gen("P-256"), EVP_PKEY_free);
  const Certificate certificate(X509_new(), X509_free);
  X509_set_version(certificate.get(), X509_VERSION_3);
  ASN1_INTEGER_set(X509_get_serialNumber(certificate.get()), 1);
  constexpr long tenYears = 3650L * 24 * 60 * 60;
  X509_gmtime_adj(X509_getm_notBefore(certificate.get()), 0);
  X509_gmtime_adj(X509_getm_notAfter(certificate.get()), tenYears);
  X509_set_pubkey(certificate.get(), key.get());

  X509_NAME* name = X509_get_subject_name(certificate.get());
  const auto* host = reinterpret_cast<const unsigned char*>("localhost");
  X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, host, -1, -1, 0);
  X509_set_issuer_name(certificate.get(), name);
  if (!X509_sign(certificate.get(), key.get(), EVP_sha256()))
    throw std::runtime_error("The server's certificate can't be made");

  const Memory certificateText(BIO_new(BIO_s_mem()), BIO_free);
  PEM_write_bio_X509(certificateText.get(), certificate.get());
  const Memory keyText(BIO_new(BIO_s_mem()), BIO_free);
  PEM_write_bio_PrivateKey(keyText.get(), key.get(), nullptr, nullptr, 0, nullptr, nullptr);

  ServerCertificate made;
  made.certificate = TakeText(certificateText);
  made.privateKey = TakeText(keyText);
  return made;
}

ServerCertificate ServerCertificate::Load(const std::string& folder) {
  const std::filesystem::path keyFile = std::filesystem::path(folder) / "server-key.pem";
  const std::filesystem::path certificateFile = std::filesystem::path(folder) / "server.pem";
  if (!std::filesystem::exists(keyFile) || !std::filesystem::exists(certificateFile)) {
    const ServerCertificate made = Make();
    WriteSecret(keyFile, made.privateKey);
    WriteSecret(certificateFile, made.certificate);
  }

  ServerCertificate kept;
  kept.certificate = ReadAll(certificateFile);
  kept.privateKey = ReadAll(keyFile);
  return kept;
}

void ServerCertificate::Use(asio::ssl::context& tls) const {
  tls.use_certificate_chain(asio::buffer(certificate));
  tls.use_private_key(asio::buffer(privateKey), asio::ssl::context::pem);
}

std::string ServerCertificate::Pin() const {
  const Memory text(BIO_new_mem_buf(certificate.data(), certificate.size()), BIO_free);
  const Certificate parsed(PEM_read_bio_X509(text.get(), nullptr, nullptr, nullptr), X509_free);
  if (!parsed) throw std::runtime_error("The server's certificate can't be read");

  return KeyPin(*parsed);
}
