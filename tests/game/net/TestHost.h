#pragma once

#include <httplib.h>

#include <map>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

// A content host that has what a test gives it, and remembers what it was asked for.
class TestHost {
 public:
  TestHost() {
    // A form arrives only after the routing, a page is asked for before it.
    server.set_pre_routing_handler(
        [this](const httplib::Request& request, httplib::Response& reply) {
          if (request.method == "POST") return httplib::Server::HandlerResponse::Unhandled;
          Answer(request, reply);
          return httplib::Server::HandlerResponse::Handled;
        });
    server.Post("/.*", [this](const auto& request, auto& reply) { Answer(request, reply); });
    port = server.bind_to_any_port("127.0.0.1");
    thread = std::thread([this] { server.listen_after_bind(); });
  }
  ~TestHost() {
    server.stop();
    thread.join();
  }

  std::string Url() const { return "http://127.0.0.1:" + std::to_string(port); }

  void Put(const std::string& path, std::string bytes) {
    const std::lock_guard lock(mutex);
    files[path] = std::move(bytes);
  }

  std::vector<std::string> TakeForms() {  // "path name=value&…", in their order
    const std::lock_guard lock(mutex);
    return std::exchange(forms, {});
  }

  std::vector<std::string> TakeRequests() {  // in alphabetical order: they come at once
    const std::lock_guard lock(mutex);
    std::ranges::sort(requests);
    return std::exchange(requests, {});
  }

 private:
  void Answer(const httplib::Request& request, httplib::Response& reply) {
    const std::lock_guard lock(mutex);
    requests.push_back(request.path);
    if (request.method == "POST") {
      forms.push_back(request.path + " " + httplib::detail::decode_url(request.body, true));
    }
    const auto file = files.find(request.path);
    reply.status = file == files.end() ? 404 : 200;
    if (file != files.end()) reply.set_content(file->second, "application/octet-stream");
  }

  httplib::Server server;
  int port = 0;
  std::mutex mutex;
  std::map<std::string, std::string> files;
  std::vector<std::string> requests, forms;
  std::thread thread;
};
