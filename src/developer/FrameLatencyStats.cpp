/*
 * Splits each frame into consecutive parts and keeps a smoothed time for the active counters.
 * Begin is the hinge: it books the time since the last change to the part that was running and
 * starts the next, so the engine's callbacks only name what begins. OnStart wraps the app's draw
 * function to mark where the picture starts and ends, and the renderer's own figures are added
 * after it.
 */
#include "developer/FrameLatencyStats.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/Renderer.h"
#include "engine/Screen.h"
#include "library/StringExtensions.h"

DESCRIBE(FrameLatencyStats)

static double SecondsSince(std::chrono::steady_clock::time_point start) {
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

void FrameLatencyStats::Init() {
  runningSince = frameSince = Clock::now();
  SetActiveCounters({Counter::FRAME});
}

void FrameLatencyStats::OnStart() {
  App& app = App::Current();
  // The wrapper can outlive this component, so self is checked before and again after drawing; the
  // wrapped draw runs either way.
  app.draw = [this, draw = app.draw, self = Ref(*this)] {
    if (self) {
      Begin(Counter::RENDER_WHOLE);
      // Begin has just set runningSince, so this counts from one picture's start to the next.
      Add(Counter::FRAME, SecondsSince(std::exchange(frameSince, runningSince)));
    }
    if (draw) draw();
    if (self) {
      AddPartsOfPicture();
      Begin(Counter::INITIALIZATIONS);
    }
  };
}

void FrameLatencyStats::AddPartsOfPicture() {
  const Renderer* renderer = App::State<Screen>().renderer;
  if (!renderer) return;
  Add(Counter::CULLING, renderer->figures.searchSeconds);
  Add(Counter::RENDER, renderer->figures.drawSeconds);
  Add(Counter::POST_PROCESS, renderer->figures.passSeconds);
}

void FrameLatencyStats::SetActiveCounters(const std::vector<Counter>& counters) {
  for (Duration& duration : durations) duration.isActive = false;
  for (const Counter counter : counters) durations[size_t(counter)].isActive = true;
}

void FrameLatencyStats::FixedUpdate() {
  // Further physics steps of the same frame find PHYSICS running and don't restart it.
  if (running == Counter::INITIALIZATIONS) Begin(Counter::PHYSICS);
}

void FrameLatencyStats::Update() { Begin(Counter::UPDATE); }
void FrameLatencyStats::LateUpdate() { Begin(Counter::ON_GUI); }

void FrameLatencyStats::Begin(Counter part) {
  Add(running, SecondsSince(runningSince));
  running = part;
  runningSince = Clock::now();
}

void FrameLatencyStats::Add(Counter counter, double seconds) {
  constexpr double smoothing = 0.05;
  Duration& duration = durations[size_t(counter)];
  if (!duration.isActive) return;
  duration.lastDuration = 1000 * seconds;
  // From 0, values of 20 ms give 1, then 1.95.
  duration.averageDuration += (duration.lastDuration - duration.averageDuration) * smoothing;
}

std::string FrameLatencyStats::GetLogs() const {
  std::string lines;
  for (size_t i = 0; i < durations.size(); ++i) {
    if (!durations[i].isActive) continue;
    const double average = durations[i].averageDuration;
    lines +=
        fmt::format("{}: {:.1f} ms", StringExtensions::ToTitleCase(NameOf(Counter(i))), average);
    if (Counter(i) == Counter::FRAME) lines += fmt::format(" ({:.1f} fps)", 1000 / average);
    lines += "\n";
  }
  return lines;
}
