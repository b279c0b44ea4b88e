/*
 * Adds up seconds and pictures for each game mode and, once more than REPORT_TIME has passed in
 * all, makes a stat of the current mode's average. UpdateAndCheck goes on returning true until
 * GetStat sets the time back.
 */
#include "net/FPSStatReporter.h"

#include "engine/App.h"
#include "net/NetworkManager.h"

namespace {

struct FPSStat : Stat {
  FPSStat(float fps, GameMode mode) : fps(fps), game_mode_name(NameOf(mode)) {}
  void Send() override {
    Manager::Get<NetworkManager>()->SendFpsDatapileEvent(game_mode_name, fps);
  }

  float fps;
  std::string game_mode_name;
};

}  // namespace

bool FPSStatReporter::UpdateAndCheck() {
  const App& app = App::Current();
  time += app.realFrameTime;
  Pictures& here = pictures[manager.currentMode];
  here.seconds += app.realFrameTime;
  here.count += 1.0f / static_cast<float>(app.stepsOfFrame);
  return time > REPORT_TIME;
}

std::unique_ptr<Stat> FPSStatReporter::GetStat() {
  // Only the current mode starts anew. After 40 seconds in one mode and 21 in another, the report
  // covers the 21, and the 40 wait.
  const Pictures here = std::exchange(pictures[manager.currentMode], {});
  time = 0;
  // 1800 pictures in 60 seconds give 30. UpdateAndCheck must have run in this mode before, or the
  // seconds would be 0.
  return std::make_unique<FPSStat>(here.count / here.seconds, manager.currentMode);
}
