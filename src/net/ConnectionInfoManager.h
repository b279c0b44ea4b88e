#pragma once

#include <string>

#include "framework/Manager.h"

class ServerURL;

// What a build is for.
enum class GameInitType { Custom, ProductionA, ProductionB, Bot, Development };
NAMES(GameInitType, Custom, ProductionA, ProductionB, Bot, Development)

// Says which servers the game talks to. It is the first of all managers, since its start sets the
// switches of ProductionSettings that others read.
class ConnectionInfoManager : public Manager {
  COMPONENT(ConnectionInfoManager, Manager)

 public:
  void Init() override;

  // In a custom build, who reads a switch of ProductionSettings takes its own value from content
  // instead.
  bool IsGameCustom() const { return gameInitType == GameInitType::Custom; }

  std::string homeURL() const;  // where web requests go: it depends on debug or release
  std::string crosspromoUrl() const;
  static std::string HttpToHttps(std::string url);
  void Ping(Callback<bool> onPing) const;  // whether the web server at homeURL answers

  GameInitType gameInitType = GameInitType::Custom;
  std::string buildName;                // shown in debug builds
  std::string gameName;                 // as web requests name the game
  std::string devServerSuffix = "dev";  // which of the development web servers
};
