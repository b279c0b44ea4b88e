/*
 * Checks twice a second how high the banner is in canvas units and, when that has changed, moves
 * the widget or its upper edge. Each place is worked out from startingYOffset, measured without a
 * banner, so repeated changes don't add up.
 */
#include "screens/controls/MoveIfBannerEnabled.h"

#include "engine/App.h"
#include "engine/Canvas.h"
#include "engine/Screen.h"
#include "engine/Widget.h"

DESCRIBE(MoveIfBannerEnabled, direction, mode)

namespace {

constexpr double checkInterval = 0.5;  // seconds

struct BannerSwitch {
  bool isOff = false;
};

}  // namespace

float MoveIfBannerEnabled::GetBannerHeight(const Screen& screen) {
  if (screen.dpi <= 0) return 0;
  const bool isTablet = glm::length(screen.size) / screen.dpi > 6;  // inches
  // A phone of 720 x 1280 pixels at 320 dpi measures 4.6 inches across, so it gets 320 / 160 * 54
  // = 108 pixels.
  return screen.dpi / 160 * (isTablet ? 91.5f : 54);
}

void MoveIfBannerEnabled::BannerDisabled() { App::State<BannerSwitch>().isOff = true; }

void MoveIfBannerEnabled::SetYOffset() {
  const Widget& widget = Get<Widget>();
  startingYOffset = mode == Mode::MOVE ? widget.AnchoredPosition().y : widget.OffsetMax().y;
}

void MoveIfBannerEnabled::ChangeMode(Mode to) {
  // Takes back the shift in the old mode first, or SetYOffset would measure a place that is
  // already moved. The next check finds the height at 0 and applies the banner in the new mode.
  ResetBannerHeight(0);
  mode = to;
  SetYOffset();
}

void MoveIfBannerEnabled::Update() {
  const double now = App::Current().realNow;
  if (now <= nextCheckTime) return;
  nextCheckTime = now + checkInterval;

  const float pixels = App::State<BannerSwitch>().isOff ? 0 : GetBannerHeight(App::State<Screen>());
  const float height = pixels / FindAbove<Canvas>()->PixelsPerUnit();
  if (height != lastBannerHeight) ResetBannerHeight(height);
}

void MoveIfBannerEnabled::ResetBannerHeight(float height) {
  lastBannerHeight = height;
  const float y = startingYOffset + (direction == Direction::UP ? height : -height);
  Widget& widget = Get<Widget>();
  if (mode == Mode::MOVE) {
    widget.SetAnchoredPosition({widget.AnchoredPosition().x, y});
  } else {
    widget.SetOffsets(widget.OffsetMin(), {widget.OffsetMax().x, y});
  }
}
