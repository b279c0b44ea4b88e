#pragma once

#include "framework/Manager.h"

// The player's friends and his account on other platforms. There are none yet.
class SocialPlatformManager : public Manager {
  COMPONENT(SocialPlatformManager, Manager)

 public:
  void Init() override {}
  void AuthenticateSilently() {}    // at the start of the game
  void WaitToShowRewardButton() {}  // the garden has opened
};
