#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <thread>
#include <utility>
#include <vector>

namespace asio {
class io_context;
}

// The thread on which all sockets live. It never touches an object of the game: what it has for
// the game waits in queues. It must outlive whatever uses it.
class NetworkLoop {
 public:
  using Milliseconds = std::chrono::milliseconds;
  using Work = std::function<void()>;
  // All addresses of a host name; may take its time and may throw.
  using FindAddresses = std::function<std::vector<std::string>(const std::string& host)>;

  NetworkLoop();   // with a thread of its own
  ~NetworkLoop();  // grants what is being written one more second

  // For tests: nothing happens outside RunReady(), and time is what `now` says.
  explicit NetworkLoop(std::function<Milliseconds()> now, FindAddresses findAddresses = {});
  bool RunReady();  // false when there was nothing to do

  void Post(Work work);  // from any thread, done in order

  // Everything below is for work that runs on the loop.

  // A call that is still to come. Whoever lets go of it is never called.
  class Timer {
   public:
    Timer() = default;
    Timer(Timer&& other) noexcept { *this = std::move(other); }
    Timer& operator=(Timer&& other) noexcept;
    ~Timer() { Cancel(); }
    void Cancel();

   private:
    friend NetworkLoop;
    NetworkLoop* loop = nullptr;
    std::pair<Milliseconds, int64_t> key;
  };
  Timer After(Milliseconds delay, Work work);

  // Looks a name up without holding up the loop. No addresses: `error` says why.
  using Found = std::function<void(std::vector<std::string> addresses, std::string error)>;
  void Resolve(const std::string& host, Found found);

  asio::io_context& Context() { return *context; }

 private:
  struct Door;  // for name look-ups, which can't be stopped and may come back too late

  void Run();
  bool RunDueTimers();

  std::function<Milliseconds()> now;
  FindAddresses findAddresses;
  std::map<std::pair<Milliseconds, int64_t>, Work> timers;  // by time, then in order of asking
  int64_t timersMade = 0;
  std::unique_ptr<asio::io_context> context;
  std::shared_ptr<Door> door;
  bool closing = false;
  std::thread thread;
};
