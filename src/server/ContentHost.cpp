/*
 * Answers HTTP requests out of two folders, on a thread of its own. The constructor sets up the
 * routes, then takes the port, and only then starts to listen, so a port that is taken throws to
 * the caller and Port() is right from the start. The route handlers hold copies of the paths and
 * the function they need and touch nothing of the object.
 */
#include "server/ContentHost.h"

#include <httplib.h>

#include <fstream>
#include <sstream>
#include <stdexcept>

namespace {

// The file that a request names, whose name can't lead anywhere else.
void Send(const std::filesystem::path& path, const char* type, httplib::Response& reply) {
  std::ifstream file(path, std::ios::binary);
  std::ostringstream bytes;
  // Inserting a file without a single byte sets the failbit, so an empty file gets 404 like a
  // missing one.
  if (file && bytes << file.rdbuf()) {
    reply.set_content(bytes.str(), type);
  } else {
    reply.status = 404;
  }
}

}  // namespace

ContentHost::ContentHost(const std::filesystem::path& contentFolder,
    const std::filesystem::path& bundlesFolder, uint16_t wantedPort, OnSurveyTaken onSurveyTaken)
    : server(std::make_unique<httplib::Server>()), port(wantedPort) {
  server->Get(R"(/Levels/Levels\d+/([\w-]+)\.txt)",
      [folder = contentFolder / "levels"](const auto& request, auto& reply) {
        Send(folder / (request.matches[1].str() + ".json"), "text/plain", reply);
      });
  server->Get(R"(/s3/.+)", [page = contentFolder / "host/survey.html"](
                               const auto&, auto& reply) { Send(page, "text/html", reply); });
  server->Post(R"(/s3/.+)", [onSurveyTaken](const auto& request, auto&) {
    if (onSurveyTaken) onSurveyTaken(request.get_param_value("playerid"));
  });
  // The folder in front doesn't matter: /a/rose and /a/b/rose both give the bundle "rose". This
  // pattern would fit paths below /s3/ as well, so it has to be added after theirs: the first that
  // fits answers.
  server->Get(R"(/.+/([\w -]+))", [bundlesFolder](const auto& request, auto& reply) {
    Send(bundlesFolder / request.matches[1].str(), "application/octet-stream", reply);
  });
  for (const auto& folder : {contentFolder / "host", bundlesFolder}) {
    server->set_mount_point("/", folder.string());  // never leaves that folder
  }

  const char* thisMachine = "127.0.0.1";
  if (port == 0) {
    port = static_cast<uint16_t>(server->bind_to_any_port(thisMachine));
  } else if (!server->bind_to_port(thisMachine, port)) {
    throw std::runtime_error("The content host can't have port " + std::to_string(port));
  }
  listening = std::async(std::launch::async, [this] { server->listen_after_bind(); });
}

ContentHost::~ContentHost() {
  // To stop has no effect before it has begun, and then it would listen for ever.
  constexpr auto moment = std::chrono::milliseconds(1);
  while (!server->is_running() && listening.wait_for(moment) != std::future_status::ready) continue;
  server->stop();
}
