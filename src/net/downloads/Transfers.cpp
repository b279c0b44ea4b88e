/*
 * Runs all web transfers on one background thread with libcurl's multi interface. Start puts a
 * transfer in the waiting list under the mutex and wakes the thread; Run takes the list over, sets
 * each one up in Begin, drives them all together and closes each in Finish. Other threads share
 * only the waiting list, the closing flag and the transfers themselves. A transfer's plain fields
 * belong to the thread until isDone is set.
 */
#include "net/downloads/Transfers.h"

#include <curl/curl.h>

#include <algorithm>
#include <stdexcept>

#include "engine/App.h"
#include "engine/Log.h"

namespace {

constexpr long secondsToConnect = 10;
// A transfer that stays below 50 bytes a second for 10 seconds is given up; there is no limit on
// the total time.
constexpr long stalledBytesASecond = 50, stalledSeconds = 10;

// libcurl takes any other return value than the size it handed over as a write error and ends the
// transfer.
size_t Receive(char* bytes, size_t size, size_t count, void* transfer) {
  static_cast<Transfers::Transfer*>(transfer)->body.append(bytes, size * count);
  return size * count;
}

// The total is 0 while the length is unknown, and then progress stays as it was; 250 of 1000 bytes
// give 0.25. A result other than 0 makes libcurl end the transfer, which is how an abort takes
// effect.
int NoteProgress(void* of, curl_off_t total, curl_off_t now, curl_off_t, curl_off_t) {
  auto& transfer = *static_cast<Transfers::Transfer*>(of);
  if (total > 0) transfer.progress = static_cast<float>(now) / static_cast<float>(total);
  return transfer.isAborted;
}

}  // namespace

// Owns what libcurl only points at during a transfer: the headers, the error buffer and, through
// the shared pointer, the form and body. It must therefore stay at one address, which is why the
// list holds pointers to it.
struct Transfers::Running {
  explicit Running(std::shared_ptr<Transfer> transfer)
      : transfer(std::move(transfer)), easy(curl_easy_init()) {}
  ~Running() {
    // The handle goes first, as it still refers to the headers.
    curl_easy_cleanup(easy);
    curl_slist_free_all(headers);
  }

  std::shared_ptr<Transfer> transfer;
  CURL* easy;
  curl_slist* headers = nullptr;
  char error[CURL_ERROR_SIZE] = "";
};

Transfers::Transfers() : logger(App::Current().logger) {
  static const CURLcode ready = curl_global_init(CURL_GLOBAL_DEFAULT);
  multi = curl_multi_init();
  if (ready != CURLE_OK || !multi) throw std::runtime_error("The web can't be reached from here");
  curl_multi_setopt(multi, CURLMOPT_MAX_HOST_CONNECTIONS, 8L);
  // Started last, because Run uses the multi handle at once.
  thread = std::thread([this] { Run(); });
}

Transfers::~Transfers() {
  // Set before the wakeup, so that the thread sees it when the poll returns. The handle may be
  // cleaned up only after the join.
  closing = true;
  curl_multi_wakeup(multi);
  thread.join();
  curl_multi_cleanup(multi);
}

void Transfers::Start(std::shared_ptr<Transfer> transfer) {
  {
    const std::lock_guard lock(mutex);
    waiting.push_back(std::move(transfer));
  }
  // One of the few multi calls that libcurl allows from another thread. If the thread isn't
  // polling just now, its next poll returns at once, so the new transfer doesn't wait out the
  // second.
  curl_multi_wakeup(multi);
}

void Transfers::Run() {
  Logger::MakeCurrent(logger.get());
  while (!closing) {
    std::vector<std::shared_ptr<Transfer>> started;
    {
      const std::lock_guard lock(mutex);
      // Takes the whole list in one swap, so the lock isn't held while the transfers are set up.
      started.swap(waiting);
    }
    for (auto& transfer : started) Begin(std::move(transfer));

    int count = 0;
    curl_multi_perform(multi, &count);
    while (const CURLMsg* message = curl_multi_info_read(multi, &count)) {
      if (message->msg != CURLMSG_DONE) continue;
      const auto is = [&](const auto& each) { return each->easy == message->easy_handle; };
      const auto ended = std::ranges::find_if(running, is);
      // The result is passed by value, since the message is no longer valid once Finish has
      // removed the handle. The erase must follow, as it destroys that handle.
      Finish(**ended, message->data.result);
      running.erase(ended);
    }
    // Sleeps until a socket stirs, a wakeup comes or a second has passed.
    curl_multi_poll(multi, nullptr, 0, 1000, nullptr);
  }
  // Handles must leave the multi handle before they are cleaned up. These transfers end without
  // Finish, so neither whenHere nor isDone follows.
  for (const auto& each : running) curl_multi_remove_handle(multi, each->easy);
  running.clear();
}

void Transfers::Begin(std::shared_ptr<Transfer> transfer) {
  running.push_back(std::make_unique<Running>(std::move(transfer)));
  Running& started = *running.back();
  Transfer& wanted = *started.transfer;
  CURL* easy = started.easy;

  curl_easy_setopt(easy, CURLOPT_URL, wanted.url.c_str());
  curl_easy_setopt(easy, CURLOPT_PROTOCOLS_STR, "http,https");
  if (wanted.method == "POST") {
    curl_easy_setopt(easy, CURLOPT_POSTFIELDSIZE, static_cast<long>(wanted.form.size()));
    // libcurl doesn't copy the form, so it must stay unchanged until the transfer has ended.
    curl_easy_setopt(easy, CURLOPT_POSTFIELDS, wanted.form.c_str());
    started.headers = curl_slist_append(nullptr, ("content-type: " + wanted.contentType).c_str());
    curl_easy_setopt(easy, CURLOPT_HTTPHEADER, started.headers);
  }
  curl_easy_setopt(easy, CURLOPT_WRITEFUNCTION, Receive);
  curl_easy_setopt(easy, CURLOPT_WRITEDATA, &wanted);
  // Progress calls are off by default, and without them an abort would go unnoticed.
  curl_easy_setopt(easy, CURLOPT_NOPROGRESS, 0L);
  curl_easy_setopt(easy, CURLOPT_XFERINFOFUNCTION, NoteProgress);
  curl_easy_setopt(easy, CURLOPT_XFERINFODATA, &wanted);
  curl_easy_setopt(easy, CURLOPT_ERRORBUFFER, started.error);

  curl_easy_setopt(easy, CURLOPT_CONNECTTIMEOUT, secondsToConnect);
  curl_easy_setopt(easy, CURLOPT_LOW_SPEED_LIMIT, stalledBytesASecond);
  curl_easy_setopt(easy, CURLOPT_LOW_SPEED_TIME, stalledSeconds);
  // Keeps libcurl from using signals for its timeouts, which don't go with several threads.
  curl_easy_setopt(easy, CURLOPT_NOSIGNAL, 1L);
  curl_easy_setopt(easy, CURLOPT_QUICK_EXIT, 1L);  // else the end waits for the name server
  curl_multi_add_handle(multi, easy);
}

void Transfers::Finish(Running& ended, int result) {
  Transfer& transfer = *ended.transfer;
  curl_easy_getinfo(ended.easy, CURLINFO_RESPONSE_CODE, &transfer.responseCode);
  curl_multi_remove_handle(multi, ended.easy);
  if (result != CURLE_OK) {
    const char* general = curl_easy_strerror(static_cast<CURLcode>(result));
    transfer.error = ended.error[0] ? ended.error : general;
    // A transfer that breaks off after a 200 has arrived still ends with code 0, and so counts as
    // a network error. An answer of 404 keeps its code and gets an error text below.
    transfer.responseCode = 0;
  } else if (transfer.responseCode >= 400) {
    transfer.error = "The server answered " + std::to_string(transfer.responseCode);
  }
  // Runs before isDone is set, so whoever waits finds its work finished, such as a saved bundle
  // file.
  if (transfer.whenHere && transfer.error.empty()) transfer.whenHere(transfer);
  transfer.progress = 1;
  // Must stay the last write: it tells other threads that they may read the plain fields.
  transfer.isDone = true;
}
