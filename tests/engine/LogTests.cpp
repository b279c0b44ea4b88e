/*
 * Checks how messages get from a writer to the listeners of a logger: which levels pass the
 * filter, on which thread a listener runs, and what it may do while it is being told. Each test
 * counts or collects what its listeners hear, and keeps their subscriptions in local variables for
 * as long as it listens.
 */
#include "engine/Log.h"

#include <doctest/doctest.h>

#include <atomic>
#include <stdexcept>
#include <thread>

#include "TestLog.h"

TEST_CASE("the filter holds back what is less urgent, but never an exception") {
  const struct {
    LogLevel filter;
    // The levels in the order in which the loop below writes them. With the filter at Error even
    // Assert is held back, but Exception still passes.
    std::string passes;
  } cases[] = {
      {LogLevel::Log, "Error Assert Warning Log Exception "},
      {LogLevel::Warning, "Error Assert Warning Exception "},
      {LogLevel::Error, "Error Exception "},
  };

  for (const auto& expected : cases) {
    TestLog log;
    log.logger.SetFilter(expected.filter);
    std::string seen;
    const auto listening =
        log.logger.Listen([&](const LogEntry& entry) { seen += entry.message + " "; });

    for (const LogLevel level : {LogLevel::Error, LogLevel::Assert, LogLevel::Warning,
             LogLevel::Log, LogLevel::Exception}) {
      log.logger.Write(level, NameOf(level));
    }
    CHECK(seen == expected.passes);
    log.TakeErrors();
  }
}

TEST_CASE("messages of other threads are heard at once there, and later on the main thread") {
  TestLog log;
  // Atomic because four threads raise it at the same time; heardHere changes only on this thread,
  // inside DeliverToMainThread.
  std::atomic<int> heardAtOnce = 0;
  int heardHere = 0;
  const auto atOnce = log.logger.Listen([&](const LogEntry&) { heardAtOnce++; });
  const auto here = log.logger.ListenOnMainThread([&](const LogEntry&) { heardHere++; });

  std::vector<std::thread> threads;
  for (int number = 0; number < 4; number++) {
    threads.emplace_back([&] {
      Logger::MakeCurrent(&log.logger);
      for (int message = 0; message < 100; message++) Log("A message from a thread");
    });
  }
  for (std::thread& thread : threads) thread.join();
  CHECK(heardAtOnce == 400);
  CHECK(heardHere == 0);

  log.logger.DeliverToMainThread();
  CHECK(heardHere == 400);
}

TEST_CASE("a listener may log, fail, or end its listening, and the others still hear") {
  TestLog log;
  int heard = 0;
  const auto chatty = log.logger.Listen([](const LogEntry&) { Log("Heard it"); });
  const auto broken =
      log.logger.Listen([](const LogEntry&) { throw std::runtime_error("No ink left"); });
  Logger::Subscription once;
  once = log.logger.Listen([&](const LogEntry&) {
    heard++;
    once.reset();
  });
  const auto last = log.logger.Listen([&](const LogEntry&) { heard += 10; });

  LogWarning("The gate is open");
  LogWarning("The gate is still open");
  // 1 from the listener that leaves after the first message, and 10 for each of the two warnings.
  // What chatty logs is not told to them, or the sum would be higher.
  CHECK(heard == 21);
  CHECK(log.TakeErrors() ==
        "A listener of the log failed: No ink left\nA listener of the log failed: No ink left\n");
}

TEST_CASE("what is logged while the main thread hears the log comes with the next frame") {
  TestLog log;
  int heard = 0;
  const auto echo = log.logger.ListenOnMainThread([&](const LogEntry&) {
    heard++;
    Log("Echo");
  });
  Log("Hello");

  // The echo has to wait for the next delivery: heard in the same one, it would call forth another
  // echo without end.
  log.logger.DeliverToMainThread();
  CHECK(heard == 1);
  log.logger.DeliverToMainThread();
  CHECK(heard == 2);
}

// Must stay a call of its own, since the test looks for its name in the stack trace.
[[gnu::noinline]] int FindDryPond() {
  LogError("The pond is dry");
  return 1;  // a call that ends a function leaves no trace of it
}

TEST_CASE("an error tells who logged it") {
  TestLog log;
  std::string trace;
  const auto listening =
      log.logger.Listen([&](const LogEntry& entry) { trace = entry.StackTrace(); });

  CHECK(FindDryPond() == 1);
  CHECK(trace.find("FindDryPond()\n") != std::string::npos);
  CHECK(log.TakeErrors() == "The pond is dry\n");
}
