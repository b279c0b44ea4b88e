#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <future>
#include <memory>
#include <string>

namespace httplib {
class Server;
}

// Levels, pictures and bundles by HTTP, on this machine only. The game asks for a level as
// /Levels/Levels7/NAME.txt, whatever the version it gets content/levels/NAME.json, and for a bundle
// as /FOLDER7/NAME. Everything else lies as the game asks for it, in content/host/ or, when it had
// to be drawn, beside the bundles.
//
// It also stands in for a partner's web site: below /s3/ is a survey.
class ContentHost {
 public:
  // Whoever has taken the survey is named as the game named him. Called by another thread.
  using OnSurveyTaken = std::function<void(const std::string& playerId)>;

  ContentHost(const std::filesystem::path& contentFolder,
      const std::filesystem::path& bundlesFolder, uint16_t port,  // 0: any free port
      OnSurveyTaken onSurveyTaken = {});
  ~ContentHost();

  uint16_t Port() const { return port; }

 private:
  std::unique_ptr<httplib::Server> server;
  uint16_t port;
  std::future<void> listening;  // its end waits for that thread
};
