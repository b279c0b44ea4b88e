#pragma once

#include <array>
#include <chrono>
#include <string>
#include <vector>

#include "framework/ComponentSingleton.h"

// Measures the parts of a frame while one develops:
//
//   FrameLatencyStats::get()->SetActiveCounters({FrameLatencyStats::Counter::UPDATE});
//   Log(FrameLatencyStats::get()->GetLogs());  // some seconds later
class FrameLatencyStats : public ComponentSingleton<FrameLatencyStats> {
  COMPONENT(FrameLatencyStats, Component)

 public:
  enum class Counter {
    INITIALIZATIONS,  // from the end of the last frame to the first physics step
    PHYSICS,          // to the first update
    UPDATE,           // to the late updates
    ON_GUI,           // to the picture: late updates and developers' panels
    RENDER_WHOLE,     // the picture
    FRAME,            // from one picture to the next

    // Parts of the picture:
    CULLING,      // to find what the cameras see
    RENDER,       // to draw it
    POST_PROCESS  // effects over the whole screen
  };

  struct Duration {
    bool isActive = false;
    double averageDuration = 0, lastDuration = 0;  // milliseconds
  };

  void Init() override;
  void SetActiveCounters(const std::vector<Counter>& counters);  // those alone; FRAME to begin with
  const Duration& GetCounter(Counter counter) const { return durations[size_t(counter)]; }
  std::string GetLogs() const;  // a line for each active one

 private:
  using Clock = std::chrono::steady_clock;

  void OnStart() override;
  void FixedUpdate() override;
  void Update() override;
  void LateUpdate() override;
  void Begin(Counter part);
  void Add(Counter counter, double seconds);
  void AddPartsOfPicture();

  std::array<Duration, 9> durations;
  Counter running = Counter::INITIALIZATIONS;
  Clock::time_point runningSince, frameSince;
};
NAMES(FrameLatencyStats::Counter, INITIALIZATIONS, PHYSICS, UPDATE, ON_GUI, RENDER_WHOLE, FRAME,
    CULLING, RENDER, POST_PROCESS)
