#pragma once

#include <string>
#include <vector>

#include "engine/Content.h"

enum class GameInitType;

// The addresses of all servers: content/assets/ServerURL.json.
class ServerURL : public Asset {
  COMPONENT(ServerURL, Asset)

 public:
  static const ServerURL& Get();

  // Web servers
  std::string GetProductionServerURL() const { return productionServer; }
  std::string GetDevServerURL(const std::string& suffix) const;
  std::string GetVeskProductionServerURL() const { return veskProductionServer; }
  std::string GetVeskDevServerURL() const { return veskDevServer; }

  // Game servers. Those of the network are encrypted, the one on this machine isn't.
  std::string gameServerA, gameServerB, developmentGameServer, localGameServer;
  int gameServerPort = 443, localGameServerPort = 0;
  std::vector<std::string> productionPins, developmentPins;  // see net/transport/CertificatePins.h

  // Where levels, pictures and bundles are fetched, without a slash at its end.
  const std::string& GetContentHost(GameInitType build) const;

 private:
  void Validate() const override;

  std::string productionServer, devServer, veskProductionServer, veskDevServer;
  std::string contentHostA, contentHostB, localContentHost;
};
