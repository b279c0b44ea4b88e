#pragma once

class Picture;

// The loading screen, which can show another picture on special days.
class IEventSplash {
 public:
  virtual ~IEventSplash() = default;
  virtual void TryToEnableEventBackground(Picture& background) = 0;
};
