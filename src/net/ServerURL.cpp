/*
 * Gives out the server addresses of the ServerURL asset, filling in the suffix of a development
 * server or choosing the content host by build. Validate states what the addresses must look like,
 * and GetDevServerURL relies on it.
 */
#include "net/ServerURL.h"

#include <stdexcept>

#include "engine/App.h"
#include "net/ConnectionInfoManager.h"

DESCRIBE(ServerURL, productionServer, devServer, veskProductionServer, veskDevServer, gameServerA,
    gameServerB, developmentGameServer, localGameServer, gameServerPort, localGameServerPort,
    productionPins, developmentPins, contentHostA, contentHostB, localContentHost)

namespace {

constexpr std::string_view suffixPlace = "{0}";

}  // namespace

const ServerURL& ServerURL::Get() { return App::State<Content>().Get<ServerURL>("ServerURL"); }

std::string ServerURL::GetDevServerURL(const std::string& suffix) const {
  std::string url = devServer;
  // Only the first {0} is replaced: "a{0}b/" with suffix "7" gives "a7b/". Without a {0}, replace
  // would throw out_of_range, which is why Validate insists on it.
  return url.replace(url.find(suffixPlace), suffixPlace.size(), suffix);
}

const std::string& ServerURL::GetContentHost(GameInitType build) const {
  if (build == GameInitType::Custom) return localContentHost;
  // Each build other than Custom and ProductionA gets host B.
  return build == GameInitType::ProductionA ? contentHostA : contentHostB;
}

void ServerURL::Validate() const {
  if (devServer.find(suffixPlace) == std::string::npos) {
    throw std::runtime_error("devServer needs {0}, the place of the server's suffix");
  }
  for (const std::string& url : {productionServer, devServer}) {
    if (!url.ends_with('/')) throw std::runtime_error(url + " must end with a slash");
  }
}
