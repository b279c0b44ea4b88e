#pragma once

#include <string>

#include "framework/Manager.h"
#include "protocol/MessageTypes.h"
#include "services/IDeeplinkObserver.h"

// A partner's test of personality on the web, which pays its player. The server offers it. The
// partner learns who takes it from the page's address, which only he can read, and leads back into
// the game with a link. Whether it was really taken, the server knows.
class TwelveTraitsManager : public Manager, public IDeeplinkObserver {
  COMPONENT(TwelveTraitsManager, Manager)

 public:
  void Init() override;

  bool IsMatch(const std::string& url) const override { return url.starts_with("solitaire://t12"); }
  void OnDeeplink(const std::string&) override;

  // AES-256 in blocks of their own, filled up as PKCS7 says. The key has 32 characters.
  static std::string Encrypt(const std::string& data, const std::string& key);

 private:
  void OnAvailable(const messages::Traits12Available& offer);
  void OnSurveyFinishedResponse(const messages::Traits12Done& answer);
  std::string Url() const;

  std::string surveySite;
  std::string cipherKey;  // shared with the partner; without one the test isn't offered
};
