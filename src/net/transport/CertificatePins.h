#pragma once

#include <string>
#include <vector>

struct x509_store_ctx_st;

// How the client knows its server: by the server's public key, see protocol/KeyPin.h.
class CertificatePins {
 public:
  CertificatePins() = default;  // none: the system's own certificates decide
  explicit CertificatePins(const std::vector<std::string>& digests);  // throws on another size

  // Whether a server may go on that shows these certificates. With pins it must hold a pinned key
  // itself or be signed, for this host, by somebody who does. How old its certificate is, or who
  // signed that one, doesn't matter then.
  bool Accept(x509_store_ctx_st* shown, const std::string& host) const;

 private:
  std::vector<std::string> pins;
};
