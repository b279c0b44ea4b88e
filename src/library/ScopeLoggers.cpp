/*
 * Measures the time between Begin and End, and for GCChangesLogger the change of the heap too.
 * Begin pushes onto a stack in the app's state and End pops the latest entry, so nested pairs must
 * close in reverse order. The text given to End is only a label and isn't matched with a Begin.
 */
#include "library/ScopeLoggers.h"

#include <fmt/format.h>

#include <chrono>
#include <optional>
#include <vector>

#ifdef __GLIBC__
#include <malloc.h>
#endif

#include "engine/App.h"
#include "engine/Log.h"

namespace {

using Clock = std::chrono::steady_clock;

// Adds the blocks that malloc maps on their own to those in its heap. Without glibc it is 0, and
// so is each difference.
int64_t BytesInUse() {
#ifdef __GLIBC__
  const struct mallinfo2 heap = mallinfo2();
  return static_cast<int64_t>(heap.uordblks + heap.hblkhd);
#else
  return 0;
#endif
}

template <class T>
std::optional<T> Pop(std::vector<T>& begun, const char* whatWasMeasured) {
  if (begun.empty()) {
    LogWarning(fmt::format("{} was measured to its end, and has no beginning", whatWasMeasured));
    return std::nullopt;
  }
  const T last = begun.back();
  begun.pop_back();
  return last;
}

// 83456 milliseconds become "1m 23s 456ms"; minutes go on past 60.
std::string TimeSince(Clock::time_point start) {
  const auto milliseconds =
      std::chrono::duration_cast<std::chrono::milliseconds>(Clock::now() - start).count();
  return fmt::format(
      "{}m {}s {}ms", milliseconds / 60000, milliseconds / 1000 % 60, milliseconds % 1000);
}

struct Begun {
  Clock::time_point start;
  int64_t bytes;
};
// Types of their own, so that no other user of App::State shares these stacks.
struct BegunTimes : std::vector<Clock::time_point> {};
struct BegunChanges : std::vector<Begun> {};

}  // namespace

void TimeSpanLogger::Begin() { App::State<BegunTimes>().push_back(Clock::now()); }

void TimeSpanLogger::End(const char* whatWasMeasured) {
  const auto start = Pop<Clock::time_point>(App::State<BegunTimes>(), whatWasMeasured);
  if (start) Log(fmt::format("TimeSpanLogger: {} took {}", whatWasMeasured, TimeSince(*start)));
}

void GCChangesLogger::Begin() {
  App::State<BegunChanges>().push_back({Clock::now(), BytesInUse()});
}

void GCChangesLogger::End(const char* whatWasMeasured) {
  const auto begun = Pop<Begun>(App::State<BegunChanges>(), whatWasMeasured);
  if (!begun) return;
  LogWarning(fmt::format("GCLogger: {} took {}", whatWasMeasured, TimeSince(begun->start)));
  LogWarning(
      fmt::format("GCLogger: {} memory diff: {}B", whatWasMeasured, BytesInUse() - begun->bytes));
}
