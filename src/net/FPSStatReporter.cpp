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
  const float seconds = App::Current().realFrameTime;
  time += seconds;
  Frames& here = frames[manager.currentMode];
  here.seconds += seconds;
  ++here.count;
  return time > REPORT_TIME;
}

std::unique_ptr<Stat> FPSStatReporter::GetStat() {
  const Frames here = std::exchange(frames[manager.currentMode], {});
  time = 0;
  return std::make_unique<FPSStat>(here.count / here.seconds, manager.currentMode);
}
