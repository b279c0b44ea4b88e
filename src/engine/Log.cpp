/*
 * Sends a message to the Logger that is current on the calling thread, or just prints it if there
 * is none. Write filters and stores under the Logger's mutex, then lets go of it before it prints
 * and tells the immediate listeners. Entries for the main thread wait in a queue until
 * DeliverToMainThread swaps it out. Both groups of listeners have a lock of their own, which
 * subscriptions take as well when they end.
 */
#include "engine/Log.h"

#include <cxxabi.h>
#include <dlfcn.h>
#include <unwind.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <string_view>
#include <utility>

namespace {

// Not owned, and null on a new thread until that thread calls MakeCurrent.
thread_local Logger* currentLogger = nullptr;

// Nobody takes the errors of a game that runs for players, and they must not fill its memory.
constexpr size_t errorsKept = 1000;

void Print(LogLevel level, const std::string& message) {
  const std::string line =
      (level == LogLevel::Log ? "" : std::string(NameOf(level)) + ": ") + message + "\n";
  std::fwrite(line.data(), 1, line.size(), stderr);  // in one piece, also from many threads
}

void WriteToCurrent(LogLevel level, const std::string& message) {
  if (currentLogger) return currentLogger->Write(level, message);
  Print(level, message);
}

// Exception stands last in LogLevel, behind Log, so a plain comparison with Assert would miss it.
bool IsError(LogLevel level) { return level != LogLevel::Warning && level != LogLevel::Log; }

std::vector<void*> Callers() {
  std::vector<void*> callers;
  const auto visit = [](_Unwind_Context* context, void* list) {
    auto& callers = *static_cast<std::vector<void*>*>(list);
    const _Unwind_Ptr address = _Unwind_GetIP(context);
    // Ends the walk after 64 callers, which bounds the cost of an error logged in deep recursion.
    if (!address || callers.size() == 64) return _URC_END_OF_STACK;
    callers.push_back(reinterpret_cast<void*>(address));
    return _URC_NO_REASON;
  };
  _Unwind_Backtrace(visit, &callers);
  return callers;
}

std::string NameOfCaller(void* address) {
  // A return address may already belong to the next function; the call stands before it.
  const char* call = static_cast<const char*>(address) - 1;
  Dl_info place;
  if (!dladdr(call, &place) || !place.dli_fname) return "?";

  // The file is known but no symbol, so the place is given as file and offset: a file loaded at
  // 0x1000 and a call at 0x1234 give "+0x234".
  if (!place.dli_sname) {
    const std::string_view file = place.dli_fname;
    char offset[32];
    std::snprintf(offset, sizeof offset, "+0x%zx",
        static_cast<size_t>(call - static_cast<const char*>(place.dli_fbase)));
    return std::string(file.substr(file.rfind('/') + 1)) + offset;
  }

  // Gives null for names that are not mangled, such as those of C functions; these are used as
  // they are. The result comes from malloc, hence the free.
  char* readable = abi::__cxa_demangle(place.dli_sname, nullptr, nullptr, nullptr);
  const std::string name = readable ? readable : place.dli_sname;
  std::free(readable);
  return name;
}

}  // namespace

void Log(const std::string& message) { WriteToCurrent(LogLevel::Log, message); }
void LogWarning(const std::string& message) { WriteToCurrent(LogLevel::Warning, message); }
void LogError(const std::string& message) { WriteToCurrent(LogLevel::Error, message); }
void LogException(const std::string& message) { WriteToCurrent(LogLevel::Exception, message); }

const char* NameOf(LogLevel level) {
  switch (level) {
    case LogLevel::Error: return "Error";
    case LogLevel::Assert: return "Assert";
    case LogLevel::Warning: return "Warning";
    case LogLevel::Log: return "Log";
    case LogLevel::Exception: return "Exception";
  }
  return "";
}

std::string LogEntry::StackTrace() const {
  std::string trace;
  for (void* caller : callers) trace += NameOfCaller(caller) + "\n";
  return trace;
}

// The lock is held while listeners run, so that none is called once its subscription has gone.
struct Logger::Listeners {
  // Recursive, because a listener may log or end a subscription on the same thread, and both lock
  // this again.
  std::recursive_mutex mutex;
  std::vector<std::shared_ptr<Listener>> list;
  bool telling = false;
};

Logger::Logger()
    : atOnce(std::make_shared<Listeners>()), onMainThread(std::make_shared<Listeners>()) {}

Logger::~Logger() {
  // Clears the pointer of this thread alone; other threads have to put theirs back before the
  // Logger goes.
  if (currentLogger == this) currentLogger = nullptr;
}

Logger* Logger::MakeCurrent(Logger* logger) { return std::exchange(currentLogger, logger); }
Logger* Logger::Current() { return currentLogger; }

void Logger::Write(LogLevel level, const std::string& message) {
  LogEntry entry{level, message, std::chrono::system_clock::now(), {}};
  if (IsError(level)) entry.callers = Callers();
  {
    const std::lock_guard lock(mutex);
    // With the filter at Warning, Log is dropped as the greater value. Exception is greater still
    // and needs its own condition to pass.
    if (level > filter && level != LogLevel::Exception) return;
    if (IsError(level) && errors.size() < errorsKept) errors.push_back(message);
    if (mainThreadListens) undelivered.push_back(entry);
  }
  Print(level, message);
  // Called without the mutex, which is not recursive: a listener that logs or takes the errors
  // would otherwise block forever.
  Tell(*atOnce, entry);
}

void Logger::SetFilter(LogLevel last) {
  const std::lock_guard lock(mutex);
  filter = last;
}

Logger::Subscription Logger::Listen(Listener listener) { return Add(atOnce, std::move(listener)); }

Logger::Subscription Logger::ListenOnMainThread(Listener listener) {
  {
    const std::lock_guard lock(mutex);
    // Stays set from the first such listener on. Before that nothing is queued, so a queue that
    // nobody reads cannot grow.
    mainThreadListens = true;
  }
  return Add(onMainThread, std::move(listener));
}

void Logger::DeliverToMainThread() {
  std::vector<LogEntry> entries;
  {
    const std::lock_guard lock(mutex);
    // Swapped out so that listeners run without the mutex, and what they log lands in the fresh
    // queue for the next call.
    entries.swap(undelivered);
  }
  for (const LogEntry& entry : entries) Tell(*onMainThread, entry);
}

std::vector<std::string> Logger::TakeErrors() {
  const std::lock_guard lock(mutex);
  return std::exchange(errors, {});
}

Logger::Subscription Logger::Add(const std::shared_ptr<Listeners>& listeners, Listener listener) {
  const auto added = std::make_shared<Listener>(std::move(listener));
  const std::lock_guard lock(listeners->mutex);
  listeners->list.push_back(added);

  // The subscription may outlive the Logger, so it keeps the list.
  return Subscription(added.get(), [listeners, added](void*) {
    // Waits while another thread is telling this list, so the listener is not running there any
    // more once its subscription has ended.
    const std::lock_guard lock(listeners->mutex);
    std::erase(listeners->list, added);
  });
}

void Logger::Tell(Listeners& listeners, const LogEntry& entry) {
  const std::lock_guard lock(listeners.mutex);
  // The lock is held throughout, so only the telling thread itself can find this set; other
  // threads wait above and lose no message.
  if (listeners.telling) return;  // a listener logs: telling it that would never end
  listeners.telling = true;

  const auto list = listeners.list;  // a listener may end its own subscription or another one's
  for (const auto& listener : list) {
    // The copy keeps an ended listener alive but must not call it, so the real list is asked
    // before each call.
    if (std::ranges::find(listeners.list, listener) == listeners.list.end()) continue;
    try {
      (*listener)(entry);
    } catch (const std::exception& failure) {
      // Printed and kept as an error, but not told to this same list, since telling is still set.
      Write(LogLevel::Exception, std::string("A listener of the log failed: ") + failure.what());
    }
  }
  listeners.telling = false;
}
