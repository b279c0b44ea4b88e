/*
 * Freezes a level while its settings are open. Filling the screen notes which input was blocked
 * and then creates a shared pause, which stops time and locks input until its last holder lets go.
 * The help gets a share of it, the shop only the noted block.
 */
#include "services/LevelSettingsState.h"

#include "framework/TimeScaleHelper.h"
#include "game/MinigameManager.h"
#include "player/ShopStartParam.h"
#include "screens/StateMachineManager.h"
#include "services/HelpState.h"

DESCRIBE(LevelSettingsState, OpenStore, OpenHelp, Quit)

namespace {

struct Pause {
  Pause() { TimeScaleHelper::SetValue(0); }
  ~Pause() { TimeScaleHelper::SetValue(1); }
  Hold inputs = App::State<InputLocks>().Take(BlockInputType::All);
};

}  // namespace

void LevelSettingsState::Fill(UIConnector&) {
  // Must be read before the pause is made, since the pause takes a lock on all input itself.
  previousBlockInputType = App::State<InputLocks>().Taken();
  pause = std::make_shared<Pause>();
}

void LevelSettingsState::OpenStore() {
  auto shop = std::make_shared<ShopStartParam>(UIStateCanvas::OverlayCanvas);
  shop->previousBlockInputType = previousBlockInputType;
  LeaveFor("ShopState", shop);
}

void LevelSettingsState::OpenHelp() {
  auto help = std::make_shared<HelpStateParam>(UIStateCanvas::OverlayCanvas);
  help->pause = pause;
  LeaveFor("HelpState", help);
}

void LevelSettingsState::Quit() {
  TimeScaleHelper::SetValue(1);  // at once; the cards stay locked
  Leave(Do([this] {
    TheScreens().Close(*this);
    TheLevel().GameOver();
  }));
}
