#pragma once

#include <asio/ssl/context.hpp>
#include <string>

// Who the server is, on its encrypted port. Clients know it by its pin, so it is signed by nobody.
class ServerCertificate {
 public:
  static ServerCertificate Make();

  // The one kept in `folder`; made there when there is none yet.
  static ServerCertificate Load(const std::string& folder);

  void Use(asio::ssl::context& tls) const;
  std::string Pin() const;  // what a client's configuration says, see CertificatePins.h

  std::string certificate;  // both as PEM
  std::string privateKey;
};
