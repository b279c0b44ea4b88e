#pragma once

#include <asio/ssl/context.hpp>
#include <filesystem>
#include <memory>
#include <string>

#include "protocol/PrivateKey.h"

struct x509_st;

// Who the server is, on its encrypted port. Clients know it by the pin of its key, so it is signed
// by nobody, and made anew at each start.
class ServerCertificate {
 public:
  static ServerCertificate Make();

  // For the key that is kept in `folder`; made there when there is none yet.
  static ServerCertificate Load(const std::filesystem::path& folder);

  void Use(asio::ssl::context& tls) const;
  std::string Pin() const;  // what a client's configuration says, see CertificatePins.h

  PrivateKey key;
  std::shared_ptr<x509_st> certificate;

 private:
  explicit ServerCertificate(PrivateKey key);
};
