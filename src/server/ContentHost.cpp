#include "server/ContentHost.h"

#include <httplib.h>

#include <fstream>
#include <sstream>
#include <stdexcept>

ContentHost::ContentHost(const std::filesystem::path& contentFolder, uint16_t wantedPort)
    : server(std::make_unique<httplib::Server>()), port(wantedPort) {
  const auto sendLevel = [contentFolder](
                             const httplib::Request& request, httplib::Response& reply) {
    std::ifstream level(contentFolder / "levels" / (request.matches[1].str() + ".json"));
    if (!level) {
      reply.status = 404;
      return;
    }
    std::ostringstream text;
    text << level.rdbuf();
    reply.set_content(text.str(), "text/plain");
  };
  server->Get(R"(/Levels/Levels\d+/([\w-]+)\.txt)", sendLevel);
  server->set_mount_point("/", (contentFolder / "host").string());  // never leaves that folder

  const char* thisMachine = "127.0.0.1";
  if (port == 0) {
    port = static_cast<uint16_t>(server->bind_to_any_port(thisMachine));
  } else if (!server->bind_to_port(thisMachine, port)) {
    throw std::runtime_error("The content host can't have port " + std::to_string(port));
  }
  thread = std::thread([this] { server->listen_after_bind(); });
}

ContentHost::~ContentHost() {
  server->stop();
  thread.join();
}
