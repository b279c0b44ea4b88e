#pragma once

#include "engine/Component.h"

struct Screen;

// Keeps its widget clear of an advertising banner: it goes aside by the banner's height, or gives
// up that much at its upper edge. A program with banners hangs it on its layouts; it makes room
// also before the first one is there.
class MoveIfBannerEnabled : public Component {
  COMPONENT(MoveIfBannerEnabled, Component)

 public:
  enum class Direction { UP, DOWN };
  enum class Mode { MOVE, FLATTEN };

  void ChangeMode(Mode to);
  static void BannerDisabled();  // for the rest of the run, as for who has paid for that
  static float GetBannerHeight(const Screen& screen);  // in pixels; 0 when its dpi is unknown

 private:
  void OnCreate() override { SetYOffset(); }
  void Update() override;
  void SetYOffset();
  void ResetBannerHeight(float height);

  Direction direction = Direction::DOWN;
  Mode mode = Mode::MOVE;
  float startingYOffset = 0;   // its place, or its upper edge, without a banner
  float lastBannerHeight = 0;  // in canvas units
  double nextCheckTime = 0;    // real time
};
NAMES(MoveIfBannerEnabled::Direction, UP, DOWN)
NAMES(MoveIfBannerEnabled::Mode, MOVE, FLATTEN)
