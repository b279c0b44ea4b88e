#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

class Logger;

// What is fetched from web servers, on a thread of its own: App::State<Transfers>(). A server that
// can't be reached within 10 seconds, or sends next to nothing for as long, has failed.
class Transfers {
 public:
  // One request and what has come of it. While it is under way, another thread works on it: read
  // only what is atomic until it isDone.
  struct Transfer {
    std::string url;
    std::string method = "GET";
    std::string form;                                               // the body of a POST
    std::string contentType = "application/x-www-form-urlencoded";  // of that body
    std::function<void(Transfer&)> whenHere;  // on the other thread, once all has arrived

    std::atomic<float> progress = 0;  // 0 to 1, of what comes back
    std::atomic<bool> isAborted = false;
    std::atomic<bool> isDone = false;

    std::string body;
    std::string error;      // empty when all went well
    long responseCode = 0;  // 0 when no server answered
  };

  Transfers();
  ~Transfers();  // ends all that are under way

  void Start(std::shared_ptr<Transfer> transfer);

 private:
  struct Running;

  void Run();
  void Begin(std::shared_ptr<Transfer> transfer);
  void Finish(Running& running, int result);

  const std::shared_ptr<Logger> logger;
  void* multi;                                    // libcurl's
  std::vector<std::unique_ptr<Running>> running;  // for the thread alone
  std::mutex mutex;
  std::vector<std::shared_ptr<Transfer>> waiting;
  std::atomic<bool> closing = false;
  std::thread thread;
};
