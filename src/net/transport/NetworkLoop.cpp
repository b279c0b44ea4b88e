/*
 * Runs one asio context and a sorted map of timers, on a thread of its own or step by step through
 * RunReady(). Each round of Run() waits for a handler until the next timer is due, takes what else
 * is ready, then runs the due timers. The map has no lock, so timers are made and cancelled on the
 * loop only; Post() is the way in from other threads. Name look-ups run on detached threads and
 * return through the Door.
 */
#include "net/transport/NetworkLoop.h"

#include <netdb.h>

#include <algorithm>
#include <asio.hpp>
#include <mutex>
#include <stdexcept>

namespace {

using Milliseconds = NetworkLoop::Milliseconds;

Milliseconds RealTime() {
  return std::chrono::duration_cast<Milliseconds>(
      std::chrono::steady_clock::now().time_since_epoch());
}

std::vector<std::string> AskTheSystem(const std::string& host) {
  addrinfo hints{};
  hints.ai_socktype = SOCK_STREAM;
  addrinfo* found = nullptr;
  if (const int error = getaddrinfo(host.c_str(), nullptr, &hints, &found))
    throw std::runtime_error(host + ": " + gai_strerror(error));

  std::vector<std::string> addresses;
  for (const addrinfo* each = found; each; each = each->ai_next) {
    char text[NI_MAXHOST];
    if (getnameinfo(
            each->ai_addr, each->ai_addrlen, text, sizeof text, nullptr, 0, NI_NUMERICHOST) == 0)
      addresses.push_back(text);
  }
  freeaddrinfo(found);
  return addresses;
}

}  // namespace

// Closed when the loop ends; whoever comes later finds nobody.
struct NetworkLoop::Door {
  std::mutex mutex;
  NetworkLoop* loop = nullptr;
};

NetworkLoop::NetworkLoop() : NetworkLoop(RealTime) {
  // Started in the body, when the other constructor has set all that Run() uses.
  thread = std::thread([this] { Run(); });
}

NetworkLoop::NetworkLoop(std::function<Milliseconds()> now, FindAddresses findAddresses)
    : now(std::move(now)),
      findAddresses(findAddresses ? std::move(findAddresses) : AskTheSystem),
      context(std::make_unique<asio::io_context>(1)),
      door(std::make_shared<Door>()) {
  door->loop = this;
}

NetworkLoop::~NetworkLoop() {
  {
    std::lock_guard lock(door->mutex);
    door->loop = nullptr;
  }
  if (!thread.joinable()) return;

  // Set on the loop itself: that needs no lock and wakes Run() from its wait.
  Post([this] { closing = true; });
  thread.join();
}

void NetworkLoop::Run() {
  auto idle = asio::make_work_guard(*context);
  while (!closing) {
    constexpr Milliseconds longest(60'000);
    // With a timer due at 5000 and now() at 3000 this is 2000; an overdue one gives a negative
    // wait, clamped to 0.
    const Milliseconds wait = timers.empty() ? longest : timers.begin()->first.first - now();
    context->run_one_for(std::clamp(wait, Milliseconds(0), longest));
    context->poll();
    RunDueTimers();
  }

  idle.reset();
  context->run_for(std::chrono::seconds(1));
}

bool NetworkLoop::RunReady() {
  // A context that has run out of work counts as stopped, and poll() would do nothing.
  context->restart();
  const bool handled = context->poll() > 0;
  return RunDueTimers() || handled;
}

bool NetworkLoop::RunDueTimers() {
  bool ran = false;
  while (!timers.empty() && timers.begin()->first.first <= now()) {
    // Taken out of the map before the call, so that the work may add or cancel timers, even its
    // own.
    const Work work = std::move(timers.begin()->second);
    timers.erase(timers.begin());
    work();
    ran = true;
  }
  return ran;
}

void NetworkLoop::Post(Work work) { asio::post(*context, std::move(work)); }

NetworkLoop::Timer NetworkLoop::After(Milliseconds delay, Work work) {
  Timer timer;
  timer.loop = this;
  // The counter keeps two timers of the same millisecond apart and in order.
  timer.key = {now() + delay, ++timersMade};
  timers.emplace(timer.key, std::move(work));
  return timer;
}

NetworkLoop::Timer& NetworkLoop::Timer::operator=(Timer&& other) noexcept {
  std::swap(loop, other.loop);
  std::swap(key, other.key);
  // After the swap `other` holds the timer that was here before, so assigning a new one cancels
  // the old.
  other.Cancel();
  return *this;
}

void NetworkLoop::Timer::Cancel() {
  if (loop) loop->timers.erase(key);
  loop = nullptr;
}

void NetworkLoop::Resolve(const std::string& host, Found found) {
  asio::error_code notAnAddress;
  asio::ip::make_address(host, notAnAddress);
  // Posted even though the answer is known, so `found` is never called from within Resolve().
  if (!notAnAddress) return Post([host, found] { found({host}, ""); });

  // A look-up can't be stopped, so it gets a thread that nobody waits for.
  std::thread([host, found, door = door, findAddresses = findAddresses] {
    std::vector<std::string> addresses;
    std::string error;
    try {
      addresses = findAddresses(host);
    } catch (const std::exception& failure) {
      error = failure.what();
    }
    // Held during Post(), so the destructor can't take the loop away in between.
    std::lock_guard lock(door->mutex);
    if (door->loop) door->loop->Post([=] { found(addresses, error); });
  }).detach();
}
