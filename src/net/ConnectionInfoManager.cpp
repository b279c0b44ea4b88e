/*
 * Applies the production settings that belong to gameInitType, sets how much is logged, and gives
 * out server addresses with https. A custom build leaves the settings as they are. The addresses
 * are not stored: homeURL and crosspromoUrl ask ServerURL on each call.
 */
#include "net/ConnectionInfoManager.h"

#include "engine/App.h"
#include "engine/Log.h"
#include "framework/BuildKind.h"
#include "framework/DeveloperWarning.h"
#include "net/ProductionSettings.h"
#include "net/ServerURL.h"
#include "net/downloads/SimpleRequestMaker.h"

DESCRIBE(ConnectionInfoManager, gameInitType, buildName, gameName, devServerSuffix)

void ConnectionInfoManager::Init() {
  ProductionSettings& settings = ProductionSettings::Get();
  switch (gameInitType) {
    case GameInitType::Custom: break;
    case GameInitType::ProductionA: settings.SetProductionVariablesA(); break;
    case GameInitType::ProductionB: settings.SetProductionVariablesB(); break;
    case GameInitType::Bot: settings.SetBotVariables(); break;
    case GameInitType::Development: settings.SetDevelopmentVariables(); break;
  }
  if (!isDebugBuild && homeURL().find("devs") != std::string::npos) {
    DeveloperWarning::get()->usesDevsServer = true;
  }
  Logger& logger = *App::Current().logger;
  if (!settings.showLog) logger.SetFilter(LogLevel::Warning);
  // Set last, so a release build logs errors only, whatever showLog says.
  if (!isDebugBuild) logger.SetFilter(LogLevel::Error);
}

std::string ConnectionInfoManager::homeURL() const {
  const ServerURL& servers = ServerURL::Get();
  return HttpToHttps(
      isDebugBuild ? servers.GetDevServerURL(devServerSuffix) : servers.GetProductionServerURL());
}

std::string ConnectionInfoManager::crosspromoUrl() const {
  return HttpToHttps(ServerURL::Get().GetVeskProductionServerURL());
}

std::string ConnectionInfoManager::HttpToHttps(std::string url) {
  // One "https" anywhere leaves the whole text unchanged.
  if (url.find("https") != std::string::npos) return url;
  for (size_t at = 0; (at = url.find("http", at)) != std::string::npos; at += 5) {
    url.insert(at + 4, "s");
  }
  return url;
}

void ConnectionInfoManager::Ping(Callback<bool> onPing) const {
  SimpleRequestMaker::MakeRequest(
      homeURL(), "", {}, [onPing](const WebRequest&) { onPing(true); },
      [onPing](const std::string&) { onPing(false); });
}
