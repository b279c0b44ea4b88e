#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

enum class LogLevel { Error, Assert, Warning, Log, Exception };

// Any thread may log at any time. The message goes to the Logger of the App that this thread works
// for, or to stderr alone when there is none.
void Log(const std::string& message);
void LogWarning(const std::string& message);
void LogError(const std::string& message);
void LogException(const std::string& message);

struct LogEntry {
  LogLevel level = LogLevel::Log;
  std::string message;
  std::chrono::system_clock::time_point time;

  std::string StackTrace() const;  // who logged it, a line a call; empty below an error

  std::vector<void*> callers;  // return addresses; turned into names only when asked
};

const char* NameOf(LogLevel level);  // "Error", "Assert", …

// The log of one App. Threads that work for the App keep it alive by a shared_ptr, and a restarted
// App gets the Logger of the one before, with all that it holds.
class Logger {
 public:
  using Listener = std::function<void(const LogEntry&)>;
  using Subscription = std::shared_ptr<void>;  // the listening ends when it goes

  Logger();
  ~Logger();

  void Write(LogLevel level, const std::string& message);

  // Lets errors (asserts, warnings, logs: in the order of LogLevel) pass up to this level.
  // Exceptions always pass. What does not pass reaches nobody.
  void SetFilter(LogLevel last);

  // Called inside Write, on the thread that logs, for one message at a time: be short, and take no
  // lock that somebody may hold while logging. What a listener logs itself is not told to
  // listeners.
  [[nodiscard]] Subscription Listen(Listener listener);

  // Called in DeliverToMainThread, in the order of the log.
  [[nodiscard]] Subscription ListenOnMainThread(Listener listener);
  void DeliverToMainThread();  // once a frame; what is logged meanwhile comes with the next one

  // Errors, asserts and exceptions since the last call. A test fails when one is left at its end.
  std::vector<std::string> TakeErrors();

  // The Logger that this thread's messages go to. Returns the one before, to put it back.
  static Logger* MakeCurrent(Logger* logger);
  static Logger* Current();

 private:
  struct Listeners;

  static Subscription Add(const std::shared_ptr<Listeners>& listeners, Listener listener);
  void Tell(Listeners& listeners, const LogEntry& entry);

  const std::shared_ptr<Listeners> atOnce;
  const std::shared_ptr<Listeners> onMainThread;

  std::mutex mutex;  // guards what follows
  LogLevel filter = LogLevel::Log;
  bool mainThreadListens = false;
  std::vector<LogEntry> undelivered;
  std::vector<std::string> errors;
};
